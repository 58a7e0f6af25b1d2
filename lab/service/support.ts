// The support chat: an assistant that knows a few answers by heart.
import { asList, asObject, asText } from '../../src/common/json.ts';
import { Refusal, type Route, route } from '../web/Router.ts';
import { DAY } from './Clock.ts';
import { callersOf } from './identify.ts';
import type { World } from './World.ts';

const ANSWERS: [about: RegExp, answer: string][] = [
  [
    /human|agent|person|humain|conseiller|شخص/i,
    'I have passed this on. Somebody will write to the address of your account.',
  ],
  [
    /password|mot de passe/i,
    'Ask for a new password with “Forgot password” on the sign-in screen, or change it in the settings.',
  ],
  [
    /offline|wake|hors ligne|réveil/i,
    'A computer that is off can be woken while another one of your computers near it is on.',
  ],
  [
    /connect|connexion|session/i,
    'Tap a machine of your list, or type its nine-digit ID below the list.',
  ],
];

export function supportRoutes(world: World): Route[] {
  const { user } = callersOf(world);
  const asked: { accountId: string; at: number }[] = [];

  return [
    route('POST', '/support/chat', user, ({ body }, { account }) => {
      const question = asText(asObject(asList(body.messages)?.at(-1))?.content);
      if (!question) throw new Refusal(400, 'There is no question.');
      const now = world.clock.now();
      const today = asked.filter(({ accountId, at }) => accountId === account.id && at > now - DAY);
      if (today.length >= world.supportQuota) throw new Refusal(429, 'No more questions today.');
      asked.push({ accountId: account.id, at: now });
      const known = ANSWERS.find(([about]) => about.test(question));
      return { answer: known?.[1] ?? 'I have no answer to that. Shall I ask a person?' };
    }),
  ];
}

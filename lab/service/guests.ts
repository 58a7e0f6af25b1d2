// Phones without an account that share themselves for one support run: an ID and a code to read
// out, and whoever types them is let in.
import { randomUUID } from 'node:crypto';
import { anyone, needText, Refusal, type Route, route } from '../web/Router.ts';
import { HOUR, MINUTE } from './Clock.ts';
import { callersOf } from './identify.ts';
import { makeCode, sameText } from './secrets.ts';
import { relayFor } from './turn.ts';
import type { World } from './World.ts';

/**
 * Lets a phone open a support session without signing in, and lets a signed-in user trade the
 * phone's code for a guest token. Each session is one record in `world.guestSessions`, and its id
 * is the reference inside both the host's and the guest's token. `identify.ts` accepts these
 * tokens only while that record is in the list, so deleting the session ends them too.
 */
const GUEST_MS = HOUR;
const MOST_PER_MINUTE = 20;
const MOST_WRONG_CODES = 5;

export function guestRoutes(world: World): Route[] {
  const { user, guestHost } = callersOf(world);
  // Shared by whoever calls, so the limit holds for the whole service and not for each phone.
  let recent: number[] = [];

  const freeClientId = (): string => {
    const clientId = `9${makeCode(8, '0123456789')}`;
    // The 9 and eight drawn digits give nine, the form that machines register with, so the number
    // must be free in both lists.
    const isTaken =
      world.machineOf(clientId) || world.guestSessions.some((guest) => guest.clientId === clientId);
    return isTaken ? freeClientId() : clientId;
  };

  return [
    route('POST', '/guest/sessions', anyone, () => {
      const now = world.clock.now();
      recent = recent.filter((time) => time > now - MINUTE);
      const [oldest = now] = recent;
      if (recent.length >= MOST_PER_MINUTE) {
        // Times are added in order, so the first is the oldest. If it lies 45.5 s back, 14.5 s
        // remain and the answer says 15.
        const seconds = Math.ceil((oldest + MINUTE - now) / 1000);
        throw new Refusal(429, 'Too many at once.', {}, { 'Retry-After': String(seconds) });
      }
      // Comes after the refusal, so refused calls don't prolong the wait.
      recent.push(now);
      const guest = {
        id: randomUUID(),
        clientId: freeClientId(),
        code: makeCode(6),
        wrongCodes: 0,
        expiresAt: now + GUEST_MS,
      };
      world.guestSessions.push(guest);
      const { id, clientId, code, expiresAt } = guest;
      return {
        clientId,
        code,
        hostToken: world.tokens.issue({ kind: 'guestHost', clientId }, clientId, id, GUEST_MS),
        expiresAt: new Date(expiresAt).toISOString(),
        expiresIn: GUEST_MS / 1000,
      };
    }),

    route('POST', '/guest/sessions/turn-credentials', guestHost, (_, id) => relayFor(world, id)),

    route('DELETE', '/guest/sessions/self', guestHost, (_, id) => {
      world.guestSessions = world.guestSessions.filter((guest) => guest.id !== id);
    }),

    route('POST', '/guest/sessions/:clientId/verify', user, (call) => {
      const clientId = call.part('clientId');
      const guest = world.guestSessions.find((candidate) => candidate.clientId === clientId);
      // The count is tested before the code: after five wrong ones, even the right code is
      // refused.
      const isRight =
        guest &&
        guest.wrongCodes < MOST_WRONG_CODES &&
        sameText(guest.code, needText(call, 'code'));
      if (!isRight) {
        if (guest) guest.wrongCodes += 1;
        throw new Refusal(401, 'The code is wrong or no longer valid.');
      }
      // The guest gets what remains of the hour: 20 minutes after the start, 40 minutes.
      const left = guest.expiresAt - world.clock.now();
      return {
        guestToken: world.tokens.issue({ kind: 'guest', clientId }, clientId, guest.id, left),
      };
    }),
  ];
}

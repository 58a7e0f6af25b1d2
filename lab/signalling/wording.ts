// How this server words what it tells viewers and hosts. Each of these wordings is as good as the others.
import { asObject, asText } from '../../src/common/json.ts';
import type { Habits } from '../Habits.ts';
import type { Connection } from './Directory.ts';
import { isViewerId } from './registrationRules.ts';

/** What need not come along, by event: a client knows its own ID and its one request, and it counts as
 * registered until it hears otherwise. */
const SPARE: Record<string, string> = {
  pong: 'registered',
  'client:registered': 'clientId',
  'capture:reauth': 'clientId',
  'connection:approved-by-admin': 'requestId',
  'connection:rejected-by-admin': 'requestId',
};
const REFUSALS = ['connection:error', 'connection:refused', 'connection:rejected-by-admin'];

/** Goes before a viewer's ID where a phone that shares itself knows the viewer by another name. */
const ALIAS = 'peer-';

/** The payloads with which an event goes out, one for each time that it is said. */
export function wordingsOf(
  habits: Habits,
  { clientId, identity }: Pick<Connection, 'clientId' | 'identity'>,
  event: string,
  payload: unknown,
): readonly unknown[] {
  const fields = asObject(payload);
  if (!fields) return [payload];
  const said = { ...fields };
  const spare = SPARE[event];
  if (spare && said[spare] !== false && habits.choose(`${spare} of ${event}`, [false, true])) {
    delete said[spare];
  }
  if (isViewerId(clientId ?? '')) {
    // Only a host learns from it who speaks.
    if (said.fromId) said.fromId = habits.choose('fromId', [said.fromId, clientId, undefined]);
  } else if (identity.kind !== 'machine' && habits.choose('names of viewers', [false, true])) {
    for (const [name, value] of Object.entries(said)) {
      if (isViewerId(asText(value) ?? '')) said[name] = ALIAS + value;
    }
  }
  const worded = JSON.parse(JSON.stringify(said, habits.inJson));
  // A host that answers has accepted.
  if (event === 'connection:response') return habits.choose('an acceptance', [[worded], []]);
  const isTwofold = REFUSALS.includes(event) && habits.choose('refusals', [false, true]);
  return isTwofold ? [worded, worded] : [worded];
}

/** What a host says, with each viewer under its own ID. */
export function withoutAliases(payload: unknown): unknown {
  const fields = asObject(payload);
  if (!fields) return payload;
  const said = Object.entries(fields).map(([name, value]) => {
    const text = asText(value);
    return [name, text?.startsWith(ALIAS) ? text.slice(ALIAS.length) : value];
  });
  return Object.fromEntries(said);
}

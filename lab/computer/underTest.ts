// What the computer's tests start from: one computer for all tests of a file, and viewers that
// leave after each.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { after, afterEach, before } from 'node:test';
import type { Identity } from '../identity.ts';
import { attachSignalling, type Signalling } from '../signalling.ts';
import { USUAL } from './options.ts';
import { type RunningComputer, type Seen, startComputer } from './startComputer.ts';
import { eventually, TestViewer } from './TestViewer.ts';

export const clientId = '100200300';
const HASTY = { consentAfterMs: 0, restartAfterMs: 0, awayMs: 300, answerAfterMs: 0 };

export let signalling: Signalling;
let url: string;
export let computer: RunningComputer;
let viewers: TestViewer[] = [];

function identify(token: string): Identity {
  if (token === 'machine') return { kind: 'machine', clientId, ownerId: 'ada' };
  return { kind: 'account', accountId: token, loginId: token, email: `${token}@example.test` };
}

export function viewer(id = 'v-1'): TestViewer {
  const made = new TestViewer(url, 'ada', id);
  viewers.push(made);
  return made;
}

export async function connected(id?: string, more?: object): Promise<TestViewer> {
  const made = viewer(id);
  await made.connect(clientId, more);
  return made;
}

/** Looks again and again until the computer is as expected. */
export const seen = (expected: (sight: Seen) => unknown) =>
  eventually(async () => {
    const sight = await computer.look();
    return expected(sight) ? sight : undefined;
  });

before(async () => {
  const server = createServer();
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  signalling = attachSignalling(server, identify);
  const { port } = server.address() as AddressInfo;
  url = `http://127.0.0.1:${port}`;
  computer = await startComputer({ signalling: url, clientId, token: 'machine' }, HASTY);
});
afterEach(async () => {
  for (const each of viewers) each.leave();
  viewers = [];
  // It may not have heard yet, and would let the next test's viewer in as one who returns.
  await computer.order({ name: 'dropViewers' });
  await computer.change({ ...USUAL, ...HASTY });
});
after(async () => {
  await computer.stop();
  await signalling.close();
});

// A server that takes one token alone, and a phone whose clock says that every token holds for years.
import { getFreshApiToken, setApiToken, setRefreshHandler } from '#/api/apiClient';
import { jwt } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { FakeSocket, VIEWER } from '../../../tests/unit/startClient';
import { Signalling } from './Signalling';
import type { SocketAuth } from './socket';

const OLD = jwt({ exp: 4e9 }, 'old');
const NEW = jwt({ exp: 4e9 }, 'new');

holdClock();
afterEach(() => {
  setRefreshHandler(null);
  setApiToken(null);
});

const wait = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

function start({ taken = OLD, renewed = NEW as string | null } = {}) {
  setApiToken(OLD);
  const renew = jest.fn(async () => {
    if (renewed) setApiToken(renewed);
    return renewed;
  });
  setRefreshHandler(renew);
  const server = { taken };
  const socket = new FakeSocket();
  let auth: SocketAuth = () => {};
  // The token is compared at each attempt, so a test can change server.taken midway. A refusal
  // leaves active false, which makes Signalling renew the token instead of leaving the retry to
  // the library.
  socket.connect.mockImplementation(() =>
    auth(({ token }) => {
      socket.active = token === server.taken;
      if (socket.active) socket.goUp();
      else socket.arrive('connect_error', new Error('unauthorized'));
    }),
  );
  const open = (_address: string, given: SocketAuth) => {
    auth = given;
    return socket;
  };
  const signalling = new Signalling(VIEWER, open, { onSignal() {}, onLine() {} });
  const connected = signalling.connect('https://signalling.test', getFreshApiToken);
  // The opener above only hands the socket over, so the first attempt is made here and counts
  // among the calls.
  socket.connect();
  return { server, socket, renew, connected, signalling };
}

test('a refused token is replaced at once, at the start and whenever the line comes back', async () => {
  const { server, socket, renew, connected } = start({ taken: NEW });
  await connected;
  expect(renew).toHaveBeenCalledTimes(1);

  setApiToken(OLD);
  socket.goDown();
  socket.connect();
  await wait();
  expect([socket.connected, renew.mock.calls.length]).toEqual([true, 2]);

  // Somebody else has renewed it meanwhile.
  server.taken = OLD;
  // The token shown last was NEW, so the stored OLD one already differs from it and is used
  // without a third renewal. The first wait after being put out is 5000 ms.
  setApiToken(OLD);
  socket.active = false;
  socket.goDown();
  await wait(4999);
  expect(socket.connected).toBe(false);
  await wait(1);
  expect([socket.connected, renew.mock.calls.length]).toEqual([true, 2]);
});

test.each([
  ['no other can be had', null, 'network'],
  ['the next is refused too', NEW, 'unauthorized'],
])('connecting fails when a token is refused and %s', async (_why, renewed, reason) => {
  const { socket, connected } = start({ taken: 'none', renewed });
  await expect(connected).rejects.toThrow(reason);
  await wait(60_000);
  // One attempt from start and one with the renewal's outcome. A line that never came up has no
  // ping running, so nothing further is scheduled.
  expect(socket.connect).toHaveBeenCalledTimes(2);
});

// Not let in: tries at 5, 5, 10, 20, 35 and 55 s, as the first refusal is retried at once and
// later waits grow with the refusals. Let in but put out: 5, 15, 30 and 50 s, as each kick adds 5
// s.
test.each([
  ['is let in', false, 6],
  ['may stay', true, 4],
])('a line that was up is tried ever less often while nobody %s', async (_who, letsIn, tries) => {
  const { server, socket, connected, signalling } = start();
  await connected;
  // Forgets the calls made while connecting but keeps the behaviour.
  socket.connect.mockClear();
  server.taken = 'none';
  if (letsIn) {
    socket.connect.mockImplementation(() => {
      socket.goUp();
      socket.goDown('io server disconnect');
    });
  }
  socket.active = false;
  socket.goDown('io server disconnect');
  await wait(60_000);
  expect(socket.connect).toHaveBeenCalledTimes(tries);
  // A further try is already scheduled here; closing must stop its timer.
  signalling.close();
  await wait(60_000);
  expect(socket.connect).toHaveBeenCalledTimes(tries);
});

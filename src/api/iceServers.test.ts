/*
 * Checks which servers a session gets when the relay is given, refused or unusable, for accounts
 * and for guests. The lenient calls fall back to public servers, while the strict one passes the
 * failure on. The recorded bearers show which token each request carried.
 */
import { API_URL } from '#/build/endpoints';
import { FakeService, ok } from '../../tests/unit/FakeService';
import { setApiToken, setRefreshHandler } from './apiClient';
import {
  FALLBACK_ICE_SERVERS,
  fetchGuestTurnIceServers,
  fetchTurnIceServers,
  fetchTurnIceServersStrict,
} from './iceServers';

afterEach(() => jest.restoreAllMocks());

test('a session finds its way without a relay; whoever needs one hears why there is none', async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  const service = new FakeService();
  const relay = { urls: 'turn:t.example', username: 'u', credential: 'c' };
  service.on('POST /turn/config', { status: 200, body: relay });
  // The public server stands first in the list, so the relay is the second entry.
  const [, turn] = await fetchTurnIceServers(API_URL, 'token');
  expect(turn).toEqual(relay);
  expect(service.requests[0]?.bearer).toBe('token');

  // The same refusal gives the two public servers in the lenient call and an error in the strict
  // one.
  service.on('POST /turn/config', { status: 401 });
  expect(await fetchTurnIceServers(API_URL)).toEqual(FALLBACK_ICE_SERVERS);
  await expect(fetchTurnIceServersStrict(API_URL)).rejects.toThrow('HTTP 401');
});

test('a token that the service refuses is renewed before a session does without the relay', async () => {
  const service = new FakeService();
  const relay = { urls: 'turn:t.example', username: 'u', credential: 'c' };
  service.on('POST /turn/config', { status: 401 });
  setApiToken('old');
  // The token passed in equals the account's, so the request goes through `apiFetch`, which can
  // renew it. Another token would be sent once and then given up.
  setRefreshHandler(async () => {
    setApiToken('new');
    service.on('POST /turn/config', ok(relay));
    return 'new';
  });
  expect((await fetchTurnIceServers(API_URL, 'old'))[1]).toEqual(relay);
  expect(service.requests.map(({ bearer }) => bearer)).toEqual(['old', 'new']);
});

test('a phone hosts without a relay when it gets none', async () => {
  const warn = jest.spyOn(console, 'warn').mockReturnValue();
  const service = new FakeService();
  const relay = { urls: ['turn:t.example'], username: 'u', credential: 'c' };
  service.on('POST /guest/sessions/turn-credentials', { status: 200, body: relay });
  const [stun, turn] = await fetchGuestTurnIceServers('host-token');
  expect(turn).toEqual(relay);
  expect(service.requests[0]?.bearer).toBe('host-token');
  // A refusal, a reply that is no object and one without relay fields all end alike.
  for (const answer of [
    { status: 500 },
    { status: 200, body: 'no JSON' },
    { status: 200, body: {} },
  ]) {
    service.on('POST /guest/sessions/turn-credentials', answer);
    // A guest falls back to the first public server alone, not to both as in
    // `FALLBACK_ICE_SERVERS`.
    expect(await fetchGuestTurnIceServers('host-token')).toEqual([stun]);
  }
  // One warning for each of the three failures, and none for the success before them.
  expect(warn).toHaveBeenCalledTimes(3);
});

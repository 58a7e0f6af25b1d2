import { setApiToken } from '#/api/apiClient';
import { clearStation, saveStation } from '#/station/stationStore';
import { FakeService, jwt } from '../../../tests/unit/FakeService';
import {
  bindHostAccount,
  getAutoAcceptRestriction,
  hostAccountDecision,
  jetonSignalingHote,
  registerHostDevice,
} from './hostAccount';

const tokenOf = (sub: string, salt = '') => jwt({ sub, exp: 4e9 }, `a${salt}`);

const ANA = { accessToken: tokenOf('ana'), stationMode: false };
const BEN = { accessToken: tokenOf('ben'), stationMode: false };
const NOBODY = { accessToken: null, stationMode: false };
const STATION = { ...ANA, stationMode: true };

test.each([
  ['a guest, whoever comes', { ...ANA, guest: true }, NOBODY, 'keep'],
  ['a station that stays one', STATION, { ...NOBODY, stationMode: true }, 'keep'],
  ['a station that is one no more', STATION, ANA, 'stop'],
  ['an account with a newer token', ANA, { ...ANA, accessToken: tokenOf('ana', '2') }, 'keep'],
  ['an account that signed out', ANA, NOBODY, 'stop'],
  ['an account that another followed', ANA, BEN, 'stop'],
  ['an account on what became a station', ANA, STATION, 'stop'],
  ['nobody', NOBODY, NOBODY, 'stop'],
])('a run of %s', (_what, atStart, later, decision) => {
  const binding = bindHostAccount({ guest: false, ...atStart });
  expect(hostAccountDecision(binding, later)).toBe(decision);
});

test("the server is never shown another account's token", async () => {
  const token = jetonSignalingHote(ANA.accessToken);
  setApiToken(tokenOf('ana', '2'));
  expect(await token()).toBe(tokenOf('ana', '2'));
  setApiToken(BEN.accessToken);
  expect(await token()).toBeNull();
});

test('a phone that becomes a station speaks as one at once', async () => {
  const service = new FakeService();
  service.on('POST /machines/host/register', { status: 200, body: { clientStation: true } });
  const token = jetonSignalingHote(ANA.accessToken);
  expect(getAutoAcceptRestriction()).toEqual({ ownerOnly: false });
  await saveStation({ machineId: 'm', clientId: '222222222' }, tokenOf('owner'), 'secret');
  expect(await token()).toBe(tokenOf('owner'));
  expect(getAutoAcceptRestriction()).toEqual({ ownerOnly: true, ownerUserId: 'owner' });
  const agent = { agent: 'android/1', agentCaps: ['host.screen'] };
  const device = { platform: 'android', deviceType: 'phone', ...agent } as const;
  await registerHostDevice({ ...device, clientId: '111111111', name: 'Mine' });
  expect(service.last('POST /machines/host/register').body).toEqual({
    ...device,
    clientId: '222222222',
  });
  await clearStation();
});

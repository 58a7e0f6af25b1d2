// The phone as a host, in both editions, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { getStringAsync, setStringAsync } from 'expo-clipboard';
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import * as edition from '#/build/edition';
import { holdClock } from '../../../tests/unit/holdClock';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { answerNotice, notices } from '../../../tests/unit/native/nativeNotifications';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  letIn,
  NOTHING,
  serverAnswers,
  serverSays,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { lastSocket, press, settle, startApp } from '../../../tests/unit/wholeApp';

jest.mock('expo-keep-awake');
jest.mock('expo-clipboard', () => ({ getStringAsync: jest.fn(), setStringAsync: jest.fn() }));
// Spread into an object whose values a test may replace.
jest.mock('#/build/edition', () => ({
  __esModule: true,
  ...jest.requireActual('#/build/edition'),
}));

holdClock();

const shade = () => [...notices.shown.values()].map(({ content }) => content.title);

test('from Start to a viewer who sees, chats and shares the clipboard, and to Stop', async () => {
  const service = await startSharing();
  expect(shows('Online, waiting for a connection')).toBe(true);
  expect(shows(/remote control isn't available in this version/)).toBe(true);
  expect(shows('Turn on control')).toBe(false);
  expect(activateKeepAwakeAsync).toHaveBeenCalled();
  expect(service.last('POST /machines/register').body).toMatchObject({
    name: "Robin's phone",
    agentCaps: expect.arrayContaining(['host.screen']),
  });

  await viewerAsks('ada');
  expect([shows('Request from: ada@example.org'), peers.length]).toEqual([true, 0]);
  await press('Accept');
  const ada = await viewerConnects();
  expect(ada.sees()).toBe('screen');
  expect(ada.heard('control_state')).toEqual([{ type: 'control_state', available: false }]);
  expect(['Screen shared', 'ada@example.org'].map(shows)).toEqual([true, true]);
  expect(shade()).toEqual(['ada@example.org connected to this phone']);

  await ada.say({ type: 'chat', text: 'Can you hear me?' });
  expect(shows('Can you hear me?')).toBe(true);
  await settle(5000);
  expect(shows('Can you hear me?')).toBe(false);
  await press('Chat');
  expect(shows('Can you hear me?')).toBe(true);
  await fireEvent.changeText(screen.getByLabelText('Write a message…'), ' Yes ');
  await press('Send');
  expect(ada.heard('chat')).toEqual([{ type: 'chat', text: 'Yes' }]);
  await press('Close');

  jest.mocked(setStringAsync).mockResolvedValue(true);
  jest.mocked(getStringAsync).mockResolvedValue('from the phone');
  await ada.say({ type: 'clipboard', text: 'from Ada' });
  expect(setStringAsync).toHaveBeenCalledWith('from Ada');
  expect(shows('Clipboard received from computer')).toBe(true);
  await press('Send clipboard to computer');
  expect(ada.heard('clipboard')).toEqual([{ type: 'clipboard', text: 'from the phone' }]);

  await press('Stop sharing');
  expect([ada.sees(), ada.heard('host:sharing-stopped').length]).toEqual([undefined, 1]);
  await settle(300);
  expect([whatLives(), shade(), shows('Ready')]).toEqual([NOTHING, [], true]);
  expect(deactivateKeepAwake).toHaveBeenCalled();
});

test('from the background, a request and a message reach the user as notifications', async () => {
  await startSharing();
  const ada = await letIn('ada');
  notices.shown.clear();
  await setAppState('background');

  await ada.say({ type: 'chat', text: 'Open the settings, please.' });
  const [id = ''] = notices.shown.keys();
  expect(notices.shown.get(id)?.content.body).toBe('Open the settings, please.');
  await act(async () => answerNotice(id, 'Done'));
  await settle();
  expect([ada.heard('chat'), shade()]).toEqual([[{ type: 'chat', text: 'Done' }], []]);
  // An answer is no tap, which would lead to the device list.
  expect(shows('Screen shared')).toBe(true);

  // Android shows only so many notices of an app.
  for (let count = 0; count < 8; count++) await ada.say({ type: 'chat', text: 'Hello?' });
  await viewerAsks('bob');
  expect(shade()).toEqual([...Array(5).fill('ada@example.org'), 'Connection request']);
  await serverSays('session:terminated');
  expect(shade()).not.toContain('Connection request');
  expect(shows(/Request from/)).toBe(false);
});

test("the relay's credentials are renewed while all timers stand still", async () => {
  const service = await startSharing();
  const fetches = () => service.calls.filter((call) => call === 'POST /turn/config').length;
  const before = fetches();
  await setAppState('background');
  jest.setSystemTime(Date.now() + 20 * 60_000);
  await act(async () => lastSocket().arrive('manager ping'));
  await settle(0);
  expect(fetches()).toBe(before + 1);
});

test('a session revoked in the background ends the sharing while all timers stand still', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await setAppState('background');
  await act(async () => lastSocket().arrive('session:revoked'));
  await settle(0);
  expect([whatLives(), ada.heard('host:sharing-stopped').length]).toEqual([NOTHING, 1]);
});

describe('the quick-support edition', () => {
  const session = { clientId: '912345678', code: 'AB39KF', hostToken: 'guest', expiresIn: 3600 };
  const REVOKE = 'DELETE /guest/sessions/self';

  async function open(expiresIn = 3600) {
    jest.replaceProperty(edition, 'IS_QUICKSUPPORT', true);
    const service = await startApp();
    service.on('POST /guest/sessions/turn-credentials', { status: 503 });
    service.on(REVOKE, { status: 204 });
    service.last('POST /guest/sessions').answer({ status: 429 });
    await settle();
    expect(shows(/Too many attempts/)).toBe(true);
    await press('Try again');
    // This phone's clock is years ahead of the service's.
    const body = { ...session, expiresIn, expiresAt: '2001-01-01T00:00:00.000Z' };
    service.last('POST /guest/sessions').answer({ status: 201, body });
    await settle();
    await press('Continue');
    return service;
  }

  test('shows ID and code, lets in a guest and nobody else, and gives the session back', async () => {
    capture.screenConsent = async () => false;
    const service = await open();
    expect(shows(/Screen sharing was declined/)).toBe(true);
    capture.screenConsent = async () => true;
    await press('Try again');
    await press('Continue');
    await serverAnswers();
    await settle(1000);
    const waiting = ['912 345 678', 'AB3-9KF', 'Expires in 0 h 59 min', /Waiting for the tech/];
    expect(waiting.filter((text) => !shows(text))).toEqual([]);

    await viewerAsks('eve', { unattended: true });
    expect([peers.length, shows(/Request from/)]).toEqual([0, false]);
    await viewerAsks('ada', { guest: true });
    expect((await viewerConnects()).sees()).toBe('screen');
    expect(['Technician connected', /can only SEE/].map(shows)).toEqual([true, true]);

    await press('End Tresolva Brisk');
    expect([whatLives(), shows('Support session ended')]).toEqual([NOTHING, true]);
    expect(service.calls.filter((call) => call === REVOKE)).toHaveLength(1);
    expect(service.calls).not.toContain('POST /machines/register');
  });

  test("a technician doesn't come in the name of an organisation that asked before", async () => {
    const service = await open();
    await serverAnswers();
    const answer = async (id: string, name: string) => {
      service
        .last(`GET /organizations/${id}/branding-public`)
        .answer({ status: 200, body: { name } });
      await settle();
    };
    await viewerAsks('ada', { guest: true, brandingOrgId: 'bank' });
    await answer('bank', 'The Bank');
    await viewerAsks('bob', { guest: true, brandingOrgId: 'shop' });
    await viewerAsks('eve', { guest: true });
    await viewerConnects();
    await answer('shop', 'The Shop');
    expect(['Technician connected', /The Bank|The Shop/].map(shows)).toEqual([true, false]);
  });

  test('once expired, it still shows who is in, and the way to end it', async () => {
    await open(20);
    await serverAnswers();
    await viewerAsks('ada', { guest: true });
    await viewerConnects();
    await settle(20_000);
    const texts = ['The support session has expired', 'Technician connected', 'AB3-9KF'];
    expect(texts.map(shows)).toEqual([true, true, false]);
    await press('End Tresolva Brisk');
    expect(whatLives()).toEqual(NOTHING);
  });
});

// The quick-support edition, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useSyncExternalStore } from 'react';
import { Store } from '#/common/Store';
import { holdClock } from '../../../tests/unit/holdClock';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { phone } from '../../../tests/unit/native/nativeDevice';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  NOTHING,
  serverAnswers,
  serverSays,
  setAppState,
  shows,
  viewerAsks,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { lastSocket, press, settle, startApp } from '../../../tests/unit/wholeApp';

// As in a build, the setting is there before any of the app loads.
jest.mock('#/build/edition', () => {
  process.env.EXPO_PUBLIC_EDITION = 'quick-support';
  return jest.requireActual('#/build/edition');
});

const fault = new Store(false);

/** A card that throws while there is a fault. */
function MockCard() {
  if (useSyncExternalStore(fault.subscribe, fault.get)) throw new Error('This card has a fault');
  return null;
}
jest.mock('#/host/received/ReceivedDocuments', () => ({
  ArrivedDocuments: MockCard,
  EarlierDocuments: () => null,
}));

holdClock();

const session = { clientId: '912345678', code: 'AB39KF', hostToken: 'guest', expiresIn: 3600 };
const REVOKE = 'DELETE /guest/sessions/self';

const RELAY = 'POST /guest/sessions/turn-credentials';

async function open(expiresIn = 3600) {
  const service = await startApp();
  service.on(RELAY, { status: 503 });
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

async function enter(name: string, brandingOrgId?: string) {
  await viewerAsks(name, { guest: true, brandingOrgId });
  return viewerConnects();
}

test('shows ID and code, lets in a guest and nobody else, and gives the session back', async () => {
  capture.screenConsent = async () => false;
  const service = await open();
  expect(shows(/Screen sharing was declined/)).toBe(true);
  capture.screenConsent = async () => true;
  await press('Try again');
  await press('Continue');
  // It is told too late for the start.
  const relay = { urls: ['turn:t.example'], username: 'u', credential: 'c' };
  service.on(RELAY, { status: 200, body: relay });
  await serverAnswers();
  await settle(1000);
  const waiting = ['912 345 678', 'AB3-9KF', 'Expires in 0 h 59 min', /Waiting for the tech/];
  expect(waiting.filter((text) => !shows(text))).toEqual([]);

  await viewerAsks('eve', { unattended: true });
  expect([peers.length, shows(/Request from/)]).toEqual([0, false]);
  await viewerAsks('ada', { guest: true });
  expect((await viewerConnects()).sees()).toBe('screen');
  expect(peers[0]?.configuration).toMatchObject({ iceServers: [{}, relay] });
  expect(['Technician connected', /is watching this phone's screen live/].map(shows)).toEqual([
    true,
    true,
  ]);

  await press('End Tresolva Brisk');
  expect([whatLives(), shows('Support session ended')]).toEqual([NOTHING, true]);
  expect(phone.window?.staysLit).toBe(false);
  expect(service.calls.filter((call) => call === REVOKE)).toHaveLength(1);
  // It asks for nothing that needs an account, and for no update but its own.
  expect(service.calls.filter((call) => !call.includes(' /guest/'))).toEqual([
    'GET /releases/latest?platform=mobile&variant=quicksupport',
  ]);
});

test('an organisation lends its name to its own technician, and only while that one is in', async () => {
  const service = await open();
  await serverAnswers();
  const answer = async (id: string, name: string) => {
    const call = `GET /organizations/${id}/branding-public`;
    service.last(call).answer({ status: 200, body: { name } });
    await settle();
  };
  const ada = await enter('ada', 'bank');
  await answer('bank', 'The Bank');
  await enter('eve');
  expect(shows("You're being helped by The Bank")).toBe(true);
  await ada.leave();
  const bob = await enter('bob', 'shop');
  await bob.leave();
  await answer('shop', 'The Shop');
  expect(['eve@example.org', /The Bank|The Shop/].map(shows)).toEqual([true, false]);
});

test.each([
  ['by a kick', false],
  ['by a kick while somebody is in', true],
  ['while its line was down', false],
])('a guest whom the server has dropped %s reads out no dead code', async (how, isWatched) => {
  await open();
  await serverAnswers();
  if (isWatched) await viewerAsks('ada', { guest: true });
  const ada = isWatched ? await viewerConnects() : null;
  const socket = lastSocket();
  await serverSays('disconnect', how.startsWith('by') ? 'io server disconnect' : 'transport close');
  if (how === 'while its line was down') {
    await serverSays('connect_error', new Error('websocket error'));
    expect(shows('AB3-9KF')).toBe(true);
    // The library gives up as well once the server itself has refused.
    socket.active = false;
    await serverSays('connect_error', new Error('unauthorized'));
  }
  const texts = ['AB3-9KF', 'New session', 'Technician connected'];
  expect(texts.map(shows)).toEqual([false, !isWatched, isWatched]);
  // Nobody can come any more, and in the background nothing else would tell.
  await ada?.leave();
  expect([whatLives(), shows('New session')]).toEqual([NOTHING, true]);
});

test('once expired, a phone that is forgotten in a pocket is shared no more, and says why', async () => {
  const service = await open();
  await serverAnswers();
  const ada = await enter('ada');
  await setAppState('background');
  /** No timer runs there, but the server's pings arrive. */
  const ping = async (milliseconds: number) => {
    jest.setSystemTime(Date.now() + milliseconds);
    await act(async () => lastSocket().arrive('manager ping'));
  };
  await ping(2 * 3_600_000);
  await ping(60_000);
  expect(ada.sees()).toBe('screen');
  await ada.leave();
  await ping(25_000);
  expect(whatLives().tracks).toBe(1);
  await ping(60_000);
  expect(whatLives()).toEqual(NOTHING);

  await setAppState('active');
  const texts = ['The support session has expired', 'AB3-9KF', 'End Tresolva Brisk'];
  expect(texts.map(shows)).toEqual([true, false, false]);
  await press('New session');
  service
    .last('POST /guest/sessions')
    .answer({ status: 201, body: { ...session, code: 'NEW123' } });
  await settle();
  expect(shows('NEW-123')).toBe(true);
});

test('what a helper wrote last can be read after they have left, until a new session', async () => {
  const service = await open(20);
  await serverAnswers();
  const ada = await enter('ada');
  await ada.say({ type: 'chat', text: 'Your new PIN is 4711. Bye!' });
  await ada.leave();
  await press('Chat (1)');
  const sheet = ['Your new PIN is 4711. Bye!', 'Session ended'];
  expect(sheet.map(shows)).toEqual([true, false]);
  // Their line may only have blinked.
  const field = screen.getByLabelText('Write a message…');
  await fireEvent.changeText(field, 'Thank you');
  expect(field.props).toMatchObject({ editable: true, value: 'Thank you' });
  expect(screen.getByRole('button', { name: 'Send' })).toBeDisabled();
  await settle(90_000);
  expect([whatLives(), ...sheet.map(shows)]).toEqual([NOTHING, true, true]);
  expect(screen.queryByLabelText('Write a message…')).toBeNull();
  await press('Close');

  await press('New session');
  service.last('POST /guest/sessions').answer({ status: 201, body: session });
  await settle();
  expect(['AB3-9KF', 'Chat'].map(shows)).toEqual([true, false]);
});

test('it can be read while the next helper is in, and after End', async () => {
  await open();
  await serverAnswers();
  const ada = await enter('ada');
  await ada.say({ type: 'chat', text: 'Please leave the phone on tonight.' });
  await ada.leave();
  const eve = await enter('eve');
  await eve.say({ type: 'chat', text: 'Your case is 12.' });
  await press('Chat (2)');
  const lines = ['Please leave the phone on tonight.', 'Your case is 12.'];
  expect(lines.map(shows)).toEqual([true, true]);
  await press('Close');
  await press('End Tresolva Brisk');
  expect(shows('Support session ended')).toBe(true);
  await press('Chat');
  expect(lines.map(shows)).toEqual([true, true]);
  // The service tells them that the person has ended the session.
  expect(eve.heard('host:sharing-stopped')).toEqual([]);
});

test('a helper who sets a clock right that was years ahead lengthens no session', async () => {
  await open(20);
  await serverAnswers();
  const ada = await enter('ada');
  jest.setSystemTime(Date.now() - 3 * 365 * 24 * 3_600_000);
  await ada.leave();
  await settle(20_000);
  expect(['AB3-9KF', 'New session'].map(shows)).toEqual([false, true]);
  await settle(60_000);
  expect(whatLives()).toEqual(NOTHING);
});

test('whoever tries again after the server has forgotten the session is offered a new one', async () => {
  capture.screenConsent = async () => false;
  await open();
  capture.screenConsent = async () => true;
  await press('Try again');
  await press('Continue');
  lastSocket().active = false;
  await serverSays('connect_error', new Error('unauthorized'));
  expect(['AB3-9KF', 'New session', /Connection error/].map(shows)).toEqual([false, true, false]);
});

test('once expired, it suggests nothing that would put out who is in, and a new session after that', async () => {
  await open(20);
  await serverAnswers();
  const ada = await enter('ada');
  const texts = [
    'The support session has expired',
    'New session',
    'Technician connected',
    'AB3-9KF',
  ];
  expect(texts.map(shows)).toEqual([false, false, true, false]);
  await settle(20_000);
  expect(texts.map(shows)).toEqual([false, false, true, false]);
  await ada.leave();
  expect(texts.map(shows)).toEqual([true, true, false, false]);
  await press('End Tresolva Brisk');
  expect(whatLives()).toEqual(NOTHING);
});

test('a card that throws puts nobody out, and the sharing can still be ended', async () => {
  await open();
  await serverAnswers();
  const ada = await enter('ada');
  // React says there what it has caught.
  jest.spyOn(console, 'error').mockReturnValue();
  await act(async () => fault.set(true));
  const texts = ['Something went wrong. Try again.', 'Technician connected', 'End Tresolva Brisk'];
  expect([ada.sees(), ...texts.map(shows)]).toEqual(['screen', true, true, true]);
  await act(async () => fault.set(false));
  await press('Try again');
  expect([ada.sees(), ...texts.map(shows)]).toEqual(['screen', false, true, true]);
});

test('whoever comes with the code while Android has ended the capture gets in by one tap', async () => {
  await open();
  await serverAnswers();
  await act(async () => capture.tracks.at(-1)?.end());
  capture.screenConsent = async () => false;
  await viewerAsks('ada', { guest: true });
  expect(shows('Waiting for screen sharing…')).toBe(true);
  capture.screenConsent = async () => true;
  await press('Start sharing');
  expect((await viewerConnects()).sees()).toBe('screen');
});

test('whoever hangs up, which ends the capture, can put that right before the technician comes', async () => {
  await open();
  await serverAnswers();
  await act(async () => capture.tracks.at(-1)?.end());
  await settle();
  const texts = ['Waiting for screen sharing…', 'AB3-9KF', /Waiting for the tech/];
  expect(texts.map(shows)).toEqual([true, true, false]);
  await press('Start sharing');
  expect(texts.map(shows)).toEqual([false, true, true]);
  await viewerAsks('ada', { guest: true });
  expect((await viewerConnects()).sees()).toBe('screen');
});

test('once the code has expired, a screen that is lost keeps nobody from a new session', async () => {
  await open(20);
  await serverAnswers();
  await act(async () => capture.tracks.at(-1)?.end());
  await settle(20_000);
  expect(['New session', 'Start sharing'].map(shows)).toEqual([true, false]);
});

// A client station from its code to its end, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { clearStation } from '#/station/stationStore';
import { endTechnicianSession } from '#/station/technicianSession';
import { type FakeService, type HeldRequest, jwt, ok } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { camera } from '../../../tests/unit/qrCamera';
import { setAppState } from '../../../tests/unit/sharedPhone';
import { press, settle, signIn, startApp } from '../../../tests/unit/wholeApp';

jest.mock('#/platform/capture/QrCamera', () => jest.requireActual('../../../tests/unit/qrCamera'));

const CODES = '/machines/client-station/codes';
const ENROLL = 'POST /machines/client-station/enroll';
const STEP_UP = 'POST /auth/step-up';
const UNENROLL = 'DELETE /machines/m1/client-station';

afterEach(() =>
  act(async () => {
    endTechnicianSession('ended');
    await clearStation();
  }),
);
holdClock();

let service: FakeService;

async function answer(call: string, ...reply: Parameters<HeldRequest['answer']>) {
  service.last(call).answer(...reply);
  await settle();
}

const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
const shows = (text: string | RegExp) => screen.queryAllByText(text).length > 0;

function enrolled() {
  const claims = { sub: 'robin', exp: Math.floor(Date.now() / 1000) + 3600 };
  const machineToken = jwt(claims, 'm');
  return ok({ machineId: 'm1', machineToken, machineSecret: 's' });
}

async function openUnlockForm() {
  service = await startApp();
  service.on(ENROLL, enrolled());
  await press('Set up as a client station');
  await type('Setup code', 'abcd efgh jkmn pqrs');
  await press('Set up this device');
  await press('Settings');
  await press('Show my devices');
  await type('Email address', 'robin@example.org');
}

test('a code that can’t be drawn shows as text, and looks revoked only when it is', async () => {
  const made = { id: 'k', code: 'NOT-A-CODE', expiresAt: 'later' };
  service = await startApp();
  await signIn();
  await press('Prepare a client station');
  await type('Name (optional)', '  ');
  await press('Create code');
  expect(service.last(`POST ${CODES}`).body).toEqual({});
  await answer(`POST ${CODES}`, {
    status: 403,
    body: { code: 'CLIENT_STATION_TOO_MANY_ACTIVE_CODES' },
  });
  expect(shows(/^Too many unused codes/)).toBe(true);

  await press('Create code');
  await answer(`POST ${CODES}`, ok(made));
  await answer(`GET ${CODES}`, ok([{ id: 'k', expiresAt: 'later' }]));
  expect([shows('NOT-A-CODE'), shows('Unnamed — valid until later')]).toEqual([true, true]);
  expect(screen.queryByLabelText('Setup code')).toBeNull();

  await press('Revoke');
  await answer(`DELETE ${CODES}/k`, 'unreachable');
  await answer(`GET ${CODES}`, 'unreachable');
  expect([shows('NOT-A-CODE'), shows('Revoke'), shows(/^Can't reach/)]).toEqual([true, true, true]);
  await press('Revoke');
  await answer(`DELETE ${CODES}/k`, { status: 204 });
  expect([shows('NOT-A-CODE'), shows('Revoke'), shows('Create code')]).toEqual([
    false,
    false,
    true,
  ]);
});

test('the scanner takes one code of its kind each time that it is opened', async () => {
  const scan = (text: string) => act(() => camera.onRead(text));
  service = await startApp();
  await press('Set up as a client station');
  await press('Scan a QR code');
  await scan('zqr://connect/123456789');
  await scan('abcdefghjkmnpqrs');
  await scan('0000000000000000');
  await settle();
  expect(service.requests.filter(({ call }) => call === ENROLL)).toMatchObject([
    { body: { code: 'ABCDEFGHJKMNPQRS', hostname: "Robin's phone", osVersion: '15' } },
  ]);
  await answer(ENROLL, { status: 409 });
  // Its user may have made an account first, or a technician has set it up before.
  const [theirAccount, technician] = screen.getAllByText(/(account|registered)\b/);
  expect(theirAccount).toHaveTextContent(/sign in to that account and remove this device/);
  expect(technician).toHaveTextContent(/^This phone is already registered/);
  expect(screen.getByLabelText('Setup code').props.value).toBe('ABCD-EFGH-JKMN-PQRS');

  await press('Scan a QR code');
  await scan('zqr://client-station/ABCD-EFGH-JKMN-PQRS');
  await settle();
  await answer(ENROLL, enrolled());
  expect(shows(/^This device is managed by your technician/)).toBe(true);
});

test('the unlock form forgets its secrets, and a session that ran out says so', async () => {
  await openUnlockForm();
  await type('Password', 'wrong');
  await press('Unlock');
  await answer(STEP_UP, { status: 403, body: { code: 'STEP_UP_LOCKED' } });
  expect(shows('Too many attempts. Try again in 15 min.')).toBe(true);

  await press('Cancel');
  await press('Show my devices');
  await type('Verification or recovery code', '123456');
  await press('Unlock');
  expect(service.last(STEP_UP).body).toEqual({ email: 'robin@example.org', code: '123456' });
  await answer(STEP_UP, ok({ accessToken: 't', expiresIn: 60 }));
  expect(shows(/time left: 01:00/)).toBe(true);

  // A question that the technician left standing goes with their session.
  await press('Leave client station mode');
  await settle(60_000);
  expect([
    shows('The technician session has expired.'),
    shows('Leave client station mode?'),
  ]).toEqual([true, false]);
});

test('an unlock form left open closes, and takes the secrets along', async () => {
  const fill = async () => {
    await press('Show my devices');
    await type('Password', 'secret');
    await press('Unlock');
    await answer(STEP_UP, 'unreachable');
    expect(shows(/^Can't reach the server/)).toBe(true);
  };
  const isOpen = () => screen.queryByLabelText('Password') !== null;
  await openUnlockForm();
  await press('Cancel');
  await fill();
  await settle(59_000);
  await type('Password', 'other');
  await settle(59_000);
  expect(isOpen()).toBe(true);
  await settle(1000);
  expect(isOpen()).toBe(false);

  await fill();
  await setAppState('background');
  await settle(30_000);
  await setAppState('active');
  expect(isOpen()).toBe(false);
});

test('a late unlock leaves no station open behind a technician who has gone', async () => {
  const letIn = () => answer(STEP_UP, ok({ accessToken: 't', expiresIn: 900 }));
  await openUnlockForm();
  await press('Unlock');
  await press(/^Back/);
  await letIn();
  expect(shows(/time left/)).toBe(false);

  await press('Settings');
  await press('Show my devices');
  await type('Email address', 'robin@example.org');
  await press('Unlock');
  AppState.currentState = 'background';
  await letIn();
  expect(shows(/time left/)).toBe(true);
  await settle(30_000);
  expect([shows(/time left/), shows(/stayed in the background/)]).toEqual([false, true]);
});

test('a late unlock leaves the form alone that the next person has opened', async () => {
  await openUnlockForm();
  await press('Unlock');
  await setAppState('background');
  // Android's timers stand still there.
  jest.setSystemTime(Date.now() + 30_000);
  await setAppState('active');
  await press('Show my devices');
  await type('Password', 'secret');
  await answer(STEP_UP, ok({ accessToken: 't', expiresIn: 900 }));
  expect(screen.getByLabelText('Password')).toHaveDisplayValue('secret');
});

test('a technician is not still signed in when Android makes the window anew', async () => {
  await openUnlockForm();
  service.on(STEP_UP, ok({ accessToken: 't', expiresIn: 900 }));
  await press('Unlock');
  AppState.currentState = 'background';
  await screen.unmount();
  await settle(60_000);
  await startApp();
  expect([shows(/^This device is managed/), shows(/time left/)]).toEqual([true, false]);
});

test('the station stays one until the service has let it go', async () => {
  const leave = async () => {
    await press('Leave client station mode');
    await press('Leave client station mode');
  };
  await openUnlockForm();
  service.on(STEP_UP, ok({ accessToken: 't', expiresIn: 600 }));
  await press('Unlock');
  await leave();
  await answer(UNENROLL, { status: 500 });
  expect(shows('Something went wrong. Try again.')).toBe(true);
  await press('OK');

  await leave();
  await answer(UNENROLL, { status: 404 });
  expect(screen.getByRole('button', { name: 'Sign in' })).toBeOnTheScreen();
});

// A screen that throws while it is drawn, in the whole app as Android loads it.
import { act } from '@testing-library/react-native';
import { useSyncExternalStore } from 'react';
import { DeviceEventEmitter } from 'react-native';
import { Store } from '#/common/Store';
import { handlePushNavigation } from '#/push/notifications';
import { holdClock } from '../../../tests/unit/holdClock';
import {
  letIn,
  NOTHING,
  shows,
  startSharing,
  viewerAsks,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { connectToOffice, press, settle, signIn, startApp } from '../../../tests/unit/wholeApp';

/**
 * Stores and not plain variables, so that a change draws the mounted mocks again and the fault
 * strikes a screen already showing. There are two, so that a sheet can fail while the session
 * under it stands.
 */
const fault = new Store(false);
const sheetFault = new Store(false);

/** Stands on the host's screen, on a session's, in the device list, and in what shows over all screens. */
function MockCard() {
  // Throws during drawing, which is what React's error boundaries catch; an error in an event
  // handler would not reach them.
  if (useSyncExternalStore(fault.subscribe, fault.get)) throw new Error('This card has a fault');
  return null;
}
function MockList() {
  if (useSyncExternalStore(sheetFault.subscribe, sheetFault.get))
    throw new Error('So has this list');
  return null;
}
// The factories may name these components because Jest permits outer names that begin with `mock`,
// in capitals or not.
jest.mock('#/tools/scripts/ScriptLists', () => ({ RepairList: MockList, SnippetList: MockList }));
jest.mock('#/host/screen/SessionActivity', () => ({ SessionActivity: MockCard }));
jest.mock('#/session/PictureNotes', () => ({ PictureNotes: MockCard }));
jest.mock('#/host/parts/BrandLine', () => ({ BrandLine: MockCard }));
jest.mock('#/host/chat/ChatBanner', () => ({ ChatBanner: MockCard }));
jest.mock('#/screens/support/SupportPanel', () => ({ SupportPanel: MockCard }));

holdClock();
// The stores outlive a test, so a fault left on would reach the next one.
beforeEach(() => {
  fault.set(false);
  sheetFault.set(false);
  // React says there what it has caught.
  jest.spyOn(console, 'error').mockReturnValue();
});

const FAILED = 'Something went wrong. Try again.';

/**
 * The change runs inside `act`, so React has drawn the result before `settle` lets what follows
 * from it happen.
 */
async function setFault(isThere: boolean): Promise<void> {
  await act(async () => fault.set(isThere));
  await settle();
}

async function pressBackButton(): Promise<void> {
  await act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
  await settle();
}

test('a sharing goes on, is told of and can be stopped, however often its screen throws', async () => {
  await startSharing();
  const ada = await letIn('ada');
  // The fault stays on through the first Retry, so the same screen throws twice. The sharing has
  // to survive both, and only after the fault is lifted does Retry bring the host screen back.
  await setFault(true);
  expect([FAILED, /is watching this phone's screen/].map(shows)).toEqual([true, true]);
  await press('Retry');
  expect([ada.sees(), shows(FAILED)]).toEqual(['screen', true]);
  await setFault(false);
  await press('Retry');
  expect([FAILED, 'Screen shared'].map(shows)).toEqual([false, true]);

  await setFault(true);
  await press('Stop sharing');
  await settle(300);
  // Ada is told exactly once, and nothing of the sharing is left alive, although Stop was pressed
  // on the failed screen and not on the host's own.
  expect([ada.heard('host:sharing-stopped').length, whatLives()]).toEqual([1, NOTHING]);
  await setFault(false);
  // The fault is gone, but the failed screen still stands; the back button must lead from it to
  // the device list.
  await pressBackButton();
  expect([FAILED, 'My devices'].map(shows)).toEqual([false, true]);
});

test('neither a question nor a message that cannot be drawn takes the sharing along', async () => {
  const service = await startSharing();
  const ada = await letIn('ada');
  await press('Back');
  await press('Settings');
  // Set while the settings show, before the chat message and the next viewer's question arrive.
  fault.set(true);
  await ada.say({ type: 'chat', text: 'Hello' });

  // The question names an organisation, so its branding is asked for; the answer below comes
  // before the check.
  await viewerAsks('bob', { brandingOrgId: 'bank' });
  const branding = { status: 200, body: { name: 'The Bank' } };
  service.last('GET /organizations/bank/branding-public').answer(branding);
  await settle();
  // Bob's question cannot be shown, yet Ada still sees the screen and the settings stay where they
  // are.
  expect([ada.sees(), shows('Settings'), shows(/bob@/)]).toEqual(['screen', true, false]);
});

test('from a home that throws each time, the settings can still be reached', async () => {
  await startApp();
  await signIn();
  // The device list is the home of a signed-in account, so there is no other home to go back to,
  // and the header offers the settings.
  await setFault(true);
  expect(shows(FAILED)).toBe(true);
  await press('Settings');
  expect([FAILED, 'Settings'].map(shows)).toEqual([false, true]);
  // Back from the settings draws the home anew, which throws again.
  await pressBackButton();
  expect(shows(FAILED)).toBe(true);
  await setFault(false);
  await press('Retry');
  expect(shows('My devices')).toBe(true);
});

test('a session goes on under a sheet that throws, which can be tried again and closed', async () => {
  await startApp();
  await signIn();
  const office = await connectToOffice();
  await press('More');
  await press('Scripts');
  // Only the lists in the sheet throw now; the session's own mocks follow the other store.
  await act(async () => sheetFault.set(true));
  await press('Retry');
  // The sheet keeps its title while its content fails, so it can still be closed.
  expect([FAILED, 'Script Library'].map(shows)).toEqual([true, true]);
  sheetFault.set(false);
  await press('Retry');
  expect([FAILED, 'Script Library'].map(shows)).toEqual([false, true]);
  await pressBackButton();
  // Closing the sheet must not have touched the connection.
  expect([office.peer.isDisposed, shows(/Connected to/)]).toEqual([false, true]);
});

test('a session ends as by Quit, with nothing held down, and a push leads on from there', async () => {
  await startApp();
  await signIn();
  const office = await connectToOffice();
  await press('System');
  // Ctrl stays held on the remote computer until a key-up is sent.
  await press('Ctrl');
  // Takes away what was heard so far, so that the next check sees just what the fault causes.
  office.heard();
  await setFault(true);
  // Exactly one message: the release of Ctrl, without which the key would stay down on the
  // computer.
  expect(office.heard('hid')).toMatchObject([{ kind: 'key_up' }]);
  expect([office.socket.count('session:end'), office.peer.isDisposed]).toEqual([1, true]);
  expect(shows(FAILED)).toBe(true);

  await setFault(false);
  // The failed screen must not block navigation that comes from outside it.
  await act(async () => void handlePushNavigation());
  expect([FAILED, 'My devices'].map(shows)).toEqual([false, true]);
});

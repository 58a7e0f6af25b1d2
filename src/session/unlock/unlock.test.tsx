import { fireEvent, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

holdClock();

const ACCOUNTS = [
  { username: 'robin', display: 'Robin Ashby' },
  { username: 'frontdesk', display: 'Front desk' },
];

const atSignIn = (preselect?: string) => [
  { type: 'host_info', platform: 'windows' },
  { type: 'prelogin_host' },
  { type: 'prelogin_accounts', accounts: ACCOUNTS, preselect },
];

const field = () => screen.getByPlaceholderText('Windows password');
const dialog = () => screen.queryByText('Unlock the remote computer');
const confirm = () => screen.getAllByRole('button', { name: 'Unlock' }).at(-1);

async function openDialog(preselect?: string) {
  const session = await openSession();
  await session.letIn(...atSignIn(preselect));
  session.heard();
  await press('More');
  await press('Unlock');
  return session;
}

test('a password leaves once, with the chosen account, and is kept nowhere', async () => {
  const session = await openDialog();
  await fireEvent.changeText(field(), 'quiet-harbour');
  expect(confirm()).toBeDisabled();
  await press('Front desk');
  // A new list keeps the choice.
  await session.say({ type: 'prelogin_accounts', accounts: ACCOUNTS, preselect: 'robin' });
  await fireEvent(field(), 'submitEditing');
  expect(session.heard('unlock-credential')).toEqual([
    { type: 'unlock-credential', username: 'frontdesk', password: 'quiet-harbour' },
  ]);
  expect(dialog()).toBeNull();

  await session.say({ type: 'unlock-credential-ack', ok: false, reason: 'account_locked' });
  expect(screen.getByText('This Windows account is locked. Try again later.')).toBeTruthy();
  expect(field().props.value).toBe('');
});

test('a late refusal leaves the next password alone, and one that nobody waits for says nothing', async () => {
  const session = await openDialog('robin');
  const refusal = { type: 'unlock-credential-ack', ok: false };
  await session.say(refusal);
  const error = () => screen.queryByText(/^Sign-in failed/) !== null;
  expect(error()).toBe(false);
  await fireEvent.changeText(field(), 'quiet-harbor');
  await fireEvent(field(), 'submitEditing');
  await press('More');
  await press('Unlock');
  await fireEvent.changeText(field(), 'quiet-harb');
  await session.say(refusal);
  expect([field().props.value, error()]).toEqual(['quiet-harb', true]);

  await press('Cancel');
  await session.say(refusal);
  expect(dialog()).toBeNull();
});

test('of two passwords under way the newest decides', async () => {
  const session = await openDialog('robin');
  const answer = (ok: boolean) => session.say({ type: 'unlock-credential-ack', ok });
  const sendTwo = async () => {
    for (const password of ['quiet-harbor', 'quiet-harbour']) {
      if (!dialog()) await press('Unlock');
      await fireEvent.changeText(field(), password);
      await fireEvent(field(), 'submitEditing');
    }
  };
  await sendTwo();
  await answer(false);
  expect(dialog()).toBeNull();
  await answer(true);
  expect(dialog()).toBeNull();
  await sendTwo();
  await answer(false);
  await answer(false);
  expect(screen.getByText(/^Sign-in failed/)).toBeTruthy();
  // One that is never answered at all is forgotten.
  await sendTwo();
  await answer(true);
  jest.setSystemTime(Date.now() + 30_000);
  await sendTwo();
  await answer(false);
  await answer(false);
  expect(screen.getByText(/^Sign-in failed/)).toBeTruthy();
});

test('a password is never tried on another account than the one it was typed for', async () => {
  const session = await openDialog();
  await press('Front desk');
  await fireEvent.changeText(field(), 'quiet-harbour');
  const [robin] = ACCOUNTS;
  await session.say({ type: 'prelogin_accounts', accounts: [robin], preselect: 'robin' });
  expect(confirm()).toBeDisabled();
  await press('Robin Ashby');
  expect(confirm()).toBeEnabled();
});

test('the dialog goes with the session, whose end it would hide', async () => {
  const session = await openDialog('robin');
  await fireEvent.changeText(field(), 'quiet-harb');
  await session.signal('session:terminated', {});
  expect(dialog()).toBeNull();
});

test('a password that could not leave is not called sent', async () => {
  const session = await openDialog('robin');
  await fireEvent.changeText(field(), 'quiet-harbour');
  session.peer().channel('hid').readyState = 'closing';
  await fireEvent(field(), 'submitEditing');
  expect(session.heard('unlock-credential')).toEqual([]);
  expect(screen.getByText('Connection error. Check your network.')).toBeTruthy();
});

test('the dialog stays while somebody types, though the computer was unlocked on site', async () => {
  const session = await openDialog('robin');
  await fireEvent.changeText(field(), 'quiet-harb');
  await session.reopen();
  expect(field().props.value).toBe('quiet-harb');
  await fireEvent(field(), 'submitEditing');
  expect([session.heard('unlock-credential'), dialog()]).toEqual([[], null]);
  // The new connection has brought back the tools.
  await press('More');
  await press('Terminal');
  expect(screen.queryByRole('button', { name: 'Annotate' })).toBeNull();
});

test('at the sign-in screen a tool points to the banner instead of opening', async () => {
  const session = await openSession();
  await session.letIn(...atSignIn());
  await press('System');
  expect(screen.queryByText('Shortcuts')).toBeNull();
  expect(screen.getByText('Computer locked: view only. To sign in, use “Unlock”.')).toBeTruthy();
});

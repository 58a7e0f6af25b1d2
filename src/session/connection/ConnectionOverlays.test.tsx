import { act, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

holdClock();

const isSpoken = (text: ReturnType<typeof screen.getByText>) => {
  let at: typeof text | null = text;
  while (at && !at.props.accessibilityLiveRegion) at = at.parent;
  return at !== null;
};

test('a rejection shows the administrator’s own words, and both ways out lead out', async () => {
  const session = await openSession();
  await session.ask();
  await session.signal('connection:sent', { status: 'pending_approval', requestId: 'r' });
  expect(screen.getByText('An administrator must approve this connection.')).toBeTruthy();
  await session.signal('connection:rejected-by-admin', { requestId: 'r', reason: '  Not today. ' });
  expect(screen.getByText('An administrator denied this connection.')).toBeTruthy();
  expect(screen.getByText('Not today.')).toBeTruthy();
  await press('Back to my devices');
  await press('Quit');
  expect(session.onDisconnect).toHaveBeenCalledTimes(2);
});

test('where the session stands is read out once', async () => {
  const session = await openSession();
  await session.ask();
  expect(screen.getAllByText(/^Connecting to/).filter(isSpoken)).toHaveLength(1);
  await session.signal('connection:sent', { status: 'pending_approval', requestId: 'r' });
  expect(screen.getAllByText('Waiting for approval…').filter(isSpoken)).toHaveLength(1);
});

test('a host that ends the session is believed at once', async () => {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  await press('Hide toolbars');
  await session.say({ type: 'session_ended_by_host' });
  expect(screen.getByText('The host ended the session')).toBeTruthy();
  // The way out comes back with the end.
  expect(screen.getByRole('button', { name: 'Quit' })).toBeTruthy();
});

test('a session that the server calls ended keeps its last picture, and takes no more keys', async () => {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  await press('Keyboard');
  await session.signal('session:ended', {});
  expect(screen.getByText('Disconnected')).toBeTruthy();
  for (const name of ['Keyboard', 'System']) {
    expect(screen.getByRole('button', { name })).toBeDisabled();
  }
  expect(screen.queryByLabelText('Switch to typing with suggestions')).toBeNull();
  await press('Quit');
  expect(session.onDisconnect).toHaveBeenCalledTimes(1);
});

test('what was said can still be read when the session is over', async () => {
  const session = await openSession();
  await session.letIn({ type: 'chat', text: 'Back at two' });
  await press('More');
  await session.say({ type: 'session_ended_by_host' });
  // The reason is in sight, and what only served the picture is gone.
  const tools = screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel);
  expect(tools).toEqual(['Back to my devices', 'Hide toolbars', 'More', 'Quit']);
  await press('More');
  expect(screen.queryByRole('button', { name: 'View only' })).toBeNull();
  await press('Chat');
  expect(screen.getByText('Back at two')).toBeTruthy();
});

test('an unverified address can be written to again, and taken up once it is verified', async () => {
  const session = await openSession();
  await session.ask();
  await session.signal('connection:error', { code: 'email_not_verified' });
  const resend = () => screen.getByRole('button', { name: 'Resend the email' });
  // Android reads a live region anew when a button in it changes.
  expect(isSpoken(resend())).toBe(false);

  await press('Resend the email');
  expect(resend()).toBeDisabled();
  const answer = (status: number) =>
    act(() => session.service.last('POST /auth/verify-email/resend').answer({ status }));
  await answer(500);
  expect(screen.getByText('Could not send the email. Try again in a moment.')).toBeTruthy();
  await press('Resend the email');
  await answer(204);
  expect(screen.getByText('Email sent. Check your inbox.')).toBeTruthy();

  await press("I've verified my address");
  expect(session.refreshSession).toHaveBeenCalled();
  expect(session.onDisconnect).toHaveBeenCalledTimes(1);
});

test('whoever leaves while a verified address is taken up is not called back', async () => {
  const session = await openSession();
  await session.ask();
  await session.signal('connection:error', { code: 'email_not_verified' });
  let finish = (_isFresh: boolean) => {};
  session.refreshSession.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  await press("I've verified my address");
  await session.unmount();
  await act(async () => finish(true));
  expect(session.onDisconnect).not.toHaveBeenCalled();
});

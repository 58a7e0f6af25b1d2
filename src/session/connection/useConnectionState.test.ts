import { act, renderHook } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { HOST, startClient } from '../../../tests/unit/startClient';
import { useConnectionState } from './useConnectionState';

holdClock();

async function askForSession(isCamera = false) {
  const remote = await startClient();
  const { result } = await renderHook(() => useConnectionState(remote.client, isCamera));
  await act(() => remote.client.requestConnection(HOST));
  const hear = (event: string, payload: object = {}) =>
    act(() => remote.socket.arrive(event, payload));
  return { ...remote, hear, now: () => result.current };
}

test.each([
  ['connection:refused', { reason: 'timeout' }, 'errors.connectionExpired'],
  ['connection:refused', { reason: 'declined' }, 'errors.connectionRefused'],
  ['session:terminated', { reason: 'access_revoked' }, 'errors.accessRevoked'],
  ['connection:error', { code: 'email_not_verified' }, 'errors.emailNotVerified'],
])('%s %j ends the session with its own text', async (event, payload, errorKey) => {
  const { hear, now } = await askForSession();
  await hear(event, payload);
  expect(now()).toMatchObject({ situation: 'failed', errorKey, errorDetail: null });
});

test('a host that ends the session is believed while its line is still up', async () => {
  const { answer, peer, now } = await askForSession();
  await act(() => answer());
  expect(now().status).toBe('connected');
  await act(() => peer().channel('hid').emit('message', '{"type":"session_ended_by_host"}'));
  expect(now()).toMatchObject({ status: 'failed', errorKey: 'errors.endedByHost' });
});

test('an administrator decides before the host is asked, and may say why not', async () => {
  const { hear, now } = await askForSession();
  await act(() => jest.advanceTimersByTimeAsync(1500));
  expect(now().situation).toBe('awaitingConsent');
  await hear('connection:sent', { status: 'pending_approval', requestId: 'r1' });
  expect(now()).toMatchObject({ situation: 'awaitingApproval', awaitingConsent: false });
  await hear('connection:rejected-by-admin', { requestId: 'r1', reason: '  Not today. ' });
  expect(now()).toMatchObject({
    situation: 'failed',
    errorKey: 'errors.approvalDenied',
    errorDetail: 'Not today.',
  });
});

test('a phone that nobody looks at gives up on its capture, until it is asked again', async () => {
  const { hear, now, peers } = await askForSession();
  await hear('capture:reauth', { clientId: HOST, pending: true });
  expect(now().situation).toBe('capturePending');
  await act(() => jest.advanceTimersByTimeAsync(90_000));
  expect(now().situation).toBe('captureNotValidated');
  await act(() => now().retryCapture());
  expect(now().captureReauth).toBe('none');
  expect(peers).toHaveLength(2);
});

test('a phone may lose its picture while it is watched, and only a new connection brings one', async () => {
  const { hear, answer, now, peer, client } = await askForSession();
  const comeUp = () =>
    act(async () => {
      await answer();
      peer().channel('hid').emit('open');
    });
  await hear('capture:reauth', { clientId: HOST, pending: true });
  await comeUp();
  expect(now().situation).toBe('connected');
  await hear('capture:reauth', { clientId: HOST, pending: true });
  expect(now()).toMatchObject({ status: 'connected', situation: 'capturePending' });

  // The line blinks.
  await act(() => peer().become('disconnected'));
  expect(now().situation).toBe('reconnecting');
  await act(() => peer().become('connected'));
  expect(now()).toMatchObject({ status: 'connected', situation: 'capturePending' });

  await act(() => client.retryConnection());
  await comeUp();
  expect(now().situation).toBe('connected');
});

test('a safety code is never shown for another connection than its own', async () => {
  const { client, answer, peer, now } = await askForSession();
  const codes: ((code: string) => void)[] = [];
  jest
    .spyOn(client, 'getSafetyCode')
    .mockImplementation(() => new Promise((resolve) => void codes.push(resolve)));
  await act(() => answer());
  await act(() => peer().become('disconnected'));
  await act(() => peer().become('connected'));
  expect(codes).toHaveLength(2);
  await act(() => codes[0]?.('11 11'));
  expect(now()).toMatchObject({ situation: 'connected', safetyCode: null });
  await act(() => codes[1]?.('22 22'));
  expect(now().safetyCode).toBe('22 22');
});

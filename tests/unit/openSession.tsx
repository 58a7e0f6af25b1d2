// The whole session screen for tests, connected to a host that says and hears what a test wants.
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SessionScreen } from '#/session/SessionScreen';
import { InApp } from '#/ui/InApp';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import { FakeService } from './FakeService';
import { HOST, startClient } from './startClient';

const mockBuilt: { client: WebRTCClient | null } = { client: null };
jest.mock('#/session/connection/useSessionClient', () => ({
  useSessionClient: () => ({ client: mockBuilt.client, viewerId: 'v-1' }),
}));
const mockRefresh = jest.fn(async () => true);
jest.mock('#/auth/AuthProvider', () => ({ useAuth: () => ({ refreshSession: mockRefresh }) }));
// The test decides when the host is reached.
jest.mock('#/session/connection/useConnect', () => ({ useConnect: () => undefined }));

type Words = { type: string } & Record<string, unknown>;

/** Presses the button of this name that lies on top. */
export async function press(name: string): Promise<void> {
  const button = screen.getAllByRole('button', { name }).at(-1);
  if (button) await fireEvent.press(button);
}

/** Needs `holdClock`. */
export async function openSession({ toolsOnly = false } = {}) {
  const line = await startClient();
  mockBuilt.client = line.client;
  const service = new FakeService();
  const onDisconnect = jest.fn();
  const view = await render(
    <InApp>
      <SessionScreen
        hostId={HOST}
        jwtToken="token"
        toolsOnly={toolsOnly}
        onDisconnect={onDisconnect}
      />
    </InApp>,
  );
  const hid = () => line.peer().channel('hid');
  return {
    ...line,
    ...view,
    service,
    onDisconnect,
    refreshSession: mockRefresh,
    ask: () => act(() => line.client.requestConnection(HOST)),
    /** What the signalling server says. */
    signal: (event: string, payload: unknown) => act(() => line.socket.arrive(event, payload)),
    /** The host lets the viewer in and says how things stand. */
    async letIn(...words: Words[]) {
      await act(async () => {
        await line.reach();
        hid().emit('open');
        for (const message of words) hid().emit('message', JSON.stringify(message));
      });
    },
    say: (...words: Words[]) =>
      act(() => {
        for (const message of words) hid().emit('message', JSON.stringify(message));
      }),
    /** A next connection takes the place of this one. */
    async reopen() {
      await act(() => hid().close());
      await act(() => jest.advanceTimersByTimeAsync(1000));
      await act(() => line.answer());
      await act(() => hid().emit('open'));
    },
    drop: () => act(() => hid().close()),
    /** What the host heard since the last look, of these kinds. */
    heard: (...types: string[]) =>
      hid()
        .sent.splice(0)
        .filter((message) => types.includes((message as Words).type)),
    wait: (milliseconds = 0) => act(() => jest.advanceTimersByTimeAsync(milliseconds)),
  };
}

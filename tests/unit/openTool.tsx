// One tool's sheet for tests, on a real client whose host says and hears what the test wants.
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import type { ToolProps } from '#/tools/shared/ToolSheet';
import { InApp } from '#/ui/InApp';
import { FakeService } from './FakeService';
import { HOST, startClient } from './startClient';

type Given = ToolProps & { viewOnly: boolean; machineClientId: string };

export const wait = (milliseconds = 0) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

export const buttons = (name: string | RegExp) => screen.queryAllByRole('button', { name });

/** Presses the button of this name that lies on top, or the one at this place among them. */
export async function press(name: string | RegExp, at = -1): Promise<void> {
  const button = buttons(name).at(at);
  if (!button) throw new Error(`There is no button "${name}".`);
  await fireEvent.press(button);
  await wait();
}

/** Needs `holdClock`. */
export async function openTool(draw: (given: Given) => ReactElement, service = new FakeService()) {
  const line = await startClient();
  await line.reach();
  let given: Given = {
    visible: true,
    onClose: () => {},
    client: line.client,
    isConnected: true,
    statusText: 'Connected',
    viewOnly: false,
    machineClientId: HOST,
  };
  const view = await render(<InApp>{draw(given)}</InApp>);
  await wait();
  const channel = (label: string) => line.peer().channel(label);
  return {
    service,
    channel,
    async change(change: Partial<Given>) {
      given = { ...given, ...change };
      await view.rerender(<InApp>{draw(given)}</InApp>);
      await wait();
    },
    async say(label: string, message: object) {
      await act(() => channel(label).emit('message', JSON.stringify(message)));
      await wait();
    },
    /** The line is cut, and the next one is on its way. */
    async drop() {
      await act(() => channel('hid').close());
      await wait(1000);
      channel('hid').readyState = 'connecting';
    },
    async comeBack() {
      await act(() => line.answer());
      channel('hid').readyState = 'open';
      await act(() => channel('hid').emit('open'));
      await wait();
    },
    /** What the host heard on a channel since the last look. */
    heard: (label: string) => channel(label).sent.splice(0),
    /** The bodies of all such calls of the service. */
    posted: (path: string) =>
      service.requests.filter(({ call }) => call === `POST ${path}`).map(({ body }) => body),
  };
}

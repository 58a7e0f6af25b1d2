// What the viewer has blocked doesn't come in either, whatever the remote computer sends.
import { act, screen } from '@testing-library/react-native';
import { setStringAsync } from 'expo-clipboard';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

// Records what would be written to the phone's clipboard, without touching a real one.
jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));

holdClock();

test.each(['Restrict', 'View only'])(
  'after "%s" neither texts nor images come from the remote clipboard',
  async (button) => {
    const session = await openSession();
    await session.letIn({ type: 'host_info', platform: 'windows' });
    // One byte is no picture, but the card appears for whatever image is taken, and its title is
    // all that is looked for.
    const copy = async () => {
      await session.say({ type: 'clipboard', text: 'DE00 stranger' });
      await act(() => session.client.onClipboardImage.tell(new Uint8Array([1])));
    };
    // Taking the recorded calls out makes each check count only the texts since the last one.
    const came = () => [
      jest.mocked(setStringAsync).mock.calls.splice(0).length,
      screen.queryAllByText('Image received from clipboard').length,
    ];
    await press('More');
    await press(button);
    await copy();
    expect(came()).toEqual([0, 0]);
    // The same button lifts the block. Without this half, the zeros above could also come from a
    // copy that never arrives.
    await press(button);
    await copy();
    expect(came()).toEqual([1, 1]);
  },
);

// The last words of a session. Its line stays a moment longer for them: a key that was let go just now
// must not stay down over there. The next session speaks under the same name, so it waits as well.
import { Timer } from '#/common/Timer';
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import { Gate } from './signalling/Gate';

const LONGEST_MS = 1000;

const patience = new Timer();
const isOver = new Gate();

/** Closes a channel, and calls back once the other side has heard all that was said on it: only then does
 * it count as closed. */
export function closeWhenHeard(channel: DataChannel, act: () => void): void {
  const end = () => {
    patience.stop();
    act();
    isOver.open();
  };
  patience.start(LONGEST_MS, end);
  channel.addEventListener('close', () => {
    if (patience.isRunning) end();
  });
  channel.close();
}

/** Null when nothing is being said. */
export function lastWords(): Promise<unknown> | null {
  return patience.isRunning ? isOver.wait(LONGEST_MS) : null;
}

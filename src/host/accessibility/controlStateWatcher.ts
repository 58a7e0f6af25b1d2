// Watches whether the accessibility service can act, so that viewers never tap into the void unknowing.
import { Timer } from '#/common/Timer';
import { agrees } from '#/platform/modules/attempt';
import { isOverdue } from '../link/heartbeat';

const CONTROL_STATE_POLL_MS = 2000;

type ControlStateWatcher = {
  check(): void;
  /** Checks when the timer has missed its time. */
  heartbeat(now: number): void;
  stop(): void;
};

/** Publishes the first answer and every change. A probe that fails is a service that can't act. */
export function startControlStateWatcher(options: {
  probe(): Promise<boolean>;
  publish(available: boolean): void;
}): ControlStateWatcher {
  const timer = new Timer();
  let published: boolean | null = null;
  let lastCheckAt = 0;

  async function check(): Promise<void> {
    if (!timer.isRunning) return;
    lastCheckAt = Date.now();
    const available = await agrees(options.probe);
    if (!timer.isRunning || available === published) return;
    published = available;
    options.publish(available);
  }

  timer.repeat(CONTROL_STATE_POLL_MS, check);
  void check();
  return {
    check,
    heartbeat(now) {
      if (isOverdue(lastCheckAt, CONTROL_STATE_POLL_MS, now)) void check();
    },
    stop: () => timer.stop(),
  };
}

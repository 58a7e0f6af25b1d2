// Counts the frames that were really drawn, and tells their number about once a second.

const WINDOW_MS = 1000;

type FpsCounter = {
  /** Counts one frame. */
  tick: (now?: number) => void;
};

export function createFpsCounter(onFps: (fps: number) => void): FpsCounter {
  let count = 0;
  let since: number | null = null;
  return {
    tick(now = performance.now()) {
      since ??= now;
      count += 1;
      if (now - since < WINDOW_MS) return;
      onFps(count);
      count = 0;
      since = now;
    },
  };
}

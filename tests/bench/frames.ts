// How evenly a page's frames come, and a steady scroll to watch them by.
import type { Page } from '@playwright/test';

const PX_PER_FRAME = 40;
const FRAMES = 300;

type Frames = { perSecond: number; longest: number };

/** Watches the page's frames while something happens; a long task shows as a long frame. */
export async function framesDuring(page: Page, happen: () => Promise<unknown>): Promise<Frames> {
  await page.evaluate(() => {
    const times: number[] = [];
    const note = (time: number) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    Object.assign(window, { frameTimes: times });
  });
  await happen();
  const times: number[] = await page.evaluate('frameTimes.slice()');
  const gaps = times.slice(1).map((time, at) => time - (times[at] ?? time));
  const total = gaps.reduce((sum, gap) => sum + gap, 0);
  return { perSecond: (1000 * gaps.length) / total, longest: Math.max(...gaps) };
}

/** Scrolls the longest thing on the page by so much a frame. */
export function scroll(page: Page, frameCount = FRAMES): Promise<unknown> {
  return page.evaluate(
    ([frames = 0, step = 0]) =>
      new Promise<void>((done) => {
        const tallest = [...document.querySelectorAll('*')].reduce((a, b) =>
          b.scrollHeight - b.clientHeight > a.scrollHeight - a.clientHeight ? b : a,
        );
        const go = (left: number) => {
          tallest.scrollTop += step;
          if (left > 0) requestAnimationFrame(() => go(left - 1));
          else done();
        };
        go(frames);
      }),
    [frameCount, PX_PER_FRAME],
  );
}

// Scrolling a folder of 5,000 entries over a running session, next to a plain page just as long.
import { chromium, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { openSession, press } from '../journeys/session.ts';
import type { Figure } from './Figure.ts';
import { framesDuring, scroll } from './frames.ts';

const ENTRIES = 5000;
const SCREEN = { viewport: { width: 412, height: 900 }, locale: 'en-US' };

/** So many entries don't fit into one message of the lab's computer: the page answers in its place. */
async function answerListings(page: Page): Promise<void> {
  // Has to be set before the page opens, as it runs ahead of the page's own scripts. The function
  // is sent as text and can't see ENTRIES, hence the argument.
  await page.addInitScript((length) => {
    const items = Array.from({ length }, (_, at) => {
      // 7919 and 5,000 share no factor, so each number from 0 to 4999 comes exactly once, but out
      // of order: 0, 2919, 838 and so on.
      const name = `Scan ${(at * 7919) % length}.pdf`;
      return { name, path: `D:\\${name}`, size: at * 8191, modified: 1.7e9 + at * 3600 };
    });
    const { send } = RTCDataChannel.prototype;
    RTCDataChannel.prototype.send = function (this: RTCDataChannel, request: unknown) {
      // Other channels keep the real send(), called on the channel itself.
      if (this.label !== 'file') return Reflect.apply(send, this, [request]);
      // The answer repeats the request's id, so that it can be matched to what was asked. Whatever
      // is asked on this channel, the same listing comes back.
      const { id } = JSON.parse(String(request));
      const data = JSON.stringify({ t: 'lsok', id, listing: { path: 'D:\\', items } });
      // Answers in a later turn, after send() has returned, as an answer from the network would.
      setTimeout(() => this.dispatchEvent(new MessageEvent('message', { data })));
    };
  }, ENTRIES);
}

export async function measureFileList(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web', computer: true });
  const list = await browser.newPage({ ...SCREEN, baseURL: lab.url });
  await answerListings(list);
  await openSession(list, 'nothing');
  await press(list, 'More');
  await press(list, 'Files');
  // This entry shows that the listing has arrived, so loading it isn't counted as scrolling.
  await list.getByText('Scan 0.pdf').waitFor();
  const measured = await framesDuring(list, () => scroll(list));

  const plain = await browser.newPage(SCREEN);
  // 5,000 rows of 52 pixels make 260,000 pixels. The page opens after the app's list has been
  // measured, so it takes no frames from it.
  await plain.setContent('<p style="height: 52px; margin: 0">Scan.pdf</p>'.repeat(ENTRIES));
  const bare = await framesDuring(plain, () => scroll(plain));
  await Promise.all([browser.close(), lab.stop()]);
  return [
    {
      what: 'scrolling, 5,000 entries',
      measured: measured.perSecond,
      unit: 'frames/s',
      bare: bare.perSecond,
      aim: '60 frames a second',
    },
    {
      what: 'scrolling, longest frame',
      measured: measured.longest,
      unit: 'ms',
      bare: bare.longest,
    },
  ];
}

// Whether the lab's computer stands: 300 viewers come, and each leaves while its picture moves.
import { chromium } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { COMPUTER_ID, PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import { type Asked, connectBare } from './bareViewer.ts';
import type { Figure } from './Figure.ts';

const VIEWERS = 300;
/**
 * So many pages share the work, each with one viewer at a time.
 */
const AT_ONCE = 3;
const NOTE = 'Written before the first viewer';

export async function measureComingAndGoing(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web', computer: true });
  const computer = await lab.computers.get(COMPUTER_ID);
  await computer.change({ restless: true });
  // Checked again at the end: a computer that had started afresh in between would no longer hold
  // this text.
  await computer.order({ name: 'copyText', text: NOTE });
  let absences = 0;
  // Listens before the first viewer comes. Going offline counts even if the computer is back at
  // once.
  lab.signalling.onPresence((clientId, isOnline) => {
    if (clientId === COMPUTER_ID && !isOnline) absences += 1;
  });

  // Shared by the three loops. Nothing is awaited between the check and the increment, so each
  // number is given out once and the loops stop together at 300.
  let come = 0;
  let served = 0;
  const comeAndGo = async () => {
    const page = await browser.newPage({ baseURL: lab.url });
    const data = { email: TECHNICIAN, password: PASSWORD };
    const { accessToken: token } = await (
      await page.request.post('/api/auth/login', { data })
    ).json();
    // connectBare() takes the server's address from the page's location, so the page has to be on
    // the lab's own host.
    await page.goto('/nothing.txt');
    while (come < VIEWERS) {
      come += 1;
      const asked: Asked = { token, viewerId: `v-${come}`, hostId: COMPUTER_ID };
      const viewer = await page.evaluateHandle(connectBare, asked);
      await viewer.evaluate(async ({ video, leave }) => {
        // Up to 100 ms of moving picture, then the video channel goes, and up to 30 ms later the
        // connection: viewers leave at ever different moments.
        await new Promise((resolve) => setTimeout(resolve, Math.random() * 100));
        video.close();
        await new Promise((resolve) => setTimeout(resolve, Math.random() * 30));
        leave();
      });
      // Reached after a picture was seen and the viewer has left. A failure before that throws out
      // of the loop and ends the measurement.
      served += 1;
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, comeAndGo));

  const { clipboard } = await computer.look();
  if (absences > 0 || clipboard !== NOTE) throw new Error('The computer was away, or forgot.');
  await Promise.all([browser.close(), lab.stop()]);
  const what = `of ${VIEWERS} viewers saw a computer that was never away`;
  return [{ what, measured: (100 * served) / VIEWERS, unit: '%', aim: '100 %' }];
}

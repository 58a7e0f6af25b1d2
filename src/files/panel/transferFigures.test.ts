/*
 * Checks the figures shown for a transfer, its size, speed and time left, and then the notice made
 * from its progress. The figures are tested by tables of separate cases, while the notice test
 * feeds one sequence through `decideService` and carries its result from step to step.
 */
import { translate } from '#/i18n/i18n';
import type { FileTransferProgress } from '../engine/progress';
import {
  bytesPerSecond,
  etaLabel,
  etaParts,
  formatSize,
  formatSpeed,
  pushRateSample,
  type RateSample,
  remainingSeconds,
} from './transferFigures';
import { decideService, noticeText, type TransferNotice } from './transferNotice';

// The unit is settled before rounding: 999,960 bytes are 999.96 Ko and read "1,000 Ko", not "1
// Mo". Beyond To there is no larger unit, so 2.5e15 bytes read "2,500 To".
test.each([
  [Number.NaN, 'en', '0 o'],
  [0.5, 'en', '0.5 o'],
  [999, 'en', '999 o'],
  [1000, 'en', '1 Ko'],
  [1550, 'fr', '1,6 Ko'],
  [999_960, 'en', '1,000 Ko'],
  [1e9, 'en', '1 Go'],
  [2.5e15, 'en', '2,500 To'],
  [1500, 'not a language', '1.5 Ko'],
])('%d bytes in %s read %s', (bytes, language, text) => {
  expect(formatSize(bytes, language)).toBe(text);
});

// Each pair is milliseconds and bytes. In the five-second case the sample at 0 drops out, leaving
// 5000 bytes between 1000 and 6000 ms, hence 1 Ko a second. A count or clock that goes back starts
// the measuring afresh.
test.each([
  ['one sample', '0:5', null],
  ['no time between', '0:5 0:9', null],
  ['no bytes between', '0:5 900:5', null],
  ['the last five seconds', '0:0 1000:9000 2000:9000 6000:14000', '1 Ko/s'],
  ['a count that starts over', '0:0 1000:9000 2000:0 3000:50', '50 o/s'],
  ['a clock that goes back', '5000:0 1000:100 2000:300', '200 o/s'],
])('the speed of %s', (_, timesAndBytes, speed) => {
  let samples: RateSample[] = [];
  for (const sample of timesAndBytes.split(' ')) {
    const [at = 0, bytes = 0] = sample.split(':').map(Number);
    samples = pushRateSample(samples, { at, bytes });
  }
  expect(formatSpeed(bytesPerSecond(samples), 'en')).toBe(speed);
});

test.each([
  [0, null],
  [0.2, '~1 s left'],
  [59.5, '~1 min left'],
  [61, '~2 min left'],
  [3599, '~1 h 00 min left'],
  [3661, '~1 h 02 min left'],
])('%d seconds to go read %s', (seconds, text) => {
  // Ten bytes are left for each second, at ten bytes a second, so the division gives `seconds`
  // back. The label rounds up: 61 seconds become 2 minutes, and 3661 become 1 hour 2 minutes.
  const label = etaLabel(etaParts(remainingSeconds(50, 50 + seconds * 10, 10)));
  expect(label && translate(label.key, label.params)).toBe(text);
});

test('the notice follows one transfer, and changes only when its words do', () => {
  // The order matters, as each step is judged against the notice before it. 290 and 299 of 1000
  // bytes both read 29%, so the second changes nothing, and 2000 of 1000 is held at 100%.
  const steps: [Partial<FileTransferProgress>, string][] = [
    [{ totalBytes: 0 }, 'start Downloading'],
    [{ bytesTransferred: 290 }, 'update Downloading — 29%'],
    [{ bytesTransferred: 299 }, 'none'],
    [{ bytesTransferred: 299, paused: true }, 'update Paused — 29%'],
    [{ id: 'other', status: 'cancelled' }, 'none'],
    [{ status: 'failed', resumePending: true }, 'stop'],
    [{ bytesTransferred: 999 }, 'start Downloading — 99%'],
    [{ id: 'next', direction: 'upload', bytesTransferred: 2000 }, 'start Sending — 100%'],
  ];
  let shown: TransferNotice | null = null;
  for (const [differences, expected] of steps) {
    const { next, intent } = decideService(shown, {
      ...{ id: 'a', filename: 'a.pdf', direction: 'download', status: 'active' },
      ...{ bytesTransferred: 0, totalBytes: 1000, ...differences },
    });
    shown = next;
    const text = 'notice' in intent ? ` ${noticeText(intent.notice, translate)}` : '';
    expect(intent.action + text).toBe(expected);
  }
});

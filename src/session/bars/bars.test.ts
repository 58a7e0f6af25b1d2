import { displayLabel } from './DisplayPicker';
import { formatQuality } from './linkQualityFigures';

test.each([
  [{ rttMs: 42.4, packetLossRatio: 0.0123, fps: 29.6 }, '42ms · 1.2% · 30fps'],
  [{ packetLossRatio: 0 }, '0.0%'],
  [{ fps: 0 }, '—'],
])('the quality of %j reads "%s"', (stats, text) => {
  expect(formatQuality(stats)).toBe(text);
});

test('a display is known by its place, size and rank', () => {
  expect(displayLabel({ id: 7, width: 800, height: 600, is_primary: true }, 1)).toBe(
    '2 · 800×600 ★',
  );
});

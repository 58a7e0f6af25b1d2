import { displayLabel } from './DisplayPicker';
import { formatQuality } from './linkQualityFigures';
import { keysInLine } from './SystemPanel';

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

test.each([
  [['Task Mgr', 'Explorer', 'Ctrl+Alt+Del'], 360, 1, 4],
  [['Windows', 'Explorer'], 360, 1.3, 3],
  [['Gest. des tâches', 'Explorateur'], 360, 1, 3],
  [['Bureaublad', 'Vergrendelen'], 360, 1.3, 2],
  [['Bureaublad', 'Vergrendelen'], 800, 1.3, 4],
])(
  'no word of %j leaves its key at %i points and letter size %f',
  (labels, width, fontScale, keys) => {
    expect(keysInLine(labels, { width, fontScale })).toBe(keys);
  },
);

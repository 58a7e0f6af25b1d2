import { classifyQuality, readQualityStats } from './linkQuality';

test.each([
  [{}, 'unknown'],
  [{ rttMs: 150 }, 'green'],
  [{ rttMs: 400 }, 'yellow'],
  [{ rttMs: 401 }, 'red'],
  [{ packetLossRatio: 0.02 }, 'green'],
  [{ packetLossRatio: 0.08 }, 'yellow'],
  [{ packetLossRatio: 0.081 }, 'red'],
  [{ fps: 20 }, 'green'],
  [{ fps: 10 }, 'yellow'],
  [{ fps: 0 }, 'red'],
  [{ rttMs: 20, packetLossRatio: 0, fps: 15 }, 'yellow'],
] as const)('%j is %s', (stats, level) => {
  expect(classifyQuality(stats)).toBe(level);
});

const pair = (fields: object) => ({ type: 'candidate-pair', currentRoundTripTime: 0.1, ...fields });

test.each([
  ['nothing', [], {}],
  [
    'the last pair in use',
    [pair({ nominated: true }), pair({ state: 'in-progress', currentRoundTripTime: 0.0425 })],
    { rttMs: 43 },
  ],
  ['no pair that only waits', [pair({ state: 'waiting' })], {}],
  [
    'all counters together',
    [
      { type: 'inbound-rtp', packetsLost: 5, packetsReceived: 45 },
      { type: 'data-channel', packetsReceived: 50 },
    ],
    { packetLossRatio: 0.05 },
  ],
  ['no ratio without received packets', [{ type: 'inbound-rtp', packetsLost: 5 }], {}],
  ['no ratio of nothing', [{ type: 'inbound-rtp', packetsLost: 0, packetsReceived: 0 }], {}],
])('a report gives %s', async (_what, entries, expected) => {
  expect(await readQualityStats({ getStats: async () => entries })).toEqual(expected);
});

test('a report that cannot be read gives nothing', async () => {
  expect(await readQualityStats({ getStats: () => Promise.reject(new Error('closed')) })).toEqual(
    {},
  );
  expect(await readQualityStats(null)).toEqual({});
});

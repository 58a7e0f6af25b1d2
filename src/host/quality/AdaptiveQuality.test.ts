import { holdClock } from '../../../tests/unit/holdClock';
import type { NativePeer } from '../../../tests/unit/native/NativePeer';
import { startHost } from '../../../tests/unit/startHost';

holdClock();

function report(peer: NativePeer, limited: string, rttMs: number): void {
  peer.stats = [
    { id: 'v', type: 'outbound-rtp', kind: 'video', qualityLimitationReason: limited },
    { id: 'used', type: 'candidate-pair', nominated: true, currentRoundTripTime: rttMs / 1000 },
    { id: 'spare', type: 'candidate-pair', nominated: false, currentRoundTripTime: 9 },
  ];
}

/** Kilobits a second, and the cap on the frame rate. */
function limitsOf(peer: NativePeer) {
  const [encoding] = peer.line('video')?.parameters.encodings ?? [];
  return [(encoding?.maxBitrate ?? 0) / 1000, encoding?.maxFramerate];
}

const SAMPLES: Record<string, [limited: string, rttMs: number]> = {
  g: ['none', 149],
  n: ['none', 150],
  N: ['none', 300],
  b: ['none', 301],
  w: ['bandwidth', 10],
  c: ['cpu', 10],
};

test.each([
  ['two bad samples change nothing', 'bbNbb', [12_000, undefined]],
  ['three step down', 'bwb', [8000, undefined]],
  ['the two after a step are ignored', 'bbb..bb', [8000, undefined]],
  ['then it steps again', 'bbb..bbb', [5000, undefined]],
  ['down to the last tier', 'b'.repeat(40), [1500, undefined]],
  ['six good ones step up', 'bbb..gggggg', [12_000, undefined]],
  ['but only in a row', 'bbb..gggggnggggg', [8000, undefined]],
  ['a busy processor caps the frames', 'ccc', [12_000, 20]],
  ['as far as twelve', 'c'.repeat(40), [12_000, 12]],
  ['a narrow link is good for them', 'ccc..wwwwww', [8000, undefined]],
])('%s', async (_what, samples, limits) => {
  const { host, enter } = await startHost();
  const { peer } = await enter('ana');
  let last = 'g';
  for (const letter of samples) {
    if (letter !== '.') last = letter;
    report(peer, ...(SAMPLES[last] ?? ['', 0]));
    await host.runAdaptationTick();
  }
  expect(limitsOf(peer)).toEqual(limits);
});

test("the bitrate is each viewer's own, the frame rate everybody's who hasn't chosen a level", async () => {
  const { host, enter } = await startHost();
  const [ana, ben, cy] = [await enter('ana'), await enter('ben'), await enter('cy')];
  await cy.say({ type: 'quality_manual', level: 'low' });
  await cy.say({ type: 'quality_hud', on: true });
  expect(limitsOf(cy.peer)).toEqual([1500, 12]);
  report(ana.peer, 'cpu', 400);
  report(ben.peer, 'none', 10);
  report(cy.peer, 'bandwidth', 400);
  for (let tick = 0; tick < 3; tick += 1) {
    // The second comes while the first still runs.
    await Promise.all([host.runAdaptationTick(), host.runAdaptationTick()]);
  }
  expect([ana, ben, cy].map(({ peer }) => limitsOf(peer))).toEqual([
    [8000, 20],
    [12_000, 20],
    [1500, 12],
  ]);
  expect(await ana.heard('quality_snapshot')).toEqual([]);
  expect(await cy.heard('quality_snapshot')).toEqual(
    Array(3).fill({
      type: 'quality_snapshot',
      bitrateTierIndex: 4,
      bitrateKbps: 1500,
      fpsTierIndex: 3,
      fpsCap: 12,
      manual: true,
      manualLevel: 'low',
    }),
  );
  await cy.say({ type: 'quality_manual', level: 'auto' });
  expect(limitsOf(cy.peer)).toEqual([12_000, 20]);

  const late = await enter('di');
  await host.runAdaptationTick();
  expect(limitsOf(late.peer)).toEqual([12_000, 20]);
  for (const { peer } of [ana, ben, cy, late]) peer.become('failed');
  const next = await enter('ana');
  await host.runAdaptationTick();
  expect(limitsOf(next.peer)).toEqual([12_000, undefined]);
});

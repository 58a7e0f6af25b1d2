import assert from 'node:assert/strict';
import { test } from 'node:test';
import { SessionRecorder } from './SessionRecorder.ts';
import { World } from './World.ts';

const VIEWER = 'v-111111111';
const HOST = '222222222';

const STEPS = {
  begins: (recorder: SessionRecorder) => recorder.began(VIEWER, HOST, undefined),
  quits: (recorder: SessionRecorder) => recorder.ended(VIEWER, HOST, 'client'),
  viewerGoes: (recorder: SessionRecorder) => recorder.notePresence(VIEWER, false),
  viewerComes: (recorder: SessionRecorder) => recorder.notePresence(VIEWER, true),
  hostGoes: (recorder: SessionRecorder) => recorder.notePresence(HOST, false),
};

const STORIES: [steps: (keyof typeof STEPS)[], reasons: string[]][] = [
  [['begins', 'begins', 'quits', 'viewerGoes'], ['client']],
  [['begins', 'hostGoes', 'quits'], ['host_offline']],
  [['begins', 'viewerGoes', 'viewerComes', 'quits'], ['client']],
  [
    ['begins', 'viewerGoes', 'viewerComes', 'begins', 'quits'],
    ['viewer_disconnect', 'client'],
  ],
];

for (const [steps, reasons] of STORIES) {
  test(`the history after: ${steps.join(', ')}`, () => {
    const world = new World('');
    const recorder = new SessionRecorder(world);
    for (const step of steps) STEPS[step](recorder);
    assert.deepEqual(
      world.remoteSessions.map(({ reason }) => reason),
      reasons,
    );
  });
}

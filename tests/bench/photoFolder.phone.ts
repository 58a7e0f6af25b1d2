// Run by photoFolder.ts under Jest, over the stand-ins for the phone's native halves.
import { writeFileSync } from 'node:fs';
import { changeSharedDir, listSafDirectory } from '#/files/phone/sharedFolder';
import { documentOf, phoneDisk, treeOf } from '../unit/phoneDisk';
import type { Figure } from './Figure';

/**
 * At two questions a photo, the most aimed for, a listing asks 6000 of them, or 3 s at half a
 * millisecond each.
 */
const PHOTOS = 3000;
/** What one question to another process takes on a usual phone. */
const QUESTION_MS = 0.5;

test('a folder of photos', async () => {
  const figures: Figure[] = [];
  // The test's clock stands still except when a question is asked, so the result doesn't depend on
  // the machine.
  let now = 0;
  jest.spyOn(performance, 'now').mockImplementation(() => now);
  for (const sortKey of ['name', 'modified'] as const) {
    // Starts each sort order from an empty disk, so that neither photos nor counts carry over.
    phoneDisk.reset();
    phoneDisk.folderToPick = 'DCIM';
    await changeSharedDir();
    for (let photo = 0; photo < PHOTOS; photo += 1) {
      // Each photo is a minute newer than the one before, so both sort orders are definite.
      phoneDisk.put(documentOf('DCIM', `DCIM/IMG_${10_000 + photo}.jpg`), 'x', photo * 60_000);
    }
    // Set only once the photos are in place, so that preparing them doesn't move the clock.
    phoneDisk.onQuestion = () => {
      now += QUESTION_MS;
    };
    const root = treeOf('DCIM');
    await listSafDirectory(root, root, { sortKey, sortDir: 'desc' });
    figures.push(
      {
        what: `questions to other processes for each of ${PHOTOS} photos by ${sortKey}`,
        measured: phoneDisk.questions / PHOTOS,
        unit: 'calls',
        aim: 'at most 2',
      },
      {
        what: 'the longest that they hold the host, at half a millisecond each',
        measured: phoneDisk.longestHold * QUESTION_MS,
        unit: 'ms',
        aim: 'at most 50',
      },
    );
  }
  writeFileSync(process.env.FIGURES ?? '', JSON.stringify(figures));
});

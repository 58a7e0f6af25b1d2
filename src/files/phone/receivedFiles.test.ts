import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';
import { CACHE, DOCUMENTS, documentOf, phoneDisk, treeOf } from '../../../tests/unit/phoneDisk';
import { appFolder } from './appFolder';
import { removeHalfCopies } from './documentCopies';
import {
  describeSavedLocation,
  exportReceivedFile,
  exportReceivedFileFromPath,
} from './receivedFiles';
import { changeSafDir, ensureReceiveTargets, getSafDir } from './receiveTargets';

let streams = 0;
const fromMemory = (text: string, name: string) =>
  exportReceivedFile(new TextEncoder().encode(text), name);
function fromDisk(text: string, name: string) {
  streams += 1;
  phoneDisk.put(`${CACHE}stream${streams}`, text);
  return exportReceivedFileFromPath(`${CACHE}stream${streams}`, name);
}
const staged = () => phoneDisk.filesIn(`${CACHE}zqr_gallery`);

async function chooseReceiveFolder() {
  phoneDisk.folderToPick = 'Download';
  await changeSafDir();
}

beforeEach(() => {
  // Also takes back the grant of a folder that an earlier test chose.
  phoneDisk.reset();
});
afterEach(() => expect(phoneDisk.openHandles).toBe(0));

test('the receive folder is asked for once, and a cancelled change keeps it', async () => {
  expect(await getSafDir()).toBeNull();
  phoneDisk.folderToPick = 'Download';
  phoneDisk.galleryRefuses = true;
  const safDir = treeOf('Download');
  expect(await ensureReceiveTargets()).toEqual({ media: false, safDir });
  phoneDisk.folderToPick = 'Other';
  expect((await ensureReceiveTargets()).safDir).toBe(safDir);
  phoneDisk.folderToPick = null;
  expect(await changeSafDir()).toEqual({ dir: safDir, cancelled: true });
  expect(phoneDisk.text(`${DOCUMENTS}.zqr_receive_config.json`)).toBe(JSON.stringify({ safDir }));

  phoneDisk.folders.delete('/storage/emulated/0/Download');
  phoneDisk.folderToPick = 'Other';
  expect((await ensureReceiveTargets()).safDir).toBe(treeOf('Other'));
});

describe.each([
  ['from memory', fromMemory],
  ['from a file', fromDisk],
])('saved %s', (_, save) => {
  test('photos of one name reach the gallery unmixed, and leave nothing behind', async () => {
    const saved = await Promise.all([save('one', 'C:\\x\\a b.JPG'), save('two', 'a b.JPG')]);
    expect(saved.map(({ uri }) => describeSavedLocation(uri))).toEqual(['gallery', 'gallery']);
    expect(
      phoneDisk.gallery.map(({ name, bytes }) => `${name} ${new TextDecoder().decode(bytes)}`),
    ).toEqual(['a b.JPG one', 'a b.JPG two']);
    expect(phoneDisk.filesIn(CACHE)).toEqual([]);
  });

  test('what the gallery refuses goes to the receive folder, large or empty', async () => {
    await chooseReceiveFolder();
    phoneDisk.galleryRefuses = true;
    const large = 'x'.repeat(2_500_000);
    const { uri } = await save(large, '../a.png');
    expect(uri).toBe(documentOf('Download', 'Download/.._a.png'));
    expect(phoneDisk.text(uri) === large).toBe(true);
    expect(await save('', 'empty.txt')).toMatchObject({ location: 'downloads' });
    expect(staged()).toEqual([]);
  });

  test('files of one name keep their ending, also those whose type Android knows better', async () => {
    await chooseReceiveFolder();
    for (const name of ['a.html', 'a.html', 'a.html', 'a.txt', 'a.txt']) await save(name, name);
    expect(phoneDisk.filesIn(treeOf('Download'))).toEqual([
      ...['a (1).html', 'a (1).txt', 'a (2).html', 'a.html', 'a.txt'],
    ]);
  });

  test('a failed write leaves no broken document, and the app folder takes the file', async () => {
    await chooseReceiveFolder();
    phoneDisk.fullAt = /Download/;
    const { uri } = await save('whole', 'report.pdf');
    expect(phoneDisk.filesIn(treeOf('Download'))).toEqual([]);
    expect([describeSavedLocation(uri), phoneDisk.text(uri)]).toEqual(['app', 'whole']);
  });

  test('nothing in the app folder is replaced or left, whatever the names', async () => {
    const names = ['report.pdf', 'report.pdf', '.png', '.png', '..', 'a/\\b', '50% #1?[x].txt'];
    const saved = await Promise.all(names.map((name, at) => save(`${at}`, name)));
    expect(saved.map(({ uri }) => phoneDisk.text(uri))).toEqual(names.map((_, at) => `${at}`));
    expect(phoneDisk.filesIn(appFolder())).toEqual([
      ...['.png', '.png (1)', '50% #1?[x].txt', 'a_b', 'fichier', 'report (1).pdf', 'report.pdf'],
    ]);
  });

  test('with all thousand names taken the save fails', async () => {
    phoneDisk.put(`${appFolder()}a`, 'old');
    for (let number = 1; number < 1000; number++) phoneDisk.put(`${appFolder()}a (${number})`, '');
    await expect(save('new', 'a')).rejects.toThrow('Trop de fichiers');
    expect(phoneDisk.text(`${appFolder()}a`)).toBe('old');
  });
});

test('a film that has no room twice stays whole in the app, and no half of it in the gallery', async () => {
  phoneDisk.freeBytes = 3;
  expect(await fromDisk('film', 'a.mp4')).toMatchObject({ location: 'app' });
  expect(phoneDisk.gallery).toEqual([]);
});

test('of a copy during which Android ended the app, the next start leaves no half', async () => {
  await chooseReceiveFolder();
  const uri = documentOf('Download', 'Download/report.pdf');
  const saving = fromDisk('x'.repeat(2_500_000), 'report.pdf');
  while (!phoneDisk.bytes(uri)?.length) await Promise.resolve();
  const asItWas = [...phoneDisk.files].map(([path, file]) => [path, { ...file }] as const);
  await saving;
  await removeHalfCopies();
  expect(phoneDisk.bytes(uri)).toHaveLength(2_500_000);

  const endApp = () => {
    phoneDisk.files.clear();
    for (const [path, file] of asItWas) phoneDisk.files.set(path, { ...file });
  };
  endApp();
  phoneDisk.put(uri, 'of the user');
  await removeHalfCopies();
  expect(phoneDisk.text(uri)).toBe('of the user');
  endApp();
  await removeHalfCopies();
  expect(phoneDisk.filesIn(treeOf('Download'))).toEqual([]);
});

test('a full disk fails the save and leaves no stump', async () => {
  phoneDisk.fullAt = /./;
  await expect(fromMemory('x', 'a.png')).rejects.toThrow(NO_SPACE_LEFT);
  expect([...phoneDisk.files.keys()]).toEqual([]);
});

import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';
import {
  CACHE,
  DOCUMENTS,
  documentOf,
  inCloud,
  phoneDisk,
  treeOf,
} from '../../../tests/unit/phoneDisk';
import { describeSafDir, isUnderSafRoot } from './safAddress';
import {
  changeSharedDir,
  clearSharedDir,
  copySafToTemp,
  getSharedDir,
  listSafDirectory,
  openDocument,
} from './sharedFolder';

const CONFIG = `${DOCUMENTS}.zqr_shared_config.json`;
const root = treeOf('Docs');
const below = (path: string) => documentOf('Docs', path);
const cloud = 'content://cloud/tree/acc%3D1%3Bdoc%3Da%2Fb';

async function share() {
  phoneDisk.reset();
  phoneDisk.folderToPick = 'Docs';
  await changeSharedDir();
}

test('the choice is read from its file, keeps other keys, and holds when it cannot be written', async () => {
  phoneDisk.put(CONFIG, JSON.stringify({ sharedDir: treeOf('Old/Work'), other: 1 }));
  expect(describeSafDir(await getSharedDir())).toBe('Old/Work');
  await clearSharedDir();
  expect(phoneDisk.text(CONFIG)).toBe('{"other":1}');
  expect(await changeSharedDir()).toEqual({ dir: null, cancelled: true });
  phoneDisk.fullAt = /config/;
  phoneDisk.folderToPick = 'Docs';
  expect(await changeSharedDir()).toEqual({ dir: root, cancelled: false });
  expect(phoneDisk.pickerOpenedAt).toContain('document/primary%3ADownload');
  expect(await getSharedDir()).toBe(root);
});

test.each([
  [root, root, true],
  [below('Docs'), root, true],
  [below("Docs/a (1)/l'été..txt"), root, true],
  [`${cloud}/document/acc%3D1%3Bdoc%3Dz`, cloud, true],
  [treeOf('Docs2'), root, false],
  [below('Docs2/a'), root, false],
  [below('Secret/a'), root, false],
  [below('Docs/../Secret'), root, false],
  [`${root}/../primary%3ASecret`, root, false],
  [`${below('Docs/a')}/../primary%3ASecret`, root, false],
  [`${below('Docs')}%2F.\t.%2FSecret`, root, false],
  [`${below('Docs/a')}%`, root, false],
  [`${cloud}/document/%2e%2e`, cloud, false],
])('%s inside %s: %s', (path, tree, isInside) => {
  expect(isUnderSafRoot(path, tree)).toBe(isInside);
});

test('a listing puts folders first and leads back up to the root, never beyond', async () => {
  await share();
  phoneDisk.put(below('Docs/.a.PDF'), 'four', 61_999);
  phoneDisk.put(below('Docs/z/deep/b'), '');
  expect(await listSafDirectory(root, root)).toMatchObject({
    ...{ parent_path: null, total_files: 1, total_folders: 1 },
    items: [
      { name: 'z', path: below('Docs/z'), is_directory: true, extension: null },
      { name: '.a.PDF', size: 4, modified: 61, is_hidden: true, extension: 'pdf' },
    ],
  });
  const parentOf = async (path: string) => (await listSafDirectory(below(path), root)).parent_path;
  expect([await parentOf('Docs/z/deep'), await parentOf('Docs/z')]).toEqual([
    below('Docs/z'),
    root,
  ]);

  await expect(listSafDirectory(treeOf('Old'), root)).rejects.toThrow('[share_changed]');
  await expect(listSafDirectory(DOCUMENTS, root)).rejects.toThrow('hors du dossier partagé');
  phoneDisk.granted.clear();
  await expect(listSafDirectory(root, root)).rejects.toThrow('Dossier introuvable');
});

test.each([
  ['name', 'asc', '1.jpg'],
  ['size', 'desc', '3000.jpg'],
] as const)(
  '3,000 photos are listed by %s in time, and hold nobody up',
  async (sortKey, sortDir, first) => {
    await share();
    for (let number = 1; number <= 3000; number += 1) {
      phoneDisk.put(below(`Docs/${number}.jpg`), new Uint8Array(number));
    }
    let now = 0;
    const clock = jest.spyOn(performance, 'now').mockImplementation(() => now);
    phoneDisk.onQuestion = () => {
      now += 0.5;
    };
    const { items, total_files } = await listSafDirectory(root, root, { sortKey, sortDir });
    clock.mockRestore();
    expect(total_files).toBe(3000);
    expect(items).toHaveLength(1000);
    expect(items[0]).toMatchObject({ name: first, size: Number.parseInt(first, 10) });
    expect(items.at(-1)).toMatchObject({ size: 0, modified: 0 });
    expect(now).toBeLessThan(4000);
    expect(phoneDisk.longestHold * 0.5).toBeLessThan(50);
  },
);

test('a folder with the name of a photo is found out, and other names are asked for', async () => {
  await share();
  phoneDisk.put(below('Docs/Summer.jpg/a'), '');
  phoneDisk.put(below('Docs/v1.2/a'), '');
  phoneDisk.put(below('Docs/README'), 'x');
  expect(await listSafDirectory(root, root)).toMatchObject({
    items: [
      { name: 'Summer.jpg', is_directory: true },
      { name: 'v1.2', is_directory: true },
      { name: 'README', is_directory: false },
    ],
    ...{ total_files: 1, total_folders: 2 },
  });
});

test('a slow phone answers in time, also about files of unknown kinds', async () => {
  await share();
  for (let number = 1; number <= 100; number += 1) phoneDisk.put(below(`Docs/${number}.dng`), 'x');
  let now = 0;
  const clock = jest.spyOn(performance, 'now').mockImplementation(() => now);
  phoneDisk.onQuestion = () => {
    now += 100;
  };
  expect(await listSafDirectory(root, root)).toMatchObject({ total_files: 100 });
  clock.mockRestore();
  expect(now).toBeLessThan(20_000);
});

test('read copies have names of their own, whatever the extension, and a failed one is removed', async () => {
  await share();
  const document = below('Docs/a.x y#?');
  phoneDisk.put(document, 'four');
  const copies = await Promise.all([copySafToTemp(document), copySafToTemp(document)]);
  expect(copies).toEqual([
    { tempUri: expect.stringMatching(/cache\/zqr_dl_\w+_1\.x_y_$/), size: 4 },
    { tempUri: expect.stringMatching(/_2\.x_y_$/), size: 4 },
  ]);
  phoneDisk.fullAt = /cache/;
  await expect(copySafToTemp(document)).rejects.toThrow(NO_SPACE_LEFT);
  await expect(copySafToTemp(below('Docs/gone'))).rejects.toThrow('Copie du fichier impossible');
  expect(phoneDisk.filesIn(CACHE)).toHaveLength(2);
});

test('a document of a cloud is fetched without holding the app still', async () => {
  await share();
  phoneDisk.put(below('Docs/a.txt'), 'x');
  const reader = await openDocument(inCloud(below('Docs/a.txt')));
  expect(phoneDisk.longestHold).toBeLessThan(100);
  expect(phoneDisk.filesIn(CACHE)).toHaveLength(1);
  await reader.close();
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);
});

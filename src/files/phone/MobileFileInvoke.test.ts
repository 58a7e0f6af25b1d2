import { EncodedBytes } from '#/common/binary';
import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';
import { CACHE, DOCUMENTS, documentOf, phoneDisk, treeOf } from '../../../tests/unit/phoneDisk';
import { appFolder } from './appFolder';
import { createMobileFileInvoke, type MobileFileInvoke } from './MobileFileInvoke';
import { discardPartialsOf } from './partialFiles';
import { changeSharedDir, clearSharedDir } from './sharedFolder';

const APP = appFolder();
const OUTSIDE = 'Accès refusé (hors du dossier partagé)';
const { invoke } = createMobileFileInvoke({ peerId: 'ann' });
const bytesOf = (text: string) => new Uint8Array(Buffer.from(text));

async function shareDocs() {
  phoneDisk.folderToPick = 'Docs';
  await changeSharedDir();
}

async function receive(
  files: MobileFileInvoke,
  transferId: string,
  text: string,
  filename = 'a.txt',
) {
  await files.invoke('ft_open_write', { transferId, filename });
  await files.invoke('ft_write_chunk', { transferId, data: bytesOf(text) });
}

beforeEach(async () => {
  await clearSharedDir();
  phoneDisk.reset();
  phoneDisk.put(`${DOCUMENTS}secret`, 'secret');
  phoneDisk.put(`${APP}Report%2010%25.PDF`, 'report');
  phoneDisk.put(`${APP}empty`, '');
  phoneDisk.put(`${APP}pdfs/a%23%3F.txt`, 'a');
  phoneDisk.put(documentOf('Docs', 'Docs/plan.txt'), 'the plan');
});

describe('what a viewer sees', () => {
  test('the app folder, filtered and ordered, with paths that lead to its files', async () => {
    const home = await invoke('get_home_directory', {});
    const listing = await invoke('list_directory', {
      path: home,
      filter: ' pdF ',
      sortDir: 'desc',
    });
    expect(listing).toMatchObject({
      parent_path: null,
      items: [
        { name: 'pdfs', is_directory: true, extension: null },
        { name: 'Report 10%.PDF', size: 6, extension: 'pdf' },
      ],
      total_files: 1,
      total_folders: 1,
    });
    const below = await invoke('list_directory', {
      path: listing.items[0]?.path.slice(0, -1) ?? '',
    });
    expect(await invoke('list_directory', { path: below.parent_path ?? 'none' })).toMatchObject({
      parent_path: null,
      total_files: 2,
    });
    for (const file of [listing.items[1], below.items[0]]) {
      expect(await invoke('get_file_info', { path: file?.path ?? '' })).toEqual(file);
    }
  });

  test.each([
    `${DOCUMENTS}secret`,
    `${APP}../secret`,
    `${APP}pdfs/%2e%2E/.%2e/secret`,
    `${APP}..%2Fsecret`,
    `${APP}.\t./secret`,
    `${APP}..\\secret`,
    `${APP}.. `,
    `${DOCUMENTS}secret?/../Velmarin Orv/empty`,
    `${DOCUMENTS}secret#/../Velmarin Orv/empty`,
    `${APP.slice(0, -1)} 2/empty`,
    `${APP}%`,
  ])('nothing at %j', async (path) => {
    await expect(invoke('get_file_info', { path })).rejects.toThrow(OUTSIDE);
    await expect(invoke('list_directory', { path })).rejects.toThrow();
  });

  test('a missing file or a folder is no empty file; an empty file is one', async () => {
    for (const name of ['missing', 'pdfs/']) {
      await expect(invoke('get_file_info', { path: APP + name })).rejects.toThrow('introuvable');
    }
    expect(await invoke('get_file_info', { path: `${APP}empty` })).toMatchObject({ size: 0 });
  });

  test('one tree at a time: a shared folder hides the app folder, and ends with its sharing', async () => {
    const plan = { path: documentOf('Docs', 'Docs/plan.txt') };
    await shareDocs();
    expect(await invoke('list_drives', {})).toMatchObject({ path: treeOf('Docs'), items: [plan] });
    await expect(invoke('get_file_info', { path: `${APP}empty` })).rejects.toThrow(OUTSIDE);
    await expect(invoke('get_file_info', { path: documentOf('Docs', 'DCIM/a') })).rejects.toThrow(
      '[share_changed]',
    );
    await clearSharedDir();
    await expect(invoke('get_file_info', plan)).rejects.toThrow('[share_stopped]');
  });

  test.each([
    ['read where it lies', null, 0],
    ['read from a copy where it only streams', /plan/, 1],
  ])(
    'a shared file is %s, and let go with its last chunk or the channel',
    async (_how, streamed, copies) => {
      const path = documentOf('Docs', 'Docs/plan.txt');
      const files = createMobileFileInvoke();
      await shareDocs();
      phoneDisk.streamed = streamed;
      const held = () => [phoneDisk.openHandles, phoneDisk.filesIn(CACHE).length];
      expect(await files.invoke('get_file_info', { path })).toMatchObject({
        name: 'plan.txt',
        size: 8,
      });
      expect(held()).toEqual([1, copies]);
      // It may grow meanwhile, but what was announced has an end.
      phoneDisk.put(path, 'the plan that grows');
      expect(await files.invoke('ft_read_chunk', { path, offset: 4, len: 9 })).toEqual(
        bytesOf('plan'),
      );
      const stillOpening = files.invoke('get_file_info', { path });
      files.dispose();
      await stillOpening;
      expect(held()).toEqual([0, 0]);
    },
  );
});

describe('what a viewer sends', () => {
  test('two viewers with one identifier and one name write two files', async () => {
    const peers = ['a/b', 'a_b'].map((peerId) => createMobileFileInvoke({ peerId }));
    await Promise.all(peers.map((files, index) => receive(files, '../same', `from ${index}`)));
    const saved = await Promise.all(
      peers.map((files) => files.invoke('ft_close_write', { transferId: '../same' })),
    );
    expect(saved.map((uri) => phoneDisk.text(uri))).toEqual(['from 0', 'from 1']);
    expect(phoneDisk.filesIn(CACHE)).toEqual([]);
  });

  test('a kept part is offered to the same transfer of the same viewer only, until that one leaves', async () => {
    const wanted = { transferId: 't', filename: 'a.txt', total: 9 };
    const before = createMobileFileInvoke({ peerId: 'ann' });
    await receive(before, 't', 'kept');
    before.dispose();
    const kept = await before.invoke('ft_suspend_write', wanted);
    expect(await invoke('ft_find_partial', wanted)).toEqual({ path: kept.path, bytes: 4 });
    for (const other of [{ transferId: 'u' }, { filename: 'b.txt' }, { total: 10 }]) {
      expect(await invoke('ft_find_partial', { ...wanted, ...other })).toBeNull();
    }
    const bob = createMobileFileInvoke({ peerId: 'bob' });
    expect(await bob.invoke('ft_find_partial', wanted)).toBeNull();
    await discardPartialsOf('bob');
    expect(phoneDisk.text(kept.path)).toBe('kept');
    await discardPartialsOf('ann');
    expect(phoneDisk.filesIn(CACHE)).toEqual([]);
  });

  test('an upload that comes again because its "done" was lost is saved once', async () => {
    const send = async (transferId: string) => {
      const files = createMobileFileInvoke({ peerId: 'cleo' });
      await receive(files, transferId, 'whole');
      return files.invoke('ft_close_write', { transferId });
    };
    const saved = [await send('t'), await send('t'), await send('u')];
    expect(saved).toEqual([`${APP}a.txt`, `${APP}a.txt`, `${APP}a%20(1).txt`]);
    expect([phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], 0]);
  });

  test('what follows a beginning that Android has cleared away is neither saved nor kept', async () => {
    const files = createMobileFileInvoke({ peerId: 'dan' });
    const write = (text: string) =>
      files.invoke('ft_write_chunk', { transferId: 't', data: new EncodedBytes(btoa(text)) });
    await files.invoke('ft_open_write', { transferId: 't', filename: 'a.txt' });
    await write('the beginning');
    phoneDisk.files.clear();
    await expect(write('and the rest')).rejects.toThrow('Écriture');
    await expect(files.invoke('ft_suspend_write', { transferId: 't', total: 99 })).rejects.toThrow(
      'Aucun octet',
    );
    expect([phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], 0]);
  });

  test('a file that can’t fit is refused before it fills the phone, and what was kept of it goes', async () => {
    phoneDisk.freeBytes = 1000;
    const abort = (transferId: string) => invoke('ft_abort_write', { transferId });
    const refuse = async (size: number, resume = {}) => {
      const film = { transferId: 'film', filename: 'a', size, ...resume };
      await expect(invoke('ft_open_write', film)).rejects.toThrow(NO_SPACE_LEFT);
      await abort('film');
    };
    await refuse(1001);
    await invoke('ft_open_write', { transferId: 'song', filename: 'a', size: 1000 });
    await abort('song');

    await receive({ invoke, dispose() {} }, 'film', 'kept');
    const { path } = await invoke('ft_suspend_write', { transferId: 'film', total: 1005 });
    await refuse(1005, { resumePath: path, resumeOffset: 4 });
    expect([phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], 0]);
  });

  test('only a kept part can be deleted or written over', async () => {
    const path = `${DOCUMENTS}secret`;
    await expect(invoke('ft_discard_partial', { path })).rejects.toThrow('suppression refusée');
    await expect(
      invoke('ft_open_write', { transferId: 't', filename: 'a', resumePath: path }),
    ).rejects.toThrow();
    expect(phoneDisk.text(path)).toBe('secret');
  });

  test('without a stream file, up to 100 MiB are gathered in memory', async () => {
    const files = createMobileFileInvoke();
    phoneDisk.folders.clear();
    await receive(files, 'small', 'in memory');
    await receive(files, 'large', '!');
    const data = new Uint8Array(100 * 1024 * 1024);
    await expect(files.invoke('ft_write_chunk', { transferId: 'large', data })).rejects.toThrow(
      'Fichier trop volumineux',
    );
    const saved = await files.invoke('ft_close_write', { transferId: 'small' });
    expect(phoneDisk.text(saved)).toBe('in memory');
  });
});

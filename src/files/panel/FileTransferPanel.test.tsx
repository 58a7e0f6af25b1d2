// The panel on a real engine, with the test as the host at the other end of its channel.
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { asObject, type JsonObject, parseJson } from '#/common/json';
import { InApp } from '#/ui/InApp';
import { holdClock } from '../../../tests/unit/holdClock';
import { CACHE, documentOf, phoneDisk } from '../../../tests/unit/phoneDisk';
import { FileTransferChannel } from '../engine/FileTransferChannel';
import type { FileTransferProgress } from '../engine/progress';
import { createMobileFileInvoke } from '../phone/MobileFileInvoke';
import { FileTransferPanel } from './FileTransferPanel';
import type { FileClient } from './PanelLink';

holdClock();
beforeEach(() => phoneDisk.reset());

const HOME = 'C:\\Home';
const wait = (ms = 0) => act(() => jest.advanceTimersByTimeAsync(ms));
const button = (name: string | RegExp) => screen.getByRole('button', { name });
const rows = () => screen.queryAllByText(/^(\w+\.txt|Dir\w*)$/).map((text) => text.props.children);

async function press(name: string | RegExp, role = 'button') {
  await fireEvent.press(screen.getByRole(role, { name }));
  await wait();
}

/** A name without a dot is a folder's; a file is as large as its name is long. */
function listing(path: string, names: string[], more = {}) {
  const items = names.map((name) => ({
    ...{ name, path: `${path}\\${name}`, size: name.length, modified: 1e300 },
    ...{ is_directory: !name.includes('.'), is_hidden: name.startsWith('hidden') },
  }));
  return { listing: { path, parent_path: path === HOME ? null : HOME, items, ...more } };
}

function signal<Values extends unknown[]>() {
  const listeners = new Set<(...values: Values) => void>();
  return {
    listen(listener: (...values: Values) => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell(...values: Values) {
      for (const listener of listeners) listener(...values);
    },
  };
}

async function showPanel({ isOpen = true } = {}) {
  const heard: JsonObject[] = [];
  const progress = signal<[FileTransferProgress]>();
  const ready = signal<[]>();
  const newEngine = () =>
    new FileTransferChannel({
      invoke: createMobileFileInvoke().invoke,
      send: (data) => void heard.push(asObject(parseJson(String(data))) ?? {}),
      onProgress: (line) => progress.tell(line),
    });
  let engine = isOpen ? newEngine() : null;
  const client: FileClient = {
    getFileTransfer: () => engine,
    cancelResume: jest.fn(),
    onFileTransferProgress: progress.listen,
    onFileTransferReady: ready.listen,
  };
  const panel = (props = {}) => (
    <FileTransferPanel visible client={client} onClose={() => {}} {...props} />
  );
  const view = await render(panel(), { wrapper: InApp });
  const asked = (t: string) => heard.filter((message) => message.t === t);
  const answer = async (request: JsonObject | undefined, t: string, fields = {}) => {
    await act(() => engine?.onString(JSON.stringify({ t, id: request?.id, ...fields })));
    await wait();
  };
  const list = (...content: Parameters<typeof listing>) =>
    answer(asked('ls').at(-1), 'lsok', listing(...content));
  if (isOpen) await list(HOME, ['b.txt', 'hidden.txt', 'Dir', 'aaa.txt']);
  return {
    ...{ client, asked, answer, list, unmount: view.unmount },
    set: (props: object) => view.rerender(panel(props)),
    tell: (line: FileTransferProgress) => act(() => progress.tell(line)),
    async replaceChannel() {
      engine = newEngine();
      await act(() => ready.tell());
    },
  };
}

async function send(name: string, content = 'four') {
  phoneDisk.fileToPick = { name, content };
  await press('Send a file');
}

test('waits for the channel, and after a new one shows the same folder again', async () => {
  const host = await showPanel({ isOpen: false });
  expect(screen.getByText('Connecting the file channel…')).toBeTruthy();
  await press('Send a file');
  expect(screen.getByText(/^Transfer channel not ready/)).toBeTruthy();
  await wait(60_000);
  await host.replaceChannel();
  await host.list(HOME, ['a.txt']);
  expect([rows(), screen.queryByRole('alert')]).toEqual([['a.txt'], null]);
  expect(button('Parent folder')).toBeDisabled();
  await host.replaceChannel();
  expect(host.asked('ls').map(({ path }) => path)).toEqual(['', HOME]);
});

test('searches and sorts at once, and asks the host once the typing rests', async () => {
  const host = await showPanel();
  expect(rows()).toEqual(['Dir', 'aaa.txt', 'b.txt']);
  await press('Show hidden');
  await press(/^Size/);
  expect(rows()).toEqual(['Dir', 'hidden.txt', 'aaa.txt', 'b.txt']);
  await press(/^b\.txt/);
  expect(button('Download')).toBeEnabled();
  for (const typed of ['A', 'Aa', 'Aa ']) {
    await fireEvent.changeText(screen.getByLabelText('Search this folder'), typed);
    await wait(299);
  }
  expect(rows()).toEqual(['aaa.txt']);
  expect(button('Download')).toBeDisabled();
  await wait(1);
  expect(host.asked('ls').slice(1)).toMatchObject([
    { path: HOME, filter: expect.stringMatching(/^Aa/), sortKey: 'size', sortDir: 'desc' },
  ]);
  await host.list(HOME, ['aaa.txt'], { total_files: 4999, total_folders: 1 });
  expect(screen.getByText(/^Many matches: showing the first 1 of 5000/)).toBeTruthy();
});

test('a search ends with the folder in which it was typed, and hides no new one', async () => {
  const host = await showPanel();
  await fireEvent.changeText(screen.getByLabelText('Search this folder'), 'di');
  await press(/^Dir/);
  await host.list(`${HOME}\\Dir`, ['b.txt']);
  expect([rows(), host.asked('ls').at(-1)?.filter ?? '']).toEqual([['b.txt'], '']);

  await fireEvent.changeText(screen.getByLabelText('Search this folder'), 'b');
  await press('New folder');
  await fireEvent.changeText(screen.getByLabelText('Folder name'), 'New');
  await press('Create');
  await host.answer(host.asked('mkdir')[0], 'mkdirok', { path: `${HOME}\\Dir\\New` });
  await host.list(`${HOME}\\Dir`, ['b.txt', 'New']);
  expect(button(/^New(?! folder)/)).toBeSelected();
});

test('a slow older listing, or its failure, never replaces a newer one', async () => {
  const host = await showPanel();
  await press(/^Dir/);
  await press('Drives');
  await press('Home folder');
  const [, slow, failing] = host.asked('ls');
  await host.list(HOME, ['new.txt']);
  await host.answer(slow, 'lsok', listing(`${HOME}\\Dir`, ['old.txt']));
  await host.answer(failing, 'lserr', { error: 'Denied' });
  expect([rows(), screen.queryByRole('alert')]).toEqual([['new.txt'], null]);

  await press('Refresh');
  await host.answer(host.asked('ls').at(-1), 'lserr', { error: 'Denied' });
  expect(rows()).toEqual([]);
  expect(screen.getByText('Denied')).toBeTruthy();
  expect(screen.getByText(HOME)).toBeTruthy();
});

test('a transfer that ends behind the hidden sheet frees its buttons', async () => {
  const host = await showPanel();
  await press(/^b\.txt/);
  await press('Download');
  expect(button('Send a file')).toBeDisabled();
  await host.set({ visible: false });
  await host.answer(host.asked('get')[0], 'err', { error: 'Locked' });
  await host.set({ visible: true });
  expect(screen.getByText('Locked')).toBeTruthy();
  expect(button('Send a file')).toBeEnabled();
  await press('Clear list');
  expect(screen.getByText('No transfers')).toBeTruthy();
});

test('an upload pauses at once, and its end refreshes the folder without losing the selection', async () => {
  const host = await showPanel();
  await press(/^b\.txt/);
  await send('up.txt');
  const [begin] = host.asked('begin');
  expect(begin).toMatchObject({ name: 'up.txt', size: 4, destDir: HOME });
  await press('Pause');
  await press('Resume');
  await host.answer(begin, 'pause');
  expect(button('Paused from the other device')).toBeDisabled();
  await host.answer(begin, 'resume');

  await press('Files', 'tab');
  await press('New folder');
  await host.answer(begin, 'done', { savedPath: `${HOME}\\up.txt` });
  expect([host.asked('ls').length, phoneDisk.filesIn(CACHE)]).toEqual([1, []]);
  await press('Cancel');
  expect(rows()).toContain('b.txt');
  await host.list(HOME, ['b.txt', 'up.txt']);
  expect(rows()).toEqual(['b.txt', 'up.txt']);
  expect(button(/^b\.txt/)).toBeSelected();
});

test('an upload that waits to go on keeps its line and its copy, until it is cancelled', async () => {
  const host = await showPanel();
  await send('up.txt');
  const line = {
    ...{ id: String(host.asked('begin')[0]?.id), filename: 'up.txt', totalBytes: 4 },
    direction: 'upload',
  } as const;
  await host.replaceChannel();
  await host.tell({ ...line, bytesTransferred: 3, status: 'failed', resumePending: true });
  expect(screen.getByText(/sending will resume automatically/)).toBeTruthy();
  expect(button('Clear list')).toBeDisabled();
  expect(phoneDisk.filesIn(CACHE)).toHaveLength(1);
  await host.set({ offlineText: 'Reconnecting…' });
  expect(button('Send a file')).toBeDisabled();
  await host.set({});
  expect(button('Send a file')).toBeEnabled();

  await press('Cancel');
  expect(host.client.cancelResume).toHaveBeenCalled();
  await host.tell({ ...line, bytesTransferred: 0, status: 'cancelled' });
  await wait();
  expect(screen.getByText('3 o / 4 o · 75 %')).toBeTruthy();
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);
});

test('what another phone has saved is not said to lie in a folder of this one', async () => {
  const { tell } = await showPanel();
  await press(/Transfers/, 'tab');
  const sent = { filename: 'a', direction: 'upload', bytesTransferred: 1, totalBytes: 1 } as const;
  for (const savedPath of [documentOf('In', 'In/a'), 'file:///x/Velmarin%20Orv/a%20(1)']) {
    await tell({ ...sent, id: savedPath, status: 'completed', savedPath });
  }
  await wait(1000);
  expect(screen.getByText('In/a')).toBeTruthy();
  expect(screen.getByText('Velmarin Orv/a (1)')).toBeTruthy();
});

test('speed and time left follow the bytes, and one that stands with its session says so', async () => {
  const host = await showPanel();
  await press('Transfers', 'tab');
  const line = { id: 'a', filename: 'a', direction: 'download', status: 'active' } as const;
  for (let step = 0; step <= 100; step += 1) {
    await host.tell({ ...line, totalBytes: 11e6, bytesTransferred: step * 1e4 });
    await wait(10);
  }
  await wait(200);
  expect(screen.getByText('1 Mo / 11 Mo · 9 %')).toBeTruthy();
  expect(screen.getByText(/^(1 Mo|[89]\d\d.* Ko)\/s · ~1\d s left$/)).toBeTruthy();
  await host.tell({ ...line, totalBytes: 11e6, bytesTransferred: 1e6, paused: true });
  expect(screen.queryByText(/left/)).toBeNull();
  for (const bytesTransferred of [1e6, 2e6]) {
    await host.tell({ ...line, totalBytes: 11e6, bytesTransferred });
    await wait(300);
  }
  expect(screen.getByText(/left/)).toBeTruthy();
  await host.set({ offlineText: 'Reconnecting…' });
  expect(screen.getByText('In progress')).toBeTruthy();
  await wait(6000);
  expect(screen.queryByText(/left/)).toBeNull();
  expect(screen.getByText('Resuming automatically…')).toBeTruthy();
  await host.set({});
  expect(screen.getByText('In progress')).toBeTruthy();
});

test('a file picked while files became blocked, or the session ended, is neither sent nor kept', async () => {
  const host = await showPanel();
  for (const meanwhile of [() => host.set({ filesBlocked: true }), host.unmount]) {
    await host.set({});
    let choose = () => {};
    phoneDisk.pickerCloses = new Promise((resolve) => {
      choose = resolve;
    });
    await send('up.txt');
    await meanwhile();
    choose();
    await wait();
    expect([host.asked('begin'), phoneDisk.filesIn(CACHE)]).toEqual([[], []]);
  }
});

test('a new folder: a bad name stays here, a taken one comes back, a made one is selected', async () => {
  const host = await showPanel();
  const type = (name: string) => fireEvent.changeText(screen.getByLabelText('Folder name'), name);
  await press('New folder');
  await type('nul');
  await fireEvent(screen.getByLabelText('Folder name'), 'submitEditing');
  expect(screen.getByText(/reserved by Windows/)).toBeTruthy();
  expect(host.asked('mkdir')).toEqual([]);
  await type('Dir');
  await press('Create');
  await host.answer(host.asked('mkdir')[0], 'mkdirerr', { code: 'exists' });
  expect(screen.getByText(/already exists/)).toBeTruthy();
  await type('Dir2');
  expect(screen.queryByText(/already exists/)).toBeNull();
  await press('Create');
  await host.answer(host.asked('mkdir')[1], 'mkdirok', { path: 'c:/home/dir2' });
  await host.list(HOME, ['Dir', 'Dir2']);
  expect(button(/^Dir2/)).toBeSelected();
  expect(button('Download')).toBeDisabled();

  await press('New folder');
  await press('Create');
  await wait(10_000);
  expect(screen.queryByLabelText('Folder name')).toBeNull();
  expect(screen.getByText(/^Update Tresolva on the remote device/)).toBeTruthy();

  await press('Drives');
  await host.list('', []);
  expect(button('New folder')).toBeDisabled();
  await host.set({ hostIsAndroid: true });
  expect(screen.queryByRole('button', { name: 'New folder' })).toBeNull();
});

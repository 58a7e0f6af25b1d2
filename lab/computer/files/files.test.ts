/*
 * Plays a viewer on the "file" channel and checks both what the computer answers and what it has
 * stored or recorded afterwards. Questions with one answer go through a helper that pairs them by
 * id, while transfers are started with plain messages and followed until a closing message or a
 * lost channel. The tests set the computer's options to hold, shorten or drop a transfer at an
 * exact byte, and the order of these changes matters: a hold must be lifted before the transfer
 * can complete.
 */
import { deepStrictEqual, match, ok, strictEqual } from 'node:assert/strict';
import { createHash, randomBytes } from 'node:crypto';
import { test } from 'node:test';
import { asList, asObject, type JsonObject } from '../../../src/common/json.ts';
import { eventually, type TestViewer } from '../TestViewer.ts';
import { clientId, computer, connected, seen } from '../underTest.ts';

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex');
const got = (viewer: TestViewer) => Buffer.concat(viewer.bytes.file ?? []);

let count = 0;
/**
 * The number makes each id unique, so an older answer in the same list is not mistaken for this
 * one. A request must not bring its own id: it would replace the generated one, and the wait would
 * look for the wrong answer.
 */
async function ask(viewer: TestViewer, request: object): Promise<JsonObject> {
  count += 1;
  const id = `question-${count}`;
  viewer.say('file', { id, ...request });
  return eventually(() => viewer.heard.file?.find((said) => said.id === id));
}

async function listing(viewer: TestViewer, request: object) {
  const found = asObject((await ask(viewer, { t: 'ls', ...request })).listing) ?? {};
  const names = (asList(found.items) ?? []).map((item) => asObject(item)?.name);
  return { path: found.path, parent: found.parent_path, files: found.total_files, names };
}

function upload(viewer: TestViewer, begin: object, bytes: Uint8Array): void {
  // Uploads here share the id "up", so the "done" or "err" of an earlier one must not stay in the
  // list.
  viewer.heard.file = [];
  viewer.say('file', { t: 'begin', id: 'up', destDir: 'D:\\Empty', ...begin });
  viewer.send('file', bytes);
  viewer.say('file', { t: 'end', id: 'up' });
}

test('listings are filtered and sorted before they are capped to what a message carries', async () => {
  const ada = await connected();
  // Neither drive has an "x" in its name: the list of drives takes no notice of a filter.
  deepStrictEqual((await listing(ada, { path: ':drives:', filter: 'x' })).names, ['C:', 'D:']);
  const home = await listing(ada, { path: '' });
  deepStrictEqual([home.path, home.parent], ['C:\\Users\\Robin', 'C:\\Users']);
  strictEqual((await listing(ada, { path: 'd:\\' })).parent, null);
  const scans = await listing(ada, { path: 'D:\\Scans', sortDir: 'desc' });
  // The total counts all 5000 matches although fewer are carried. Digits are compared as numbers,
  // so 5000 comes first when descending, not 999.
  deepStrictEqual([scans.files, scans.names[0]], [5000, 'Scan 5000.pdf']);
  ok(scans.names.length > 1000 && scans.names.length < 5000);
  const few = await listing(ada, { path: 'D:\\Scans', filter: 'SCAN 500' });
  deepStrictEqual([few.files, few.names], [2, ['Scan 500.pdf', 'Scan 5000.pdf']]);
  strictEqual((await ask(ada, { t: 'ls', path: 'C:\\Nowhere' })).t, 'lserr');
});

test('a folder is made, or refused with its reason', async () => {
  const ada = await connected();
  // The order counts: "new" is refused only because the case before it made "New", and names are
  // compared without regard to case.
  const cases = [
    ['D:\\', 'New', 'D:\\New'],
    ['D:\\', 'new', 'exists'],
    ['D:\\', '..\\up', 'invalid_name'],
    ['D:\\Nowhere', 'New', 'invalid_parent'],
    ['C:\\Windows', 'New', 'denied'],
  ];
  for (const [path, name, outcome] of cases) {
    const answer = await ask(ada, { t: 'mkdir', path, name });
    strictEqual(answer.code ?? answer.path, outcome);
  }
});

test('a download that lost its connection at a given byte goes on from there', async () => {
  const path = 'D:\\made.bin';
  await computer.order({ name: 'putFile', path, content: 3_000_000 });
  await computer.change({ dropAtByte: 1_500_003 });
  const ada = await connected();
  ada.say('file', { t: 'get', id: 'down', path });
  await eventually(() => !ada.isOpen('hid'));
  const first = got(ada);
  strictEqual((await computer.look()).transfers.at(-1)?.bytes, 1_500_003);
  // The record counts what the computer sent, and the viewer may have received less. It therefore
  // resumes from the length of its own bytes, not from 1500003.
  ok(first.length > 0 && first.length <= 1_500_003);
  await ada.connect(clientId);
  ada.say('file', { t: 'get', id: 'down', path, offset: first.length });
  await ada.hears('file', 'end');
  strictEqual(sha256(Buffer.concat([first, got(ada)])), (await computer.file(path))?.sha256);
});

test('an upload is resumed by its own viewer only, and a second copy gets a number', async () => {
  const bytes = randomBytes(500_000);
  const file = { name: 'report.pdf', size: bytes.length };
  // With a hold at 0 nothing is confirmed, so the offset given later must come from the bytes that
  // arrived.
  await computer.change({ dropAtByte: 200_001, drops: 'channel', holdAtByte: 0 });
  const [ada, bob] = [await connected('v-1'), await connected('v-2')];
  ada.say('file', { t: 'begin', id: 'up', destDir: 'D:\\Empty', ...file });
  ada.send('file', bytes.subarray(0, 200_002));
  await eventually(() => !ada.isOpen('file'));
  // Under a hold at 0 the resumed upload would never be confirmed to its end, and so never saved.
  await computer.change({ holdAtByte: null });
  await ada.connect(clientId);
  // Bob asks first, so Ada's 200001 also shows that his question left her half in place.
  for (const [viewer, offset] of [
    [bob, 0],
    [ada, 200_001],
  ] as const) {
    viewer.say('file', { t: 'rask', id: 'up', ...file });
    strictEqual((await viewer.hears('file', 'rhas')).offset, offset);
  }
  upload(ada, { ...file, offset: 200_001 }, bytes.subarray(200_001));
  const path = String((await ada.hears('file', 'done')).savedPath);
  deepStrictEqual(await computer.file(path), { size: bytes.length, sha256: sha256(bytes) });

  upload(ada, file, bytes);
  strictEqual((await ada.hears('file', 'done')).savedPath, 'D:\\Empty\\report (1).pdf');
  ada.say('file', { t: 'get', id: 'back', path });
  await ada.hears('file', 'end');
  ok(got(ada).equals(bytes));
});

test('an upload that is short, or goes where it may not, saves nothing', async () => {
  const ada = await connected();
  // Each case sends 999 bytes. Only the first announces 1000; the others announce the true size,
  // so that the name or the folder is what fails.
  const cases = [
    [{ name: 'short.bin', size: 1000 }, /999 of 1000/],
    [{ name: '..\\short.bin', size: 999 }, /cannot be a name/],
    [{ name: 'short.bin', size: 999, destDir: 'C:\\Windows' }, /denied/],
  ] as const;
  for (const [begin, error] of cases) {
    upload(ada, begin, new Uint8Array(999));
    match(String((await ada.hears('file', 'err')).error), error);
  }
  strictEqual(await computer.file('D:\\Empty\\short.bin'), null);
});

test('a download stands for a pause, unless the computer is deaf to it', async () => {
  const path = 'D:\\small.bin';
  await computer.order({ name: 'putFile', path, content: 1000 });
  for (const heedsPause of [true, false]) {
    await computer.change({ heedsPause, holdAtByte: 400, shortBy: 1 });
    const ada = await connected();
    ada.say('file', { t: 'get', id: 'down', path });
    ada.say('file', { t: 'pause', id: 'down' });
    // The hold at 400 keeps the first download unfinished, so a second one is refused meanwhile.
    match(String((await ask(ada, { t: 'get', path })).error), /occupé/);
    await computer.change({ holdAtByte: null });
    if (heedsPause) {
      // The slow listing gives a download that ignored the pause 100 ms to go past byte 400 before
      // the count is checked.
      await computer.change({ listingAfterMs: 100 });
      await listing(ada, { path: '' });
      strictEqual(got(ada).length, 400);
      ada.say('file', { t: 'resume', id: 'down' });
    }
    await ada.hears('file', 'end');
    // shortBy takes one byte off the 1000.
    strictEqual(got(ada).length, 999);
    ada.say('file', { t: 'cancel', id: 'down' });
    await seen(({ transfers }) => transfers.at(-1)?.state === 'cancelled');
    ada.leave();
  }
});

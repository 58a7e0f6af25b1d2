// A file down and a file up, through the whole app as Android loads it.
import { act, screen } from '@testing-library/react-native';
import { asObject, type JsonObject } from '#/common/json';
import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';
import { holdClock } from '../../../tests/unit/holdClock';
import { notices, tapNotice } from '../../../tests/unit/native/nativeNotifications';
import { CACHE, documentOf, phoneDisk } from '../../../tests/unit/phoneDisk';
import { connectToOffice, press, settle, signIn, startApp } from '../../../tests/unit/wholeApp';

const HOME = 'C:\\Users\\Robin';
const CHUNK = 65_536;
/**
 * 196,613 bytes, no whole number of chunks. The values repeat after 251 and not after a chunk's
 * length, so the chunks begin differently, the second with 25 and the third with 50; swapped or
 * repeated chunks would show in a comparison.
 */
const content = Uint8Array.from({ length: 3 * CHUNK + 5 }, (_, at) => at % 251);
const report = { name: 'report.pdf', path: `${HOME}\\report.pdf`, size: content.length };

holdClock();
// The disk is shared by the tests, so files, picks and limits of one must not reach the next.
beforeEach(() => phoneDisk.reset());

/**
 * The notices now showing, as "title: body"; an empty list means that none was left behind.
 */
const shade = () =>
  [...notices.shown.values()].map(({ content }) => `${content.title}: ${content.body}`);

async function openFiles() {
  await startApp();
  await signIn();
  const office = await connectToOffice();
  const channel = office.peer.channel('file');
  const heard: unknown[] = [];
  // Gathers what the channel hands over at each call, so that `last` and `bytesHeard` look through
  // everything since the files were opened.
  const all = () => {
    heard.push(...channel.heard());
    return heard;
  };
  // The newest message of a kind; entries that `asObject` makes no object of are passed over.
  const last = (t: string): JsonObject | undefined =>
    all()
      .map(asObject)
      .findLast((message) => message?.t === t);
  const say = (message: object) => office.say(message, 'file');
  await press('More');
  await press('Files');
  // The answer carries the id of the app's own `ls` request, by which it can be matched.
  await say({ t: 'lsok', id: last('ls')?.id, listing: { path: HOME, items: [report] } });
  return {
    ...{ channel, last, say },
    // Joins the binary messages in order and leaves out the JSON ones, which gives the uploaded
    // file's content.
    bytesHeard: () => Buffer.concat(all().filter((message) => message instanceof Uint8Array)),
    /** The download is asked for, and its first two chunks arrive. */
    async beginDownload() {
      await press(/^report\.pdf/);
      await press('Download');
      // The app chose this id in its `get`; the computer's answers must repeat it.
      const id = last('get')?.id;
      await say({ t: 'begin', id, name: report.name, size: report.size });
      await say(content.slice(0, CHUNK));
      await settle(1000);
      // Stops after two chunks, so a test can look at the download half way and then end it in its
      // own manner.
      await say(content.slice(CHUNK, 2 * CHUNK));
      return id;
    },
  };
}

test('a download that no folder is chosen for stays in the app, and can be shared from there', async () => {
  const office = await openFiles();
  const id = await office.beginDownload();
  await office.say(content.slice(2 * CHUNK));
  await office.say({ t: 'end', id });
  await press('Share');
  // What is shared must be the whole file, byte for byte, not just something of that name.
  expect(phoneDisk.shared.map((uri) => phoneDisk.bytes(uri))).toEqual([content]);
});

test('a download lands in the folder chosen for it, under a notice that goes with it', async () => {
  const office = await openFiles();
  phoneDisk.folderToPick = 'Download';
  const id = await office.beginDownload();
  // Two chunks are 131,072 of 196,613 bytes, or 66.67 percent, shown as 66.
  expect(shade()).toEqual(['report.pdf: Downloading — 66%']);
  await office.say(content.slice(2 * CHUNK));
  await office.say({ t: 'end', id });

  const savedPath = documentOf('Download', 'Download/report.pdf');
  expect(office.last('done')).toMatchObject({ id, savedPath });
  expect(phoneDisk.bytes(savedPath)).toEqual(content);
  expect(screen.getByText('Saved to your receive folder')).toBeOnTheScreen();
  // Once the file is in its folder, the notice, the copy in the cache and the open handles must
  // all be gone.
  expect([shade(), phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], [], 0]);
});

test('a phone without room says so in its user’s language, and in short to the computer', async () => {
  const office = await openFiles();
  // Makes writing fail for paths that contain "cache", so the download runs out of room before it
  // gets to a folder.
  phoneDisk.fullAt = /cache/;
  const id = await office.beginDownload();
  await office.say({ t: 'end', id });
  // The computer gets the short constant and not the sentence that the user reads.
  expect(office.last('err')).toEqual({ t: 'err', id, error: NO_SPACE_LEFT });
  expect(screen.getByText(/There is not enough space on the device\./)).toBeOnTheScreen();
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);

  phoneDisk.fileToPick = { name: 'a.bin', content };
  await press('Send a file');
  // Two, as the download's message still stands and the upload adds its own.
  expect(screen.getAllByText(/There is not enough space on the device\./)).toHaveLength(2);
});

test('an upload is complete only when the computer has saved it', async () => {
  const office = await openFiles();
  phoneDisk.fileToPick = { name: 'été #1.bin', content };
  // The channel is stalled as the sending begins and drained afterwards, so the upload has to wait
  // and then go on without losing or repeating a byte.
  office.channel.stalled = true;
  await press('Send a file');
  office.channel.stalled = false;
  await act(() => office.channel.drain());
  await settle(1000);
  const begin = office.last('begin');
  expect(begin).toMatchObject({ name: 'été #1.bin', size: content.length, destDir: HOME });
  expect(office.bytesHeard().equals(content)).toBe(true);
  // All bytes have been sent, but the computer has not yet said `done`, so the transfer may not
  // count as complete.
  expect(screen.getByText('In progress')).toBeOnTheScreen();

  await office.say({ t: 'done', id: begin?.id, savedPath: `${HOME}\\été #1.bin` });
  expect(screen.getByText('Completed')).toBeOnTheScreen();
  expect([shade(), phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], [], 0]);
});

test('Quit in mid-download leaves neither a file nor a notice', async () => {
  const office = await openFiles();
  await office.beginDownload();
  // Shows that there is a file to remove; otherwise the last check could pass without any tidying
  // up.
  expect(phoneDisk.filesIn(CACHE)).toHaveLength(1);
  await press('Close');
  await press('Quit');
  expect([shade(), phoneDisk.filesIn(CACHE), phoneDisk.openHandles]).toEqual([[], [], 0]);
});

test('a tap on the notice of a download leads back to it, and does not end its session', async () => {
  const office = await openFiles();
  const id = await office.beginDownload();
  // Taps what is in the shade in mid-download, with two of the chunks received.
  await act(async () => notices.shown.forEach(tapNotice));
  await office.say(content.slice(2 * CHUNK));
  await office.say({ t: 'end', id });
  // The rest of the file is taken and confirmed, which would fail had the tap ended the session.
  expect(office.last('done')).toMatchObject({ id });
});

import { base64ToBytes } from '#/common/base64';
import * as modules from '#/platform/modules/nativeModule';
import { CACHE, phoneDisk } from '../../../tests/unit/phoneDisk';
import { fileIo } from './fileIo';
import { pickFileForUpload } from './pickFileForUpload';
import {
  deleteIfExists,
  fileExists,
  fileInfo,
  readBase64,
  readChunk,
  readText,
  sweepScratchFiles,
  writeText,
} from './storage';

const FILE = `${CACHE}folder/a`;
const bytes = (...values: number[]) => new Uint8Array(values);

beforeEach(() => {
  phoneDisk.reset();
  phoneDisk.put(FILE, 'something long');
});
afterEach(() => {
  jest.restoreAllMocks();
  expect(phoneDisk.openHandles).toBe(0);
});

test('what an ended run left in the cache is swept away, and nothing of others', async () => {
  for (const name of ['zqr_stream_ft_1', 'zqr_dl_a_1.pdf', 'zqr_pick_a_1', 'zqr_gallery/a/b.jpg']) {
    phoneDisk.put(CACHE + name, 'left');
  }
  await sweepScratchFiles();
  expect(phoneDisk.filesIn(CACHE)).toEqual(['folder/a']);
});

test('a text replaces a longer one, and reading creates nothing', async () => {
  await writeText(FILE, 'é!');
  expect(await readText(FILE)).toBe('é!');
  expect(base64ToBytes(await readBase64(FILE))).toEqual(bytes(0xc3, 0xa9, 0x21));
  expect(await readChunk(FILE, 1, 9)).toEqual(bytes(0xa9, 0x21));
  expect(await readChunk(FILE, 3, 9)).toEqual(bytes());
  expect(await readChunk(`${FILE}2`, 0, 9)).toEqual(bytes());
  expect(await fileExists(`${FILE}2`)).toBe(false);
});

test('a folder is no file and goes with its content; a bad address is nothing', async () => {
  expect(await fileInfo(`${CACHE}folder/`)).toMatchObject({ exists: true, isDirectory: true });
  expect(await fileExists(`${CACHE}folder`)).toBe(false);
  expect((await fileInfo(`${CACHE}[%`)).exists).toBe(false);
  await deleteIfExists(`${CACHE}folder/`);
  await deleteIfExists(`${CACHE}folder/`);
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);
});

test('a stream goes on from its kept bytes, and only from exactly those', async () => {
  const io = fileIo();
  await io.openWrite('t', FILE);
  expect(await io.append('t', bytes(0, 1, 2, 3).subarray(1, 3))).toBe(2);
  expect(await io.suspendWrite('t', FILE)).toBe(2);
  await expect(io.closeWrite('t')).rejects.toThrow();
  await expect(io.openAppend('t', FILE, 3)).rejects.toThrow();
  await expect(io.openAppend('t', `${FILE}2`, 2)).rejects.toThrow();
  await io.openAppend('t', FILE, 2);
  await io.append('t', bytes(3));
  await io.closeWrite('t');
  expect(phoneDisk.bytes(FILE)).toEqual(bytes(1, 2, 3));
});

test('an abort that comes during the open leaves no file', async () => {
  const io = fileIo();
  await Promise.all([io.openWrite('t', FILE), io.append('t', bytes(1)), io.abortWrite('t', FILE)]);
  expect(phoneDisk.filesIn(CACHE)).toEqual([]);
});

test('a native module does the writing where there is one, and is handed Base64', async () => {
  const appendBase64 = jest.fn(() => 3);
  jest
    .spyOn(modules, 'nativeModule')
    .mockImplementation(jest.fn().mockReturnValue({ appendBase64 }));
  expect(await fileIo().append('t', bytes(1, 2, 3))).toBe(3);
  expect(appendBase64).toHaveBeenCalledWith('t', 'AQID');
});

test('a picked file has its true size; one that cannot be read does not pass for empty', async () => {
  expect(await pickFileForUpload()).toBeNull();
  phoneDisk.fileToPick = { name: 'a', content: '', size: 9 };
  await expect(pickFileForUpload()).rejects.toThrow('illisible');
  expect(phoneDisk.filesIn(CACHE)).toEqual(['folder/a']);
  phoneDisk.fileToPick = { name: 'a', content: '' };
  expect(await pickFileForUpload()).toMatchObject({ size: 0 });
  phoneDisk.fileToPick = { name: 'a b.txt', content: 'four', size: null };
  const picked = await pickFileForUpload();
  expect(picked).toMatchObject({ name: 'a b.txt', size: 4 });
  expect(await readChunk(picked?.uri ?? '', 3, 1)).toEqual(bytes(114));
});

/*
 * Runs the client ID lookup against a fake phone and fake storage, with Node's SHA-256 as the
 * digest. The lookup lives in module state, so each case that needs one loads the module afresh
 * through `startApp`. That also loads a fresh storage fake, which is why results are read from
 * `app.storage` and not from the imported `stored`.
 */
import { stored } from '../../tests/unit/secureStorage';
import { makeViewerClientId } from './clientId';

const mockPhone = { androidId: null as string | null };
// Jest lifts this call above the imports and lets its factory use outer variables only when their
// names begin with `mock`. The ID is read at each call, so a test can change it.
jest.mock('#/platform/device/deviceFacts', () => ({ androidId: () => mockPhone.androidId }));
jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../tests/unit/secureStorage'),
);

jest.mock('#/platform/device/digest', () => ({
  sha256Hex: async (text: string) => {
    const { createHash } = jest.requireActual<typeof import('node:crypto')>('node:crypto');
    return createHash('sha256').update(text).digest('hex');
  },
}));

const KEY = 'zqr_client_id';
// Worked out once with another SHA-256, so that no later version can rename the phones in use.
const DERIVED = '714699487';

/** The module as a new run of the app has it. */
function startApp({ failingReads = 0 } = {}) {
  // Forgets the cached lookup and the provisional flag. The storage fake is forgotten too, so the
  // entries are copied into its new instance below.
  jest.resetModules();
  const storage = jest.requireActual('../../tests/unit/secureStorage');
  for (const [key, value] of stored) storage.stored.set(key, value);
  storage.faults.reads = failingReads;
  return { ...jest.requireActual<typeof import('./clientId')>('./clientId'), storage };
}

beforeEach(() => {
  stored.clear();
  mockPhone.androidId = '0123456789abcdef';
});

// A stored ID may begin with 0, though a derived one can't. Eight digits fail the nine-digit
// pattern, and the last Android ID equals the first once trimmed and put in lower case.
test.each([
  ['is stored', '012345678', '0123456789abcdef', '012345678'],
  ['follows from the Android ID', null, '0123456789abcdef', DERIVED],
  ['takes the place of a stored value that is none', '12345678', ' 0123456789ABCDEF ', DERIVED],
])('the client ID %s', async (_name, text, androidId, expected) => {
  if (text) stored.set(KEY, text);
  mockPhone.androidId = androidId;
  const app = startApp();
  expect(await app.getStableClientId()).toBe(expected);
  expect(app.storage.stored.get(KEY)).toBe(expected);
  expect(app.isClientIdProvisional()).toBe(false);
});

// No ID, the one many devices share, and one of seven characters, below the minimum of eight.
test.each([null, '9774d56d682e549c', '0123456'])(
  'with the Android ID %p it is drawn, once for everyone who asks at the same time',
  async (androidId) => {
    mockPhone.androidId = androidId;
    const app = startApp();
    // Both calls start before either settles, so they must share one promise; two separate draws
    // would almost surely differ.
    const ids = await Promise.all([app.getStableClientId(), app.getStableClientId()]);
    expect(ids[0]).toMatch(/^[1-9][0-9]{8}$/);
    expect(ids[0]).not.toBe(DERIVED);
    expect(ids[1]).toBe(ids[0]);
    expect(app.storage.stored.get(KEY)).toBe(ids[0]);
  },
);

// One failed read is made good by the second try, and the ID is stored. After two the ID is still
// derived but not written, since it might replace one that couldn't be read.
test.each([
  [1, false, DERIVED],
  [2, true, undefined],
])('after %d failed reads', async (failingReads, provisional, kept) => {
  const app = startApp({ failingReads });
  expect(await app.getStableClientId()).toBe(DERIVED);
  expect(app.isClientIdProvisional()).toBe(provisional);
  expect(app.storage.stored.get(KEY)).toBe(kept);
});

test.each([
  ['123456789', 'v-123456789'],
  [null, 'v-anon'],
  ['  ', 'v-anon'],
  ['x'.repeat(40), `v-${'x'.repeat(30)}`],
])('as a viewer, %p signals as %s', (clientId, expected) => {
  expect(makeViewerClientId(clientId)).toBe(expected);
});

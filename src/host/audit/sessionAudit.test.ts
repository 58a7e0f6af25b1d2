import { holdClock } from '../../../tests/unit/holdClock';
import { DOCUMENTS, phoneDisk } from '../../../tests/unit/phoneDisk';
import {
  auditSessionClose,
  auditSessionOpen,
  clearSessionAudit,
  readSessionAudit,
} from './sessionAudit';

const LOG = `${DOCUMENTS}.zqr_sessions.log`;

holdClock();
beforeEach(() => phoneDisk.reset());

const viewersInLog = async () => (await readSessionAudit()).map(({ viewerId }) => viewerId);

test('a line for an arrival and one for the departure, with nothing in them but plain characters', async () => {
  jest.setSystemTime(1000);
  void auditSessionOpen('v-1 /é"\n2', true, 'Ana <ana+x@example.org>');
  void auditSessionOpen('x'.repeat(70), false, 'é');
  jest.setSystemTime(2500);
  void auditSessionClose('v-1 /é"\n2');
  await auditSessionClose('never seen');
  expect(phoneDisk.text(LOG)?.split('\n')).toEqual([
    '{"ts":1000,"event":"open","viewerId":"v-12","attended":true,"email":"Anaana+x@example.org"}',
    `{"ts":1000,"event":"open","viewerId":"${'x'.repeat(64)}","attended":false}`,
    '{"ts":2500,"event":"close","viewerId":"v-12","attended":false,"reason":"normal","durSec":2}',
    '{"ts":2500,"event":"close","viewerId":"neverseen","attended":false,"reason":"normal"}',
    '',
  ]);
});

test('damaged lines cost only themselves', async () => {
  phoneDisk.put(LOG, '{"event":"open","viewerId":"a"}\n\nnull\n{"event":"other"}\n{"event":"op');
  await auditSessionOpen('b', false);
  expect(await viewersInLog()).toEqual(['a', 'b']);
});

test('a full log drops its oldest lines, and a full disk none', async () => {
  const line = (index: number) =>
    `${JSON.stringify({ event: 'open', viewerId: `${index}` }).padEnd(99)}\n`;
  const full = Array.from({ length: 10_000 }, (_, index) => line(index)).join('');
  phoneDisk.put(LOG, full);
  phoneDisk.fullAt = /zqr_sessions/;
  await auditSessionOpen('lost', false);
  expect(phoneDisk.text(LOG)).toBe(full);

  phoneDisk.fullAt = null;
  await auditSessionOpen('new', false);
  const viewers = await viewersInLog();
  expect([viewers[0], viewers.at(-1), viewers.length]).toEqual(['1', 'new', 10_000]);
  expect(phoneDisk.filesIn(DOCUMENTS)).toHaveLength(1);
});

test('an append under way does not undo an erasure', async () => {
  await auditSessionOpen('a', false);
  void auditSessionOpen('b', false);
  await clearSessionAudit();
  expect(await readSessionAudit()).toEqual([]);
  await auditSessionClose('a');
  expect(await readSessionAudit()).toMatchObject([{ viewerId: 'a', durSec: undefined }]);
});

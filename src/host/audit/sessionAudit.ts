// The log of who was on this phone: a line for each viewer's arrival and departure, kept across runs of
// the app until the user erases it. Nothing here fails; a record that can't be written is lost alone.
import { asNumber, asObject, asText, parseJson } from '#/common/json';
import { TaskChain } from '#/common/TaskChain';
import {
  deleteIfExists,
  discard,
  documentDirectory,
  moveFile,
  readChunk,
  readText,
  writeText,
} from '#/files/phone/storage';
import { facts, openWriter } from '#/platform/storage/disk';

const FILE_NAME = '.zqr_sessions.log';
const MAX_CHARACTERS = 1_000_000;
const LINE_FEED = 10;

export type SessionAuditRecord = {
  ts: number;
  event: 'open' | 'close';
  viewerId: string;
  /** Of an arrival: the user accepted its prompt. */
  attended: boolean;
  email?: string;
  reason?: string;
  /** Of a departure whose arrival this run of the app has seen. */
  durSec?: number;
};

/** An append takes several steps, and an erasure in between would be undone. */
const turns = new TaskChain();
const openTimes = new Map<string, number>();

const logFile = () => documentDirectory() + FILE_NAME;
const draftFile = () => `${logFile()}.new`;

const keepOnly = (text: string, unwanted: RegExp, most: number) =>
  text.replace(unwanted, '').slice(0, most);
const plainId = (viewerId: string) => keepOnly(viewerId, /[^\w:.-]/g, 64);

export function auditSessionOpen(id: string, attended: boolean, address = ''): Promise<void> {
  const ts = Date.now();
  const viewerId = plainId(id);
  const email = keepOnly(address, /[^\w@.+-]/g, 120) || undefined;
  openTimes.set(viewerId, ts);
  return append({ ts, event: 'open', viewerId, attended, email });
}

export function auditSessionClose(id: string): Promise<void> {
  const ts = Date.now();
  const viewerId = plainId(id);
  const openedAt = openTimes.get(viewerId);
  openTimes.delete(viewerId);
  const durSec =
    openedAt === undefined ? undefined : Math.max(0, Math.round((ts - openedAt) / 1000));
  return append({ ts, event: 'close', viewerId, attended: false, reason: 'normal', durSec });
}

/** Oldest first. */
export async function readSessionAudit(): Promise<SessionAuditRecord[]> {
  const text = await turns.run(() => readText(logFile())).catch(() => '');
  return text.split('\n').flatMap(readRecord);
}

export function clearSessionAudit(): Promise<void> {
  openTimes.clear();
  return turns.run(async () => {
    await discard(draftFile());
    await discard(logFile());
  });
}

function append(record: SessionAuditRecord): Promise<void> {
  return turns.run(() => addLine(`${JSON.stringify(record)}\n`)).catch(() => undefined);
}

async function addLine(line: string): Promise<void> {
  const size = (await facts(logFile()))?.size ?? 0;
  // A full disk may have cut the last line short.
  const [lastByte] = size > 0 ? await readChunk(logFile(), size - 1, 1) : [LINE_FEED];
  const added = lastByte === LINE_FEED ? line : `\n${line}`;
  if (size + added.length > MAX_CHARACTERS) return dropOldestFor(added);
  const writer = await openWriter(logFile(), size);
  try {
    await writer.write(new TextEncoder().encode(added));
  } finally {
    await writer.close();
  }
}

/** Written beside the log first: a failure halfway must not cost the older records. */
async function dropOldestFor(added: string): Promise<void> {
  const text = (await readText(logFile())) + added;
  const firstKept = text.indexOf('\n', text.length - MAX_CHARACTERS - 1) + 1;
  await writeText(draftFile(), text.slice(firstKept));
  await deleteIfExists(logFile());
  await moveFile(draftFile(), logFile());
}

function readRecord(line: string): SessionAuditRecord | [] {
  const record = asObject(parseJson(line));
  if (record?.event !== 'open' && record?.event !== 'close') return [];
  return {
    ts: asNumber(record.ts) ?? 0,
    event: record.event,
    viewerId: asText(record.viewerId) ?? '',
    attended: record.attended === true,
    email: asText(record.email),
    reason: asText(record.reason),
    durSec: asNumber(record.durSec),
  };
}

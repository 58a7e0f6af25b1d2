// What passed through the signalling server, written so that a person or a test can read it.
import { asObject, asText } from '../../src/common/json.ts';

interface LogEntry {
  /** Milliseconds since the epoch. */
  time: number;
  from: string;
  to: string;
  event: string;
  /** The payload with long texts cut and secrets left out. */
  payload: unknown;
}

const LONGEST_TEXT = 80;
const KEPT_ENTRIES = 20_000;

function shorten(name: string, value: unknown): unknown {
  if (/token|password/i.test(name)) return '(hidden)';
  const text = asText(value);
  if (text !== undefined) {
    return text.length > LONGEST_TEXT
      ? `${text.slice(0, 40).split(/\r?\n/)[0]}… (${text.length} characters)`
      : text;
  }
  const fields = asObject(value);
  if (!fields) return value;
  return Object.fromEntries(
    Object.entries(fields).map(([key, field]) => [key, shorten(key, field)]),
  );
}

export class EventLog {
  readonly entries: LogEntry[] = [];

  add(from: string, to: string, event: string, payload: unknown): void {
    this.entries.push({ time: Date.now(), from, to, event, payload: shorten('', payload) });
    if (this.entries.length > KEPT_ENTRIES) this.entries.shift();
  }

  /** One line an event, for the console and for a failed test's report. */
  toString(): string {
    return this.entries
      .map(({ time, from, to, event, payload }) =>
        [
          new Date(time).toISOString().slice(11, 23),
          `${from} → ${to}`,
          event,
          payload === undefined ? '' : JSON.stringify(payload),
        ].join('  '),
      )
      .join('\n');
  }
}

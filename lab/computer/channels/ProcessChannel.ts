// Serves the "procs" channel: lists processes and services and does what a viewer asks of them.
import {
  asNumber,
  asObject,
  asText,
  type JsonObject,
  parseJson,
} from '../../../src/common/json.ts';
import { NotDone, type Processes, STARTUP_MODES } from '../inside/Processes.ts';

/** Longer messages leave in pieces of this many characters. */
const PIECE = 1600;

export class ProcessChannel {
  readonly #send: (text: string) => void;
  readonly #processes: Processes;

  constructor(send: (text: string) => void, processes: Processes) {
    this.#send = send;
    this.#processes = processes;
  }

  receive(message: string): void {
    const fields = asObject(parseJson(message));
    const asked = asText(fields?.t);
    if (!fields || asked === undefined) return;
    try {
      const reply = this.#obey(asked, fields);
      if (reply) this.#say(reply);
    } catch (error) {
      if (!(error instanceof NotDone)) throw error;
      this.#say({ t: 'error', for: asked, msg: error.message });
    }
  }

  #obey(asked: string, fields: JsonObject): JsonObject | undefined {
    const name = asText(fields.name) ?? '';
    const done = { t: 'ok', for: asked, target: name };
    switch (asked) {
      case 'list_procs':
        return { t: 'procs', list: this.#processes.list() };
      case 'list_svcs':
        return { t: 'svcs', list: this.#processes.services(), caps: ['svc_startup'] };
      case 'kill': {
        const pid = asNumber(fields.pid) ?? -1;
        this.#processes.end(pid);
        return { ...done, target: String(pid) };
      }
      case 'svc':
        this.#processes.act(name, asText(fields.action) ?? '');
        return done;
      case 'svc_startup': {
        const startup = STARTUP_MODES.find((mode) => mode === fields.startup);
        if (!startup) throw new NotDone('There is no such startup type.');
        return { ...done, startup, previous: this.#processes.setStartup(name, startup) };
      }
      default:
        return undefined;
    }
  }

  #say(message: JsonObject): void {
    const text = JSON.stringify(message);
    const total = Math.ceil(text.length / PIECE);
    if (total === 1) {
      this.#send(text);
      return;
    }
    for (let seq = 0; seq < total; seq += 1) {
      const data = text.slice(seq * PIECE, (seq + 1) * PIECE);
      this.#send(JSON.stringify({ t: 'frag', seq, total, data }));
    }
  }
}

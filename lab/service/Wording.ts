// How this service words what it says. Each of these wordings is as good as the others.
import { asText, type JsonObject } from '../../src/common/json.ts';
import type { Habits } from '../Habits.ts';
import type { Refusal } from '../web/Router.ts';

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/;
const DATE = /^\d{4}-\d\d-\d\dT[\d:.]+Z$/;
/** The IDs that may be numbers. Those of devices always have nine digits, so they stay texts. */
const IDS = ['id', 'organizationId', 'viewerUserId'];
const RELAYS = ['/turn/config', '/guest/sessions/turn-credentials'];

export class Wording {
  readonly #habits: Habits;
  /** The IDs that went out as numbers. The first is number 1. */
  readonly #numbered: string[] = [];

  constructor(habits: Habits) {
    this.#habits = habits;
  }

  success(method: string, value: unknown): { status: number; body: string } {
    const habits = this.#habits;
    if (value === undefined) return { status: habits.choose('silence', [204, 200]), body: '' };
    const status = method === 'POST' ? habits.choose('a success', [200, 201]) : 200;
    return { status, body: this.#write(value) };
  }

  refusal({ status, message, body }: Refusal): { status: number; body: string } {
    const { message: _, ...more } = body;
    const reason = this.#habits.choose('the reason of a refusal', [
      { message },
      { message: [message], error: 'Refused', statusCode: status },
      { detail: message },
      { error: message },
    ]);
    return { status, body: this.#write({ ...reason, ...more }) };
  }

  /** The path of a call, as the routes know it. */
  path(said: string): string {
    return said.split('/').map(this.#idOf).join('/');
  }

  /** The body of a call, as the routes know it. */
  body(said: JsonObject): JsonObject {
    const organizationId = asText(said.organizationId);
    return organizationId ? { ...said, organizationId: this.#idOf(organizationId) } : said;
  }

  /** How long an answer takes. */
  delayOf(path: string): number {
    if (RELAYS.includes(path)) return this.#habits.delay('a relay');
    const isThought = /^\/assistant\/(agent\/turn|.*\/summary)$/.test(path);
    return isThought ? this.#habits.delay('thinking') : 0;
  }

  #write(value: unknown): string {
    return JSON.stringify(value, (name, member) => {
      const text = asText(member) ?? '';
      if (IDS.includes(name) && UUID.test(text)) return this.#written(text);
      if (DATE.test(text)) return this.#date(text);
      return this.#habits.inJson(name, member);
    });
  }

  #written(id: string): string | number {
    if (!this.#habits.choose('numbered records', [false, true])) return id;
    const at = this.#numbered.indexOf(id);
    return at < 0 ? this.#numbered.push(id) : at + 1;
  }

  readonly #idOf = (said: string): string =>
    (/^\d{1,6}$/.test(said) && this.#numbered[Number(said) - 1]) || said;

  #date(text: string): string {
    const seconds = text.replace(/\.\d+Z$/, '');
    return this.#habits.choose('a date', [text, `${seconds}Z`, text.replace('Z', '+00:00')]);
  }
}

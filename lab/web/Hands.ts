// A test holds the service in its hands: it reads every call that arrived, and chooses the next
// answers. Whatever it doesn't choose, the service answers itself.
import type { IncomingHttpHeaders } from 'node:http';
import type { JsonObject } from '../../src/common/json.ts';
import { Arrivals } from '../Arrivals.ts';
import type { Method } from './Router.ts';

export type Received = {
  method: string;
  /** As the app's clients write it, without "/api". */
  path: string;
  query: Record<string, string>;
  headers: IncomingHttpHeaders;
  body: JsonObject;
  /** When it arrived, in milliseconds since the epoch. */
  at: number;
  /** What it was answered; null while it waits, and for a connection that was dropped. */
  status: number | null;
};

export type ChosenAnswer = {
  /** With a status, a body or headers the service itself is not asked. */
  status?: number;
  json?: unknown;
  text?: string;
  headers?: Record<string, string>;
  /** Holds the answer back: for some milliseconds, or until a promise settles. */
  delay?: number | Promise<unknown>;
  /** Drops the connection: before the service sees the call, or in place of its answer. */
  drop?: 'request' | 'answer';
};

export class Hands {
  readonly requests: Received[] = [];
  readonly #chosen = new Map<string, ChosenAnswer[]>();
  readonly #arrivals = new Arrivals();

  /** Chooses what the next such calls are answered, one answer a call. */
  next(method: Method, path: string, ...answers: ChosenAnswer[]): void {
    const key = `${method} ${path}`;
    this.#chosen.set(key, [...(this.#chosen.get(key) ?? []), ...answers]);
  }

  /** Every such call so far, oldest first. */
  received(method: Method, path: string): Received[] {
    return this.requests.filter((request) => request.method === method && request.path === path);
  }

  /** The such call number `count`, as soon as it has arrived. Its answer may still be on its way. */
  waitFor(method: Method, path: string, count = 1): Promise<Received> {
    return this.#arrivals.until(
      () => this.received(method, path)[count - 1],
      () => `Waited for ${count} × ${method} ${path}; ${this.received(method, path).length} came.`,
    );
  }

  /** Forgets what arrived and what was chosen. */
  reset(): void {
    this.requests.length = 0;
    this.#chosen.clear();
  }

  /** For the service: notes a call and gives the answer that a test chose for it. */
  take(request: Received): ChosenAnswer {
    this.requests.push(request);
    this.#arrivals.announce();
    return this.#chosen.get(`${request.method} ${request.path}`)?.shift() ?? {};
  }
}

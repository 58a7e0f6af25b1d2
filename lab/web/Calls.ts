// Every call that reached the service, for tests to read and to wait for.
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
  /** What it was answered; null while it waits. */
  status: number | null;
};

export class Calls {
  #all: Received[] = [];
  readonly #arrivals = new Arrivals();

  note(call: Received): void {
    this.#all.push(call);
    this.#arrivals.announce();
  }

  /** Every such call so far, oldest first. */
  received(method: Method, path: string): Received[] {
    return this.#all.filter((call) => call.method === method && call.path === path);
  }

  /** The such call number `count`, as soon as it has arrived. Its answer may still be on its way. */
  waitFor(method: Method, path: string, count = 1): Promise<Received> {
    return this.#arrivals.until(
      () => this.received(method, path)[count - 1],
      () => `Waited for ${count} × ${method} ${path}; ${this.received(method, path).length} came.`,
    );
  }

  /** Forgets what arrived. */
  reset(): void {
    this.#all = [];
  }
}

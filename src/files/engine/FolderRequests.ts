// Listings and new folders: any number may wait for their answer, beside the one transfer.
import { ForegroundDeadline } from './clocks';
import { LISTING_TIMEOUT, MKDIR_TIMEOUT, MkdirError, shownReason } from './errors';
import type { DirectoryListing, ListingQuery } from './listing';
import { type FolderAnswer, type HostRequest, nextRequestId } from './messages';

const LISTING_TIMEOUT_MS = 20_000;
const MKDIR_TIMEOUT_MS = 10_000;

/** The requests of one kind that wait. */
class Waiting<Result> {
  readonly #requests = new Map<
    string,
    { resolve(result: Result): void; reject(failure: unknown): void; limit: ForegroundDeadline }
  >();
  readonly #limitMs: number;
  readonly #tooLate: () => Error;
  #isLineUp = true;

  constructor(limitMs: number, tooLate: () => Error) {
    this.#limitMs = limitMs;
    this.#tooLate = tooLate;
  }

  async ask(send: (id: string) => void): Promise<Result> {
    const id = nextRequestId();
    const limit = new ForegroundDeadline();
    if (!this.#isLineUp) limit.suspend();
    try {
      return await new Promise<Result>((resolve, reject) => {
        this.#requests.set(id, { resolve, reject, limit });
        limit.arm(this.#limitMs, () => reject(this.#tooLate()));
        send(id);
      });
    } finally {
      limit.clear();
      this.#requests.delete(id);
    }
  }

  get(id: string) {
    return this.#requests.get(id);
  }

  followLine(isUp: boolean): void {
    this.#isLineUp = isUp;
    for (const { limit } of this.#requests.values()) {
      if (isUp) limit.resume();
      else limit.suspend();
    }
  }

  failAll(reason: string): void {
    for (const request of this.#requests.values()) request.reject(new Error(reason));
  }
}

export class FolderRequests {
  readonly #send: (request: HostRequest) => void;
  readonly #pendingListings = new Waiting<DirectoryListing>(
    LISTING_TIMEOUT_MS,
    () => new Error(LISTING_TIMEOUT),
  );
  readonly #pendingMkdirs = new Waiting<string>(
    MKDIR_TIMEOUT_MS,
    () => new MkdirError(MKDIR_TIMEOUT, 'no_reply'),
  );

  constructor(send: (request: HostRequest) => void) {
    this.#send = send;
  }

  list(path: string, { filter, sortKey, sortDir }: ListingQuery): Promise<DirectoryListing> {
    return this.#pendingListings.ask((id) =>
      this.#send({
        t: 'ls',
        id,
        path,
        filter: filter?.trim() || undefined,
        sortKey: sortKey === 'name' ? undefined : sortKey,
        sortDir: sortDir === 'desc' ? sortDir : undefined,
      }),
    );
  }

  makeFolder(parent: string, name: string): Promise<string> {
    return this.#pendingMkdirs.ask((id) => this.#send({ t: 'mkdir', id, path: parent, name }));
  }

  hear(answer: FolderAnswer): void {
    switch (answer.t) {
      case 'lsok':
        this.#pendingListings.get(answer.id)?.resolve(answer.listing);
        break;
      case 'lserr':
        this.#pendingListings.get(answer.id)?.reject(new Error(shownReason(answer.error)));
        break;
      case 'mkdirok':
        this.#pendingMkdirs.get(answer.id)?.resolve(answer.path);
        break;
      case 'mkdirerr':
        this.#pendingMkdirs.get(answer.id)?.reject(new MkdirError(answer.error, answer.code));
        break;
    }
  }

  followLine(isUp: boolean): void {
    this.#pendingListings.followLine(isUp);
    this.#pendingMkdirs.followLine(isUp);
  }

  failAll(reason: string): void {
    this.#pendingListings.failAll(reason);
    this.#pendingMkdirs.failAll(reason);
  }
}

// What the two ends of a file channel do differently: a host serves, and a viewer refuses to.
import { HOST_BUSY, MKDIR_UNSUPPORTED, messageOf, NOT_SERVING } from './errors';
import type { Lane } from './Lane';
import { type DirectoryListing, DRIVES_PATH, type ListingQuery } from './listing';
import { type BeginMessage, type FileMessage, type HostRequest, offsetInside } from './messages';
import { type ExpectedFile, Receive } from './Receive';
import { Send } from './Send';

export interface Role {
  answer(request: HostRequest | BeginMessage): void;
}

export class ViewerRole implements Role {
  /** The last download that was asked for. */
  request: { id: string; file: ExpectedFile; isWanted: boolean } | null = null;
  readonly #lane: Lane;

  constructor(lane: Lane) {
    this.#lane = lane;
  }

  answer(message: HostRequest | BeginMessage): void {
    const { request } = this;
    if (message.t === 'begin' && message.id === request?.id && request.isWanted) {
      this.request = null;
      Receive.open(this.#lane, message, request.file);
    } else {
      this.#lane.deps.log?.(`[files] refused "${message.t}"`);
      this.#lane.sendCtrlSafe(refusalOf(message));
    }
  }
}

function refusalOf({ t, id }: HostRequest | BeginMessage): FileMessage {
  switch (t) {
    case 'ls':
      return { t: 'lserr', id, error: NOT_SERVING };
    case 'get':
      return { t: 'err', id, error: NOT_SERVING };
    case 'mkdir':
      return { t: 'mkdirerr', id, error: NOT_SERVING, code: 'unsupported' };
    default:
      return { t: 'cancel', id };
  }
}

type ListingRequest = { id: string; path: string } & ListingQuery;

/** A phone works through each in small steps between its user's taps, so many at once would hold those up. */
const MOST_LISTINGS_AT_ONCE = 8;

export class HostRole implements Role {
  readonly #lane: Lane;
  #listings = 0;
  /** Waits until another listing is done. */
  #nextListing: ListingRequest | null = null;
  /** The kept part that was last offered to a viewer who resumes an upload. */
  #offered: { id: string; resume: ExpectedFile['resume'] } | null = null;

  constructor(lane: Lane) {
    this.#lane = lane;
  }

  answer(request: HostRequest | BeginMessage): void {
    const lane = this.#lane;
    const { id } = request;
    switch (request.t) {
      case 'ls':
        this.#takeListing(request);
        break;
      case 'mkdir':
        lane.sendCtrlSafe({ t: 'mkdirerr', id, error: MKDIR_UNSUPPORTED, code: 'unsupported' });
        break;
      case 'get':
        if (!this.#makeRoom()) lane.sendCtrlSafe({ t: 'err', id, error: HOST_BUSY });
        else void Send.serve(lane, id, request.path, request.offset);
        break;
      case 'rask':
        void this.#answerResumeAsk(id, request.name, request.size);
        break;
      case 'begin':
        if (!this.#makeRoom()) lane.sendCtrlSafe({ t: 'cancel', id });
        else this.#receive(request);
        break;
    }
  }

  /** Gives whether the lane is free. A whole file needs it no more: a viewer that goes on to the next has
   * stopped waiting for it. */
  #makeRoom(): boolean {
    const { transfer } = this.#lane;
    if (transfer?.canBeStopped === false) this.#lane.clearActive(transfer);
    return this.#lane.transfer === null;
  }

  /** Whoever types a search asks anew at every letter, and waits for the newest answer alone. */
  #takeListing(request: ListingRequest): void {
    if (this.#listings < MOST_LISTINGS_AT_ONCE) {
      void this.#answerListing(request);
      return;
    }
    const overtaken = this.#nextListing;
    this.#nextListing = request;
    if (overtaken) this.#lane.sendCtrlSafe({ t: 'lserr', id: overtaken.id, error: HOST_BUSY });
  }

  async #answerListing(request: ListingRequest): Promise<void> {
    const { id } = request;
    this.#listings += 1;
    try {
      this.#tellListing(id, await this.#list(request));
    } catch (failure) {
      this.#lane.sendCtrlSafe({ t: 'lserr', id, error: messageOf(failure) });
    }
    this.#listings -= 1;
    const next = this.#nextListing;
    this.#nextListing = null;
    if (next) await this.#answerListing(next);
  }

  async #list({ path, filter, sortKey, sortDir }: ListingRequest) {
    const { invoke } = this.#lane.deps;
    if (path === DRIVES_PATH) return invoke('list_drives', {});
    const folder = path || (await invoke('get_home_directory', {}));
    return invoke('list_directory', { path: folder, filter, sortKey, sortDir });
  }

  #tellListing(id: string, listing: DirectoryListing): void {
    const { longestMessage } = this.#lane.deps;
    const longest = Math.min(longestMessage?.() ?? MAX_LISTING_BYTES, MAX_LISTING_BYTES);
    this.#lane.sendCtrlSafe({ t: 'lsok', id, listing: cappedToOneMessage(listing, longest) });
  }

  async #answerResumeAsk(id: string, filename: string, total: number): Promise<void> {
    this.#offered = null;
    const kept = await this.#lane.deps
      .invoke('ft_find_partial', { transferId: id, filename, total })
      .catch(() => null);
    const offset = offsetInside(total, kept?.bytes);
    if (kept && offset > 0) this.#offered = { id, resume: { ...kept, total } };
    this.#lane.sendCtrlSafe({ t: 'rhas', id, offset });
  }

  #receive(begin: BeginMessage): void {
    const resume = this.#offered?.id === begin.id ? this.#offered.resume : undefined;
    this.#offered = null;
    Receive.open(this.#lane, begin, { filename: begin.name, destDir: begin.destDir, resume });
  }
}

/** A data channel refuses a message above 256 KiB, and some close over it. */
const MAX_LISTING_BYTES = 240 * 1024;

/** What stands around the entries, besides the folder's own addresses. */
const ENVELOPE_BYTES = 512;

/** The totals stay, so the viewer can say how many entries it shows of how many. */
function cappedToOneMessage(listing: DirectoryListing, longest: number): DirectoryListing {
  const sizeOf = (value: unknown) => new TextEncoder().encode(JSON.stringify(value)).length;
  let room = longest - ENVELOPE_BYTES - sizeOf([listing.path, listing.parent_path]);
  const firstTooMany = listing.items.findIndex((item) => {
    room -= sizeOf(item) + 1;
    return room < 0;
  });
  return firstTooMany < 0 ? listing : { ...listing, items: listing.items.slice(0, firstTooMany) };
}

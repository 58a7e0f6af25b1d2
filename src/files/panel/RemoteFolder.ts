// The host's folder that the panel shows: its listing, the search and the order, the selected file,
// and the making of a new folder in it. Of several listings under way only the last one asked counts.
import { Epoch } from '#/common/Epoch';
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import { translate } from '#/i18n/i18n';
import { messageOf } from '../engine/errors';
import {
  type DirectoryListing,
  type FileInfo,
  isHiddenEntry,
  type ListingQuery,
  type SortKey,
  sortFiles,
} from '../engine/listing';
import { createRemoteFolder } from './createRemoteFolder';
import type { PanelLink } from './PanelLink';
import { PanelRefresher } from './uploadRefresh';

const LISTING_DEBOUNCE_MS = 300;

export type FolderState = {
  /** A channel was there when the panel was last shown, or has opened since. */
  isReady: boolean;
  isLoading: boolean;
  path: string;
  parentPath: string | null;
  /** All of the listing, in the query's order. */
  items: readonly FileInfo[];
  /** Set when the host sent only a part of the folder, or of what a search found in it. */
  truncation: { total: number; isSearch: boolean } | null;
  query: Required<ListingQuery>;
  showsHidden: boolean;
  selectedPath: string | null;
  /** The folder made last; the list opens anew on it. */
  revealPath: string | null;
  dialog: { isBusy: boolean; error: string | null } | null;
};

export function entriesOnDisplay(
  items: readonly FileInfo[],
  filter: string,
  showsHidden: boolean,
): FileInfo[] {
  const wanted = filter.trim().toLowerCase();
  return items.filter(
    (item) => (showsHidden || !isHiddenEntry(item)) && item.name.toLowerCase().includes(wanted),
  );
}

/** A file that is out of sight is not selected. */
export function selectedFile(folder: FolderState): FileInfo | null {
  const selected = folder.items.filter(({ path }) => path === folder.selectedPath);
  const [entry] = entriesOnDisplay(selected, folder.query.filter, folder.showsHidden);
  return entry && !entry.is_directory ? entry : null;
}

export class RemoteFolder {
  readonly state = new Store<FolderState>({
    isReady: false,
    isLoading: false,
    path: '',
    parentPath: null,
    items: [],
    truncation: null,
    query: { filter: '', sortKey: 'name', sortDir: 'asc' },
    showsHidden: false,
    selectedPath: null,
    revealPath: null,
    dialog: null,
  });
  readonly #link: PanelLink;
  readonly #listings = new Epoch();
  readonly #typing = new Timer();
  readonly #refresher = new PanelRefresher({
    shownPath: () => this.#now.path,
    loading: () => this.#now.isLoading,
    dialogOpen: () => this.#now.dialog !== null,
    reload: (path) => void this.#refreshListing(path),
  });
  #askedPath = '';

  constructor(link: PanelLink) {
    this.#link = link;
  }

  /** The panel was shown, or a new channel has opened while it is. */
  reopen(): void {
    const isReady = this.#link.channel !== null;
    this.#change({ isReady });
    if (isReady) void this.open(this.#pathToReopen);
  }

  hide(): void {
    this.#typing.stop();
    this.closeDialog();
  }

  /** Gives the listing when it has come on display. A search was for the folder that it was typed in. */
  async open(
    path: string,
    filter = path === this.#pathToReopen ? this.#now.query.filter : '',
  ): Promise<DirectoryListing | null> {
    const channel = this.#link.channelForAction();
    if (!channel) return null;
    const isCurrent = this.#listings.begin();
    const query = { ...this.#now.query, filter };
    this.#typing.stop();
    this.#askedPath = path;
    this.#link.error.set(null);
    this.#change({ query, isLoading: true, truncation: null, revealPath: null });
    try {
      const listing = await channel.listRemote(path, query);
      if (!isCurrent()) return null;
      const shown = this.#contentOf(listing, query);
      this.#change({ ...shown, path: listing.path, selectedPath: null, isLoading: false });
      return listing;
    } catch (failure) {
      if (!isCurrent()) return null;
      this.#link.error.set(messageOf(failure));
      this.#change({ items: [], isLoading: false });
      return null;
    }
  }

  noteUploadInto(dir: string): void {
    this.#refresher.request(dir);
  }

  readonly press = ({ path, is_directory }: FileInfo): void => {
    if (is_directory) void this.open(path);
    else this.#change({ selectedPath: path === this.#now.selectedPath ? null : path });
  };

  toggleHidden(): void {
    this.#change({ showsHidden: !this.#now.showsHidden });
  }

  search(filter: string): void {
    this.#change({ query: { ...this.#now.query, filter } });
    this.#askHostSoon();
  }

  sortBy(sortKey: SortKey): void {
    const { query, items } = this.#now;
    const ascends = sortKey === query.sortKey ? query.sortDir === 'desc' : sortKey === 'name';
    const sortDir = ascends ? 'asc' : 'desc';
    this.#change({
      query: { ...query, sortKey, sortDir },
      items: sortFiles(items, sortKey, sortDir),
    });
    this.#askHostSoon();
  }

  openDialog(): void {
    if (this.#link.channelForAction()) this.#change({ dialog: { isBusy: false, error: null } });
  }

  closeDialog(): void {
    this.#change({ dialog: null });
  }

  clearDialogError(): void {
    if (this.#now.dialog?.error) this.#change({ dialog: { isBusy: false, error: null } });
  }

  async createFolder(name: string): Promise<void> {
    const dialog = { isBusy: true, error: null };
    const parent = this.#now.path;
    this.#change({ dialog });
    // Whoever has closed the dialog meanwhile may be elsewhere by now, and is not taken back.
    const isAwaited = () => this.#now.dialog === dialog;
    const reload = async () => {
      if (!isAwaited()) {
        this.#refresher.request(parent);
        return null;
      }
      // Behind a search for another, nobody would see the new one.
      const listing = this.open(parent, '');
      this.closeDialog();
      return listing;
    };
    const ft = this.#link.channel;
    const outcome = await createRemoteFolder({ ft, parent, name, reload, t: translate });
    if (outcome.kind === 'created') {
      const path = outcome.created?.path;
      if (path) this.#change({ selectedPath: path, revealPath: path });
    } else if (outcome.kind === 'nameError' && isAwaited()) {
      this.#change({ dialog: { isBusy: false, error: outcome.message } });
    } else {
      if (isAwaited()) this.closeDialog();
      this.#link.error.set(outcome.message);
    }
  }

  get #now(): FolderState {
    return this.state.get();
  }

  /** Where the user is, or is about to be. */
  get #pathToReopen(): string {
    return this.#now.isLoading ? this.#askedPath : this.#now.path;
  }

  #change(change: Partial<FolderState>): void {
    this.state.set({ ...this.#now, ...change });
    this.#refresher.flush();
  }

  /** What is on display may be only a part of the folder; the host searches and sorts all of it. */
  #askHostSoon(): void {
    this.#typing.start(LISTING_DEBOUNCE_MS, () => void this.open(this.#pathToReopen));
  }

  #contentOf(listing: DirectoryListing, asked: Required<ListingQuery>): Partial<FolderState> {
    const { sortKey, sortDir } = this.#now.query;
    const total = listing.total_files + listing.total_folders;
    const isSearch = asked.filter.trim() !== '';
    return {
      parentPath: listing.parent_path,
      items: sortFiles(listing.items, sortKey, sortDir),
      truncation: total > listing.items.length ? { total, isSearch } : null,
    };
  }

  /** Shows no spinner, keeps the selection, and changes nothing when it fails. */
  async #refreshListing(path: string): Promise<void> {
    const isCurrent = this.#listings.begin();
    const { query } = this.#now;
    const listing = await this.#link.channel?.listRemote(path, query).catch(() => null);
    if (listing && isCurrent()) this.#change(this.#contentOf(listing, query));
  }
}

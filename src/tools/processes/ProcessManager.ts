// The processes and services of the remote computer as it last told them, and what was asked of it.
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { ServiceStartupChange } from '#/webrtc/channels/ProcMgrViewerChannel';
import type {
  ProcessEntry,
  ServiceAction,
  ServiceEntry,
  ServiceStartupMode,
} from '#/webrtc/channels/processesAndServices';
import {
  isAnswered,
  type PendingChange,
  startTypeFromStartupMode,
  startupAttentesRestantes,
} from './processRules';

export type Tab = 'procs' | 'svcs';

/** Something that the host confirmed it has done. */
export type ProcMgrAction = { action: string; target: string; ts: number };

/** Something to be done, once its card is confirmed. */
export type Change =
  | { kind: 'kill'; process: ProcessEntry }
  | { kind: 'service'; service: ServiceEntry; action: ServiceAction }
  | { kind: 'startup'; service: ServiceEntry; mode: ServiceStartupMode };

export type Listed<Entry> = { list: Entry[]; loading: boolean; error: string | null };

type Known = {
  procs: Listed<ProcessEntry>;
  svcs: Listed<ServiceEntry>;
  startupEditable: boolean;
  pending: Record<string, PendingChange>;
  banner: string | null;
};

type OnDone = (action: ProcMgrAction, startup?: ServiceStartupChange) => void;

const REFRESH_MS = 5000;
const BANNER_MS = 6000;
const VIEWER_ID = 'viewer';

const REQUEST_OF = { kill: 'kill', service: 'svc', startup: 'svc_startup' } as const;

/** Its name in the host's lists. */
const nameOf = (change: Change) =>
  change.kind === 'kill' ? String(change.process.pid) : change.service.name;

const listed = <Entry>(list: Entry[]): Listed<Entry> => ({ list, loading: false, error: null });

export class ProcessManager {
  readonly known = new Store<Known>({
    procs: listed([]),
    svcs: listed([]),
    startupEditable: false,
    pending: {},
    banner: null,
  });
  readonly #refresh = new Timer();
  readonly #banner = new Timer();
  /** What the host hasn't confirmed yet. It may do so over a later connection. */
  readonly #asked: Change[] = [];
  #client: BorrowedClient | null = null;
  #watched: Tab | null = null;
  #isOpen = false;

  /** Hears the host until it is told to stop, also while nobody looks: what was done must be recorded. */
  attach(client: BorrowedClient, onDone: OnDone): () => void {
    this.#client = client;
    const stops = [
      client.onProcessList.listen((list) => this.#set({ procs: listed(list) })),
      client.onServiceList.listen((list, { startupEditable }) => {
        const pending = startupAttentesRestantes(this.known.get().pending, Date.now());
        this.#set({ svcs: listed(list), startupEditable, pending });
      }),
      client.onProcMgrOk.listen((action, named, startup) => {
        // What nobody asked for is no deed of the technician's, whatever the host says.
        const asked = this.#asked.filter(
          (one) =>
            REQUEST_OF[one.kind] === action &&
            (one.kind !== 'startup' || !startup || one.mode === startup.startup),
        );
        // Hosts needn't name what it was about, nor in the words of their lists.
        const change = asked.find((one) => nameOf(one) === named) ?? asked.at(-1);
        if (!change) return;
        this.#asked.splice(this.#asked.indexOf(change), 1);
        const isProcess = change.kind === 'kill' && change.process.name === named;
        const target = isProcess ? named : nameOf(change);
        onDone({ action, target, ts: Date.now() }, startup);
        this.#settle(action, target);
        if (startup) this.#startupChanged(target, startup);
        if (this.#watched) this.#ask(action === 'kill' ? 'procs' : 'svcs');
      }),
      client.onProcMgrError.listen((request, message) => this.#failed(request, message)),
      client.onToolChannelOpen.listen((channel) => {
        if (channel !== 'procs') return;
        // The computer may have restarted, and given the same numbers to other programs.
        this.#set({ procs: listed([]) });
        if (this.#watched) this.refresh(this.#watched);
      }),
    ];
    return () => {
      for (const stop of stops) stop();
      this.#client = null;
    };
  }

  /** Keeps one list fresh until it is told to stop. */
  watch(tab: Tab): () => void {
    this.#watched = tab;
    this.refresh(tab);
    this.#refresh.repeat(REFRESH_MS, () => this.refresh(tab));
    return () => {
      this.#refresh.stop();
      this.#watched = null;
    };
  }

  refresh(tab: Tab): void {
    this.#mark(tab, { loading: true });
    this.#ask(tab);
  }

  carryOut(change: Change): void {
    this.#asked.push(change);
    switch (change.kind) {
      case 'kill':
        this.#client?.killProcess(change.process.pid, VIEWER_ID);
        break;
      case 'service': {
        const { service, action } = change;
        const isSent = this.#client?.svcAction(service.name, action, VIEWER_ID);
        if (isSent) this.#await(service, { action, depuisMs: Date.now() });
        break;
      }
      case 'startup': {
        const { service, mode } = change;
        const isSent = this.#client?.serviceStartup(service.name, mode);
        if (isSent) this.#await(service, { startup: mode, depuisMs: Date.now() });
      }
    }
  }

  forgetPending(): void {
    this.#set({ pending: {} });
  }

  showBanner(banner: string): void {
    this.#set({ banner });
    if (this.#isOpen) this.#countBanner();
  }

  /** A failure that comes while the sheet is closed waits for whoever opens it. Gives what closes it. */
  open(): () => void {
    this.#isOpen = true;
    this.#countBanner();
    return () => {
      this.#isOpen = false;
      this.#banner.stop();
    };
  }

  #countBanner(): void {
    this.#banner.start(BANNER_MS, () => this.#set({ banner: null }));
  }

  #await({ name }: ServiceEntry, change: PendingChange): void {
    this.#set({ pending: { ...this.known.get().pending, [name]: change } });
  }

  /** Without a target, whatever was asked for in this way. */
  #settle(request: string, target?: string): void {
    const waiting = Object.entries(this.known.get().pending).filter(
      ([name, change]) => !isAnswered(change, request) || (target !== undefined && name !== target),
    );
    this.#set({ pending: Object.fromEntries(waiting) });
  }

  #ask(tab: Tab): void {
    if (tab === 'procs') this.#client?.requestProcs();
    else this.#client?.requestSvcs();
  }

  #startupChanged(name: string, { startup }: ServiceStartupChange): void {
    const { svcs } = this.known.get();
    const startType = startTypeFromStartupMode(startup);
    const list = svcs.list.map((service) =>
      service.name === name ? { ...service, startType } : service,
    );
    this.#set({ svcs: { ...svcs, list } });
  }

  #failed(request: string, error: string): void {
    if (request === 'list_procs' || request === 'list_svcs') {
      this.#mark(request === 'list_procs' ? 'procs' : 'svcs', { loading: false, error });
      return;
    }
    this.#settle(request);
    this.showBanner(error);
  }

  #mark(tab: Tab, marks: { loading: boolean; error?: string }): void {
    this.#set({ [tab]: { ...this.known.get()[tab], ...marks } });
  }

  #set(change: Partial<Known>): void {
    this.known.set({ ...this.known.get(), ...change });
  }
}

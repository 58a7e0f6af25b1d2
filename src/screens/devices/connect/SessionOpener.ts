// Where the device list's ways into a session end: hands the app what it opens the session screen with.
// Holds what the connect panel shows, so that typing there draws the panel alone.
import { accountLife } from '#/api/accountLife';
import { getApiToken } from '#/api/apiClient';
import type { MachineRecord } from '#/api/machines';
import { Epoch } from '#/common/Epoch';
import { Store } from '#/common/Store';
import type { SessionRouteParams } from '#/session/ground/SessionRouteParams';
import { type ConnectForm, EMPTY_FORM } from './connectForm';

/** The machine that a user tried to reach last, connected or not: the next try begins with its ID. */
const tried = new WeakMap<AbortSignal, string>();

export type OnConnect = (params: SessionRouteParams) => void;

/** What the device list knows at this moment. */
export type Surroundings = {
  machines: readonly MachineRecord[];
  /** This device's own client ID, once it is known. */
  ownId: string | null;
  onConnect: OnConnect;
};

type Session = {
  hostId: string;
  hostName?: string;
  toolsOnly: boolean;
  token?: { kind: 'guest' | 'unattended'; value: string };
};

type Answer<Reply> = { reply: Reply } | { error: Error };

export class SessionOpener {
  readonly form: Store<ConnectForm>;
  readonly #checks = new Epoch();
  readonly #life = new AbortController();
  #around: Surroundings;

  constructor(around: Surroundings, lastHostId = '') {
    this.#around = around;
    const hostId = tried.get(accountLife()) ?? lastHostId;
    this.form = new Store({ ...EMPTY_FORM, hostId });
  }

  get around(): Surroundings {
    return this.#around;
  }

  /** Takes note of what the list knows now. */
  look(around: Surroundings): void {
    this.#around = around;
  }

  readonly change = (change: Partial<ConnectForm>): void => {
    this.form.set({ ...this.form.get(), ...change });
  };

  /** Shows why what a field holds was refused, unless that field was closed meanwhile. */
  refuse(field: 'guest' | 'unattended', error: string): void {
    if (this.form.get().open === field) this.change({ error });
  }

  /** Asks the service about a password or a code. Gives null when the answer came too late: the list
   * has closed, or another road has opened a session. */
  async check<Reply>(ask: () => Promise<Reply>): Promise<Answer<Reply> | null> {
    const current = this.#checks.begin();
    this.change({ busy: true, error: null });
    const answer = await ask().then(
      (reply) => ({ reply }),
      (error) => ({ error: error instanceof Error ? error : new Error(String(error)) }),
    );
    if (!current()) return null;
    this.change({ busy: false });
    return answer;
  }

  /** The test for "nothing has happened since that a late decision could disturb". */
  watch(): () => boolean {
    return this.#checks.watch();
  }

  open({ hostId, hostName, toolsOnly, token }: Session): void {
    const jwtToken = getApiToken();
    if (!jwtToken) return;
    this.#checks.end();
    this.change({ busy: false });
    if (hostName !== undefined) tried.set(accountLife(), hostId);
    this.around.onConnect({
      hostId,
      hostName,
      jwtToken,
      connectToken: token?.value,
      tokenKind: token?.kind,
      toolsOnly,
    });
  }

  /** Aborted when the list closes. */
  get life(): AbortSignal {
    return this.#life.signal;
  }

  /** The list has closed. */
  close(): void {
    this.#checks.end();
    this.#life.abort();
  }
}

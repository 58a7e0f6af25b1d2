// Everything that the service knows, in memory. Tests read and change it as they like.
import { Habits } from '../Habits.ts';
import type { Identity } from '../identity.ts';
import { Attempts } from './Attempts.ts';
import { Clock, MINUTE } from './Clock.ts';
import { Mailbox } from './Mailbox.ts';
import type * as Records from './records.ts';
import { Tickets } from './Tickets.ts';
import { Tokens } from './Tokens.ts';

/** What the signalling server knows and does for the service. */
type Signalling = {
  isControlled: (clientId: string) => boolean;
  /** Tells whoever is connected under such an identity that it was signed out. */
  revoke: (matches: (identity: Identity) => boolean) => void;
};

export class World {
  /** Where the app and its web pages are served. */
  readonly url: string;
  readonly habits: Habits;
  readonly clock = new Clock();
  readonly mail = new Mailbox();
  readonly tokens = new Tokens(this.clock);
  readonly tickets = new Tickets(this.clock);
  readonly attempts = new Attempts(this.clock);

  signalling: Signalling = { isControlled: () => false, revoke: () => undefined };

  /** How long a new access token is good for. */
  accessTokenMs = 15 * MINUTE;

  /** How many questions a day the support assistant takes from one account. */
  supportQuota = 30;

  accounts: Records.Account[] = [];
  logins: Records.Login[] = [];
  machines: Records.Machine[] = [];
  stationCodes: Records.StationCode[] = [];
  guestSessions: Records.GuestSession[] = [];
  organizations: Records.Organization[] = [];
  contacts: Records.Contact[] = [];
  interventions: Records.Intervention[] = [];
  remoteSessions: Records.RemoteSession[] = [];
  pushDevices: Records.PushDevice[] = [];
  /** The notifications handed to the push relay, oldest first. */
  pushes: { token: string; data: { kind: 'connection_request' | 'auth_check' } }[] = [];
  releases: Records.Release[] = [];
  audit: Records.AuditReport[] = [];
  /** By file name, in lower case. */
  forbiddenInstallers = ['free-games.exe'];

  constructor(url: string, habits = new Habits()) {
    this.url = url;
    this.habits = habits;
  }

  accountOf(email: string): Records.Account | null {
    const wanted = email.trim().toLowerCase();
    return this.accounts.find((account) => account.email === wanted) ?? null;
  }

  machineOf(clientId: string): Records.Machine | null {
    return this.machines.find((machine) => machine.clientId === clientId) ?? null;
  }

  /** Drops what has run out. Everybody who looks something up does this first. */
  tidy(): void {
    const now = this.clock.now();
    const isAlive = ({ expiresAt }: { expiresAt: number }) => expiresAt > now;
    this.accounts = this.accounts.filter(({ deleteAfter }) => !deleteAfter || deleteAfter > now);
    const hasOwner = (id: string) => this.accounts.some((account) => account.id === id);
    this.machines = this.machines.filter(({ ownerId }) => hasOwner(ownerId));
    this.logins = this.logins.filter((login) => isAlive(login) && hasOwner(login.accountId));
    this.stationCodes = this.stationCodes.filter(isAlive);
    this.guestSessions = this.guestSessions.filter(isAlive);
  }
}

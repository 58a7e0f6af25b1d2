// Whom a token of the lab's service names, once it has been checked.
export type Identity =
  | { kind: 'account'; accountId: string; loginId: string; email: string }
  | {
      kind: 'technician';
      accountId: string;
      loginId: string;
      email: string;
      stationClientId: string;
    }
  /** A machine that answers for itself: a computer's agent, or an enrolled client station. */
  | { kind: 'machine'; clientId: string; ownerId: string }
  /** A phone that shares itself without an account, and whoever typed its code. */
  | { kind: 'guestHost'; clientId: string }
  | { kind: 'guest'; clientId: string }
  /** Whoever gave a machine's unattended password. */
  | { kind: 'unattended'; clientId: string; accountId: string };

/** Gives the identity of a token that is genuine and has not expired, or null. */
export type Identify = (token: string) => Identity | null;

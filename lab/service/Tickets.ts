// Secrets that open one thing once: the links in e-mails, and sign-ins that wait for a second factor.
import type { Clock } from './Clock.ts';
import { digest, makeSecret } from './secrets.ts';

type Purpose = 'sign-in' | 'second-factor' | 'reset-password' | 'verify-email';

type Ticket = { purpose: Purpose; accountId: string; email: string; expiresAt: number };

export class Tickets {
  readonly #clock: Clock;
  readonly #open = new Map<string, Ticket>();

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  issue(purpose: Purpose, account: { id: string; email: string }, lifetimeMs: number): string {
    const secret = makeSecret();
    const expiresAt = this.#clock.now() + lifetimeMs;
    this.#open.set(digest(secret), {
      purpose,
      accountId: account.id,
      email: account.email,
      expiresAt,
    });
    return secret;
  }

  look(secret: string, purpose: Purpose): Ticket | null {
    const ticket = this.#open.get(digest(secret));
    const isGood = ticket?.purpose === purpose && ticket.expiresAt > this.#clock.now();
    return isGood ? ticket : null;
  }

  /** Gives what the ticket opens, once. */
  use(secret: string, purpose: Purpose): Ticket | null {
    const ticket = this.look(secret, purpose);
    if (ticket) this.#open.delete(digest(secret));
    return ticket;
  }
}

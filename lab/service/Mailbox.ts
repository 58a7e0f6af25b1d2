// The e-mails that the service "sends". They stay here, for the lab's mail page and for tests.
import { Arrivals } from '../Arrivals.ts';

type Mail = {
  to: string;
  subject: string;
  text: string;
  /** What its button opens, and what the button says. */
  link: string | null;
  action: string | null;
  at: number;
};

type Letter = Pick<Mail, 'to' | 'subject' | 'text'> & Partial<Pick<Mail, 'link' | 'action'>>;

export const isAddress = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export class Mailbox {
  /** Newest first. */
  readonly all: Mail[] = [];
  readonly #arrivals = new Arrivals();

  send({ link = null, action = null, ...letter }: Letter): void {
    this.all.unshift({ ...letter, link, action, at: Date.now() });
    this.#arrivals.announce();
  }

  latest(to: string, subject = ''): Mail | null {
    return this.all.find((mail) => mail.to === to && mail.subject.includes(subject)) ?? null;
  }

  /** The latest mail to an address whose subject holds these words, as soon as there is one. */
  waitFor(to: string, subject = ''): Promise<Mail> {
    return this.#arrivals.until(
      () => this.latest(to, subject),
      () => `No mail "${subject}" to ${to} came.`,
    );
  }
}

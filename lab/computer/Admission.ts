// Who is let in: some viewers without a word, others when the person at the computer agrees.
import type { ComputerOptions } from './options.ts';
import type { ConnectionRequest } from './SignallingLink.ts';

const PATIENCE_MS = 30_000;

export type Answer = 'accepted' | 'declined' | 'timeout';

type Asking = { answer: (answer: Answer) => void; timer: NodeJS.Timeout };

/** Whether nobody needs to be asked. */
export function entersFreely(
  { unattended, guest }: ConnectionRequest,
  { autoAccept }: ComputerOptions,
  returning: boolean,
): boolean {
  return unattended || guest || autoAccept || returning;
}

export class Admission {
  readonly #options: ComputerOptions;
  readonly #asking = new Map<string, Asking>();

  constructor(options: ComputerOptions) {
    this.#options = options;
  }

  /** Viewers who wait for the person at the computer. */
  get waiting(): string[] {
    return [...this.#asking.keys()];
  }

  /** An earlier question of the same viewer is never answered: this one stands in its place. */
  ask({ viewerId }: ConnectionRequest): Promise<Answer> {
    const { consent, consentAfterMs } = this.#options;
    this.withdraw(viewerId);
    return new Promise((answer) => {
      const [reply, after] =
        consent === 'wait'
          ? (['timeout', PATIENCE_MS] as const)
          : ([consent === 'accept' ? 'accepted' : 'declined', consentAfterMs] as const);
      const timer = setTimeout(() => this.decide(reply, viewerId), after);
      this.#asking.set(viewerId, { answer, timer });
    });
  }

  /** Answers the named viewer, or everybody who waits. */
  decide(answer: Answer, only?: string): void {
    for (const asking of this.#take(only)) asking.answer(answer);
  }

  /** The named viewer, or everybody who waits, is gone: nobody is left to answer. */
  withdraw(only?: string): void {
    this.#take(only);
  }

  #take(only?: string): Asking[] {
    return [...this.#asking].flatMap(([viewerId, asking]) => {
      if (only !== undefined && only !== viewerId) return [];
      clearTimeout(asking.timer);
      this.#asking.delete(viewerId);
      return [asking];
    });
  }
}

// Starts a computer of the lab in a process of its own, and holds it in its hands.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import type { Command, Order, Place, Received, Reply, Sight } from './control.ts';
import type { ComputerOptions } from './options.ts';

const OFF = 'The computer is off.';

export type Seen = Sight & {
  /** Everything that viewers have sent since the start, in order. */
  received: readonly Received[];
};

export class RunningComputer {
  readonly clientId: string;
  readonly #process: ChildProcess;
  readonly #waiting = new Map<number, (reply: Reply) => void>();
  readonly #received: Received[] = [];
  #count = 0;
  #stopped = false;

  constructor(clientId: string) {
    this.clientId = clientId;
    this.#process = fork(new URL('./main.ts', import.meta.url), { execArgv: [] });
    this.#process.on('message', (reply: Reply) => this.#waiting.get(reply.id)?.(reply));
    this.#process.on('exit', (code, signal) => {
      if (!this.#stopped) console.error(`The lab's computer broke down (${signal ?? code}).`);
      for (const [id, settle] of this.#waiting) settle({ id, error: OFF });
    });
  }

  /** What is on the screen and inside now. */
  look(): Promise<Seen> {
    return this.order({ name: 'look' });
  }

  change(options: Partial<ComputerOptions>): Promise<Seen> {
    return this.order({ name: 'change', options });
  }

  /** Resolves when the order has been carried out, a restart for instance when it is back. */
  order(order: Order): Promise<Seen> {
    this.#count += 1;
    return this.#ask({ id: this.#count, ...order });
  }

  start(place: Place, options: Partial<ComputerOptions>): Promise<Seen> {
    return this.#ask({ id: 0, name: 'start', place, options });
  }

  /** From one moment to the next it says and hears nothing, as when a cable is pulled. */
  freeze(): void {
    this.#process.kill('SIGSTOP');
  }

  thaw(): void {
    this.#process.kill('SIGCONT');
  }

  /** Switches the computer off for good. */
  async stop(): Promise<void> {
    this.#stopped = true;
    if (this.#process.exitCode !== null || this.#process.signalCode !== null) return;
    const gone = once(this.#process, 'exit');
    this.#process.kill('SIGKILL');
    await gone;
  }

  async #ask(command: Command): Promise<Seen> {
    if (!this.#process.connected) throw new Error(OFF);
    const reply = await new Promise<Reply>((settle) => {
      this.#waiting.set(command.id, settle);
      this.#process.send(command);
    });
    this.#waiting.delete(command.id);
    if ('error' in reply) throw new Error(reply.error);
    this.#received.push(...reply.received);
    return { ...reply.sight, received: this.#received };
  }
}

/** The computer is online when the promise resolves. */
export async function startComputer(
  place: Place,
  options: Partial<ComputerOptions> = {},
): Promise<RunningComputer> {
  const computer = new RunningComputer(place.clientId);
  try {
    await computer.start(place, options);
  } catch (error) {
    await computer.stop();
    throw error;
  }
  return computer;
}

// Starts a computer of the lab in a process of its own, and holds it in its hands.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import type { Command, FileFacts, Order, Received, Reply, Sight } from './control.ts';
import type { ComputerOptions } from './options.ts';
import type { Place } from './SignallingLink.ts';

export type Seen = Sight & {
  /** Everything that viewers have sent since the start, in order. */
  received: readonly Received[];
  /** What "examineFile" found. */
  file: FileFacts | null;
};

const OFF = 'The computer is off.';
/** Every journey starts a computer, and every viewer a process of it: they needn't all compile. */
const NODE_COMPILE_CACHE = fileURLToPath(new URL('../../dist/compiled', import.meta.url));

export class RunningComputer {
  readonly clientId: string;
  /** Resolves when the service knows the computer. */
  readonly started: Promise<Seen>;
  readonly #process = fork(new URL('./main.ts', import.meta.url), {
    execArgv: [],
    env: { ...process.env, NODE_COMPILE_CACHE },
  });
  readonly #questions = new Map<number, (reply: Reply) => void>();
  readonly #received: Received[] = [];
  #count = 0;
  #isOff = false;

  constructor(place: Place, options: Partial<ComputerOptions>) {
    this.clientId = place.clientId;
    this.#process.on('message', (reply: Reply) => this.#questions.get(reply.id)?.(reply));
    this.#process.on('exit', (code, signal) => {
      if (!this.#isOff) console.warn(`The lab's computer broke down (${signal ?? code}).`);
      this.#isOff = true;
      for (const [id, settle] of this.#questions) settle({ id, error: OFF });
    });
    this.started = this.#ask({ id: 0, name: 'start', place, options });
  }

  /** What is on the screen and inside now. */
  look(): Promise<Seen> {
    return this.order({ name: 'look' });
  }

  change(options: Partial<ComputerOptions>): Promise<Seen> {
    return this.order({ name: 'change', options });
  }

  /** The size and SHA-256 of a file on its disk; null when there is none. */
  async file(path: string): Promise<FileFacts | null> {
    return (await this.order({ name: 'examineFile', path })).file;
  }

  /** Resolves when the order has been carried out, a restart for instance when it is back. */
  order(order: Order): Promise<Seen> {
    this.#count += 1;
    return this.#ask({ id: this.#count, ...order });
  }

  /** Switches the computer off for good. */
  async stop(): Promise<void> {
    if (this.#isOff) return;
    this.#isOff = true;
    const gone = once(this.#process, 'exit');
    this.#process.kill('SIGKILL');
    await gone;
  }

  async #ask(command: Command): Promise<Seen> {
    if (this.#isOff) throw new Error(OFF);
    const reply = await new Promise<Reply>((settle) => {
      this.#questions.set(command.id, settle);
      // That nobody was there to take it shows when the process ends.
      this.#process.send(command, () => {});
    });
    this.#questions.delete(command.id);
    if ('error' in reply) throw new Error(reply.error);
    for (const message of reply.received) this.#received.push(message);
    return { ...reply.sight, received: this.#received, file: reply.file };
  }
}

/** The computer is online when the promise resolves. */
export async function startComputer(
  place: Place,
  options: Partial<ComputerOptions> = {},
): Promise<RunningComputer> {
  const computer = new RunningComputer(place, options);
  try {
    await computer.started;
  } catch (error) {
    await computer.stop();
    throw error;
  }
  return computer;
}

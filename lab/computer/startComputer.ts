// Starts a computer of the lab in a process of its own, and holds it in its hands.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import type { Order, Received, Reply, Sight } from './control.ts';
import type { ComputerAddress, ComputerOptions } from './options.ts';

export class RunningComputer {
  readonly clientId: string;
  readonly #process: ChildProcess;
  readonly #waiting = new Map<number, (reply: Reply) => void>();
  readonly #received: Received[] = [];
  #count = 0;

  constructor(clientId: string) {
    this.clientId = clientId;
    this.#process = fork(new URL('./main.ts', import.meta.url), { execArgv: [] });
    this.#process.on('message', (reply: Reply) => this.#waiting.get(reply.id)?.(reply));
    this.#process.on('exit', () => {
      for (const [id, settle] of this.#waiting) settle({ id, error: 'The computer is off.' });
    });
  }

  /** What is on the screen now, and everything that viewers have sent since the start, in order. */
  look(): Promise<Sight & { received: readonly Received[] }> {
    return this.order({ name: 'look' });
  }

  async change(options: Partial<ComputerOptions>): Promise<void> {
    await this.order({ name: 'change', options });
  }

  async order(order: Order): Promise<Sight & { received: readonly Received[] }> {
    this.#count += 1;
    const id = this.#count;
    const reply = await new Promise<Reply>((settle) => {
      this.#waiting.set(id, settle);
      this.#process.send({ id, ...order });
    });
    this.#waiting.delete(id);
    if ('error' in reply) throw new Error(reply.error);
    this.#received.push(...reply.received);
    return { ...reply.sight, received: this.#received };
  }

  /** Switches the computer off for good. */
  async stop(): Promise<void> {
    if (this.#process.exitCode !== null || this.#process.signalCode !== null) return;
    const gone = once(this.#process, 'exit');
    this.#process.kill('SIGKILL');
    await gone;
  }
}

/** The computer is online when the promise resolves. */
export async function startComputer(
  address: ComputerAddress,
  options: Partial<ComputerOptions> = {},
): Promise<RunningComputer> {
  const computer = new RunningComputer(address.clientId);
  try {
    await computer.order({ name: 'start', address, options });
  } catch (error) {
    await computer.stop();
    throw error;
  }
  return computer;
}

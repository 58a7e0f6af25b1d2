// Starts a computer of the lab in a process of its own, and holds it in its hands.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import type { Command, FileFacts, Order, Place, Received, Reply, Sight } from './control.ts';
import type { ComputerOptions } from './options.ts';

export type Seen = Sight & {
  /** Everything that viewers have sent since the start, in order. */
  received: readonly Received[];
  /** What "examineFile" found. */
  file: FileFacts | null;
};

const OFF = 'The computer is off.';

interface Question {
  command: Command;
  settle: (reply: Reply) => void;
}

export class RunningComputer {
  readonly #place: Place;
  readonly #options: Partial<ComputerOptions>;
  readonly #questions = new Map<number, Question>();
  readonly #received: Received[] = [];
  #process: ChildProcess;
  #count = 0;
  #state: 'starting' | 'on' | 'off' = 'starting';

  constructor(place: Place, options: Partial<ComputerOptions>) {
    this.#place = place;
    this.#options = { ...options };
    this.#process = this.#launch();
  }

  get clientId(): string {
    return this.#place.clientId;
  }

  async start(): Promise<void> {
    const place = this.#place;
    await this.#ask({ id: 0, name: 'start', place, options: this.#options });
    this.#state = 'on';
  }

  /** What is on the screen and inside now. */
  look(): Promise<Seen> {
    return this.order({ name: 'look' });
  }

  change(options: Partial<ComputerOptions>): Promise<Seen> {
    Object.assign(this.#options, options);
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

  /** From one moment to the next it says and hears nothing, as when a cable is pulled. */
  freeze(): void {
    this.#process.kill('SIGSTOP');
  }

  thaw(): void {
    this.#process.kill('SIGCONT');
  }

  /** Switches the computer off for good. */
  async stop(): Promise<void> {
    this.#state = 'off';
    if (this.#process.exitCode !== null || this.#process.signalCode !== null) return;
    const gone = once(this.#process, 'exit');
    this.#process.kill('SIGKILL');
    await gone;
  }

  #launch(): ChildProcess {
    const child = fork(new URL('./main.ts', import.meta.url), { execArgv: [] });
    child.on('message', (reply: Reply) => this.#questions.get(reply.id)?.settle(reply));
    child.on('exit', (code, signal) => this.#fall(signal ?? String(code)));
    return child;
  }

  #fall(reason: string): void {
    if (this.#state !== 'off') console.warn(`The lab's computer broke down (${reason}).`);
    if (this.#state === 'on' && reason === 'SIGSEGV') this.#revive();
    else this.#giveUp();
  }

  /**
   * The WebRTC library may fall over when a viewer closes a channel in the very moment in which the
   * computer speaks on it. The computer then comes back as after a power cut.
   */
  async #revive(): Promise<void> {
    this.#state = 'starting';
    const unanswered = [...this.#questions.values()];
    this.#process = this.#launch();
    try {
      await this.start();
      for (const { command } of unanswered) this.#send(command);
    } catch {
      this.#giveUp();
    }
  }

  #giveUp(): void {
    this.#state = 'off';
    for (const [id, { settle }] of this.#questions) settle({ id, error: OFF });
  }

  #send(command: Command): void {
    // That nobody was there to take it shows when the process ends.
    this.#process.send(command, () => {});
  }

  async #ask(command: Command): Promise<Seen> {
    const { id } = command;
    const reply = await new Promise<Reply>((settle) => {
      if (this.#state === 'off') settle({ id, error: OFF });
      else {
        this.#questions.set(id, { command, settle });
        this.#send(command);
      }
    });
    this.#questions.delete(id);
    if ('error' in reply) throw new Error(reply.error);
    this.#received.push(...reply.received);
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
    await computer.start();
  } catch (error) {
    await computer.stop();
    throw error;
  }
  return computer;
}

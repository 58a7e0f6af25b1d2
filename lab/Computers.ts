// The computers that the service shows online. Each is started when somebody first asks for it, so
// that a lab pays only for those that are used.
import type { ComputerOptions } from './computer/options.ts';
import { type RunningComputer, startComputer } from './computer/startComputer.ts';
import type { Habits } from './Habits.ts';
import { DAY } from './service/Clock.ts';
import { machineToken } from './service/stations.ts';
import type { World } from './service/World.ts';

// A computer keeps the token that it starts with.
const TOKEN_MS = 365 * DAY;
/** Where a password lets people in, whoever comes without it waits for the person there. */
const GUARDED: Partial<ComputerOptions> = { autoAccept: false, consentAfterMs: 3000 };

export class Computers {
  readonly #world: World;
  readonly #habits: Habits;
  readonly #started = new Map<string, Promise<RunningComputer>>();
  #isStopped = false;

  constructor(world: World, habits: Habits) {
    this.#world = world;
    this.#habits = habits;
  }

  /** The computer with this ID, online by the time it is given for the first time. */
  get(clientId: string): Promise<RunningComputer> {
    const computer = this.#started.get(clientId) ?? this.#start(clientId);
    this.#started.set(clientId, computer);
    return computer;
  }

  /** Nothing for a device that is not shown online, or is no computer. */
  bringUp(clientId: string): Promise<unknown> | undefined {
    const machine = this.#world.machineOf(clientId);
    return machine?.isOnline && machine.platform === 'windows' ? this.get(clientId) : undefined;
  }

  async stop(): Promise<void> {
    this.#isStopped = true;
    await Promise.allSettled([...this.#started.values()].map(async (one) => (await one).stop()));
  }

  async #start(clientId: string): Promise<RunningComputer> {
    const world = this.#world;
    const machine = world.machineOf(clientId);
    if (!machine || this.#isStopped) throw new Error(`There is no computer ${clientId}.`);
    const place = {
      signalling: world.url,
      clientId,
      token: machineToken(world, machine, TOKEN_MS),
    };
    return startComputer(place, {
      seed: this.#habits.seed,
      statisticsEveryMs: this.#habits.choose('statistics', [2000, 5000, 12_000]),
      answerAfterMs: this.#habits.delay('tools'),
      losesAnswer: this.#habits.isSparing ? 0 : this.#habits.choose('lost answers', [0, 0, 6]),
      ...(machine.unattendedHash && GUARDED),
    });
  }
}

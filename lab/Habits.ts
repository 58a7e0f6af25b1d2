// No two services are alike, and no two computers. Where nothing says how a thing is done, each has
// habits of its own: one numbers its records, one leaves out what is empty, one refuses everything
// twice. A lab's seed decides on its habits, and the same seed gives the same ones again, in whatever
// order things happen. The app must live with them all.
import { createHash } from 'node:crypto';
import { asObject } from '../src/common/json.ts';

const SPARING_MS = 1500;
/** How long this world may take over something. Models think for as long as they like. Some services ask
 * elsewhere for a relay, and no session waits for that. */
const DELAYS_MS = {
  'a relay': [0, 0, 0, 0, 0, 9000],
  thinking: [0, 1000, 6000, 20_000],
  tools: [300, 1000, 5000, 20_000],
} as const;

export class Habits {
  readonly seed: string;
  /** Spares whoever waits for it the worst: a journey that isn't about slow answers must not be slow. */
  readonly isSparing: boolean;

  /** Without a seed there are none: everything is done in the first way. */
  constructor(seed = '', isSparing = false) {
    this.seed = seed;
    this.isSparing = isSparing;
  }

  /** The way in which this world does something, of all those that are open to it. */
  choose<const Ways extends readonly [unknown, ...unknown[]]>(
    something: string,
    ways: Ways,
  ): Ways[number] {
    const digest = createHash('sha256').update(`${this.seed}: ${something}`).digest();
    return ways[this.seed === '' ? 0 : digest.readUInt32LE() % ways.length];
  }

  /** How long something takes here, in milliseconds. */
  delay(something: keyof typeof DELAYS_MS): number {
    const usual = this.choose(something, DELAYS_MS[something]);
    const isWaitedFor = something !== 'a relay';
    return this.isSparing && isWaitedFor ? Math.min(usual, SPARING_MS) : usual;
  }

  /** Goes with JSON.stringify. What is empty is null or missing, and records hold more than is read. */
  readonly inJson = (name: string, value: unknown): unknown => {
    const record = asObject(value);
    if (record) return { ...record, ...this.choose('more in a record', [{}, { revision: 3 }]) };
    return value ?? this.choose(`an empty ${name}`, [value, null, undefined]);
  };
}

// What a browser lacks has a stand-in. Whoever tries or tests the app holds them all in
// `window.tresolva`: it tells each one to be absent, to refuse or to fail, and reads what was asked.

type Mood = 'works' | 'absent' | 'refuses' | 'fails';

class StandIn {
  mood: Mood = 'works';
  /** How many more uses fail before the stand-in works again; without a number, all do. */
  failures: number | null = null;
  readonly calls: string[] = [];

  /** Records a use; throws when the stand-in was told to fail. */
  use(call: string): void {
    this.calls.push(call);
    if (this.mood !== 'fails') return;
    if (this.failures !== null) {
      this.failures -= 1;
      if (this.failures <= 0) {
        this.failures = null;
        this.mood = 'works';
      }
    }
    throw new Error(`stand-in failure: ${call}`);
  }

  /** Records a use as `use` does, and gives whether the stand-in is willing. */
  obeys(call: string): boolean {
    this.use(call);
    return this.mood !== 'refuses';
  }
}

type Hands = {
  /** Set by the lab in the page that it serves. */
  lab?: true;
  /** Moods wanted from the first use on, by stand-in name. */
  moods?: Record<string, { mood: Mood; failures?: number }>;
  standIns: Record<string, StandIn>;
  /** Functions by which a person or a test plays the device: a push, a link, a key. */
  play: Record<string, (...values: never[]) => void>;
};

declare global {
  interface Window {
    tresolva?: Partial<Hands>;
  }
}

function hands(): Hands {
  const found = window.tresolva ?? {};
  window.tresolva = found;
  found.standIns ??= {};
  found.play ??= {};
  return found as Hands;
}

export function servedByLab(): boolean {
  return hands().lab === true;
}

export function standIn(name: string): StandIn {
  const all = hands();
  const existing = all.standIns[name];
  if (existing) return existing;
  const made = new StandIn();
  const wanted = all.moods?.[name];
  if (wanted) {
    made.mood = wanted.mood;
    made.failures = wanted.failures ?? null;
  }
  all.standIns[name] = made;
  return made;
}

/** Offers a function to whoever plays the device from outside the app. */
export function offerPlay(name: string, act: (...values: never[]) => void): void {
  hands().play[name] = act;
}

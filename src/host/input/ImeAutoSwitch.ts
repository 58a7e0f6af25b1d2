// A viewer types through the app's own keyboard, so that one is made the current keyboard while
// somebody controls the phone, and the user's comes back afterwards.
import { Epoch } from '#/common/Epoch';
import { RemoteControl } from '#/platform/input/RemoteControl';

type Situation = { autoSwitchEnabled: boolean; controllingViewers: number };

export function controllingViewerCount(connected: number, viewOnly: number): number {
  return Math.max(0, connected - viewOnly);
}

function decideImeAutoSwitch(
  switched: boolean,
  { autoSwitchEnabled, controllingViewers }: Situation,
): 'switch' | 'restore' | 'none' {
  const wanted = autoSwitchEnabled && controllingViewers > 0;
  if (wanted === switched) return 'none';
  return wanted ? 'switch' : 'restore';
}

export class ImeAutoSwitch {
  readonly #onFailed: (failed: boolean) => void;
  readonly #attempt = new Epoch();
  #switched = false;

  /** `onFailed` hears whether the last switch was refused. */
  constructor(onFailed: (failed: boolean) => void) {
    this.#onFailed = onFailed;
  }

  follow(situation: Situation): void {
    const decision = decideImeAutoSwitch(this.#switched, situation);
    if (decision === 'switch') void this.#switch();
    else if (decision === 'restore') this.reset();
  }

  /** Gives the user's keyboard back, also one that an earlier run of the app took. */
  reset(): void {
    this.#attempt.end();
    this.#switched = false;
    this.#onFailed(false);
    void RemoteControl.restorePreviousIme();
  }

  async #switch(): Promise<void> {
    const isCurrent = this.#attempt.begin();
    this.#switched = true;
    const switched = await RemoteControl.rememberAndSwitchToZqrIme();
    if (!isCurrent()) return;
    console.info(`[HOST] clavier Velmarin sélectionné automatiquement: ${switched}`);
    this.#switched = switched;
    this.#onFailed(!switched);
  }
}

// What every piece of a sharing run is given. A run's pieces are made for it and end with it, so a late
// answer of one run can't reach the next.

import type { HostValues } from '../ground/hostState';
import type { MultiViewerMobileHost } from './MultiViewerMobileHost';

export type RunContext = {
  host: MultiViewerMobileHost;
  /** Aborted as soon as the run begins to stop. */
  life: AbortSignal;
  values: () => HostValues;
  /** Tells the screens, which draw it in a moment; does nothing once the run has ended. */
  publish: (changes: Partial<HostValues>) => void;
};

/** How a wait gives up when its run was overtaken by a stop, a sign-out or another start. */
export class HostStartAbandoned extends Error {
  override readonly name = 'HostStartAbandoned';

  constructor() {
    super('partage arrêté pendant son démarrage');
  }
}

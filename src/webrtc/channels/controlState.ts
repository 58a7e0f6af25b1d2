// Whether a phone host can be controlled at the moment, as it last said. A computer never says.
import { asBoolean, asObject } from '#/common/json';

export type ControlStateMessage = {
  type: 'control_state';
  available: boolean;
  /** This phone can't be controlled at all, and there is nothing to switch on. */
  isForGood?: boolean | undefined;
};

export function parseControlState(value: unknown): boolean | null {
  const message = asObject(value);
  return message?.type === 'control_state' ? (asBoolean(message.available) ?? null) : null;
}

export function showControlUnavailableBanner(lastAvailable: boolean | null): boolean {
  return lastAvailable === false;
}

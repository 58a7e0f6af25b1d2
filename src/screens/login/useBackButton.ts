// The device's back button leads out of a step as the step's own way back does.
import { useEffect, useEffectEvent } from 'react';
import { onBackButton } from '#/platform/backButton';

/** Without a way back, the button leaves the app. */
export function useBackButton(goBack: (() => void) | null): void {
  const press = useEffectEvent(() => {
    goBack?.();
    return goBack !== null;
  });
  useEffect(() => onBackButton(() => press()), []);
}

// The device's back button does what the way back on the screen does.
import { useEffect, useEffectEvent } from 'react';
import { onBackButton } from '#/platform/window/backButton';

/** Null stands for no way back: the button is then for whoever showed before, or leaves the app. */
export function useBackButton(goBack: (() => void) | null): void {
  const press = useEffectEvent(() => {
    goBack?.();
    return goBack !== null;
  });
  useEffect(() => onBackButton(() => press()), []);
}

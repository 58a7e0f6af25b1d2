// At the remote computer's sign-in screen, tools that need an open session point to the banner that says
// so, instead of acting.
import { useState } from 'react';
import { AccessibilityInfo, Animated } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useHostFacts } from '../core/HostFacts';
import { preloginPulseSequence } from '../rules/banners';

export type PreloginGuard = {
  /** The banner's opacity. */
  pulse: Animated.Value;
  /** Whether a tool must not act now; asking draws the eye to the banner. */
  refuses: () => boolean;
};

export function usePreloginGuard(): PreloginGuard {
  const t = useTexts();
  const { preloginLocked } = useHostFacts();
  const [pulse] = useState(() => new Animated.Value(1));

  const refuses = () => {
    if (!preloginLocked) return false;
    pulse.stopAnimation();
    const steps = preloginPulseSequence().map((step) =>
      Animated.timing(pulse, { ...step, useNativeDriver: false }),
    );
    Animated.sequence(steps).start(() => pulse.setValue(1));
    AccessibilityInfo.announceForAccessibility(
      t('session.preloginViewOnly', { button: t('unlock.button') }),
    );
    return true;
  };
  return { pulse, refuses };
}

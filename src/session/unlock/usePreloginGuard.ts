// At the remote computer's sign-in screen, tools that need an open session point to the banner that says
// so, instead of acting.
import { useState } from 'react';
import { AccessibilityInfo, Animated } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useHostFacts } from '../ground/HostFacts';

const PRELOGIN_PULSE_LOW = 0.35;
const PRELOGIN_PULSE_STEP_MS = 130;

/** The opacities by which the sign-in banner answers a tool that needs an open session. */
function preloginPulseSequence(): { toValue: number; duration: number }[] {
  return [PRELOGIN_PULSE_LOW, 1, PRELOGIN_PULSE_LOW, 1].map((toValue) => ({
    toValue,
    duration: PRELOGIN_PULSE_STEP_MS,
  }));
}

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

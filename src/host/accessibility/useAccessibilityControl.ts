// Whether the accessibility service is on, and the way to it: the user reads what it does, accepts,
// and only then is sent to Android's settings.
import { useEffect, useReducer, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { onAppActiveChange } from '#/platform/device/appState';
import { RemoteControl } from '#/platform/input/RemoteControl';
import { writeSecure } from '#/platform/storage/secureStorage';

const A11Y_DISCLOSURE_CONSENT_KEY = 'zqr_a11y_disclosure_consent';
const A11Y_DISCLOSURE_TEXT_VERSION = 'a11y-disclosure-1';

type DisclosureState = 'idle' | 'asking' | 'declined';
type DisclosureEvent = 'request' | 'accept' | 'decline' | 'serviceEnabled';

export type AccessibilityControl = {
  available: boolean;
  enabled: boolean;
  disclosureVisible: boolean;
  declined: boolean;
  requestEnable: () => void;
  acceptDisclosure: () => void;
  declineDisclosure: () => void;
};

function nextDisclosureState(state: DisclosureState, event: DisclosureEvent): DisclosureState {
  switch (event) {
    case 'request':
      return 'asking';
    case 'accept':
      return 'idle';
    case 'decline':
      return state === 'idle' ? 'idle' : 'declined';
    case 'serviceEnabled':
      return state === 'asking' ? 'asking' : 'idle';
  }
}

/** The settings open whether or not the record can be stored. */
function recordDisclosureConsent(): void {
  const at = new Date().toISOString();
  const consent = { accepted: true, at, textVersion: A11Y_DISCLOSURE_TEXT_VERSION };
  writeSecure(A11Y_DISCLOSURE_CONSENT_KEY, JSON.stringify(consent)).catch(() => undefined);
}

export function useAccessibilityControl(): AccessibilityControl {
  const [enabled, setEnabled] = useState(false);
  const [disclosure, tell] = useReducer(nextDisclosureState, 'idle');

  useEffect(() => {
    if (!RemoteControl.isAvailable) return;
    const probes = new Epoch();
    const refresh = async () => {
      const isCurrent = probes.begin();
      const isOn = await RemoteControl.isServiceEnabled();
      if (!isCurrent()) return;
      setEnabled(isOn);
      if (isOn) tell('serviceEnabled');
    };
    void refresh();
    const stopWatching = onAppActiveChange((active) => active && refresh());
    return () => {
      probes.end();
      stopWatching();
    };
  }, []);

  return {
    available: RemoteControl.isAvailable,
    enabled,
    disclosureVisible: disclosure === 'asking',
    declined: disclosure === 'declined',
    requestEnable: () => tell('request'),
    declineDisclosure: () => tell('decline'),
    acceptDisclosure: () => {
      tell('accept');
      recordDisclosureConsent();
      RemoteControl.openAccessibilitySettings();
    },
  };
}

// Hides the remote device's screen from whoever stands in front of it.
import { useEffect, useEffectEvent } from 'react';
import { type TextKey, useTexts } from '#/i18n/i18n';
import type { BlackScreenError } from '#/webrtc/channels/hidMessages';
import { useSession } from '../ground/SessionContext';
import { useToldState } from '../ground/useToldState';

export type BlackScreen = {
  isOn: boolean;
  /** Why the device could not do it when it was asked last. */
  unavailable: BlackScreenError | null;
  toggle: () => void;
};

type Told = Pick<BlackScreen, 'isOn' | 'unavailable'>;

const NOT_ASKED: Told = { isOn: false, unavailable: null };

function blackScreenUnavailableKey(error: BlackScreenError | undefined): TextKey {
  switch (error) {
    case 'unsupported':
      return 'session.blackScreenUnavailableUnsupported';
    case 'denied':
      return 'session.blackScreenUnavailableDenied';
    default:
      return 'session.blackScreenUnavailable';
  }
}

export function useBlackScreen(): BlackScreen {
  const t = useTexts();
  const { client, hidOpen, showToast } = useSession();
  const [{ isOn, unavailable }, tell] = useToldState(hidOpen, NOT_ASKED);

  const explain = (error: BlackScreenError) =>
    showToast(t(blackScreenUnavailableKey(error)), 'problem');
  const hearError = useEffectEvent(explain);
  useEffect(() => {
    return client?.onBlackScreen.listen((on, error) => {
      tell((known) => ({ isOn: on, unavailable: error ?? (on ? null : known.unavailable) }));
      if (error) hearError(error);
    });
  }, [client, tell]);

  return {
    isOn,
    unavailable,
    toggle: () => {
      // What was denied can be allowed meanwhile: only the device knows, and it says so again.
      const canAsk = unavailable !== 'unsupported' && client?.sendBlackScreen(!isOn);
      if (!canAsk && unavailable) explain(unavailable);
    },
  };
}

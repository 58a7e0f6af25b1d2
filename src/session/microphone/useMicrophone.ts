// The microphone of one session screen.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Vibration } from 'react-native';
import { translate } from '#/i18n/i18n';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { MicMute } from '#/platform/sound/MicMute';
import { askForMicrophone } from '#/platform/sound/microphonePermission';
import { useSession } from '../ground/SessionContext';
import { MicrophoneSwitch } from './MicrophoneSwitch';

export type Microphone = {
  isOn: boolean;
  /** It went off by itself, and has not been off for long since the viewer is back. */
  wasCut: boolean;
  toggle: () => void;
};

const PULSE_MS = 10;
const CUT_NOTICE_MS = 10_000;

function createSwitch(): MicrophoneSwitch {
  return new MicrophoneSwitch({
    mute: MicMute.setMuted,
    isAppInFront: isAppActive,
    vibrate: () => Vibration.vibrate(PULSE_MS),
    askPermission: () =>
      askForMicrophone({
        title: translate('session.micPermTitle'),
        message: translate('session.micPermMsg'),
        buttonPositive: translate('common.ok'),
        buttonNegative: translate('common.cancel'),
      }),
  });
}

export function useMicrophone(): Microphone {
  const { client, status, showToast } = useSession();
  const [microphone] = useState(createSwitch);
  const isConnected = status === 'connected';
  const [isInFront, setInFront] = useState(isAppActive);
  const wasCut = useSyncExternalStore(microphone.wasCut.subscribe, microphone.wasCut.get);

  useEffect(() => {
    if (!isConnected) return;
    microphone.setSession(client);
    return () => microphone.setSession(null);
  }, [microphone, client, isConnected]);
  useEffect(
    () =>
      onAppActiveChange((active) => {
        setInFront(active);
        if (!active) microphone.silence();
      }),
    [microphone],
  );
  const isNoticed = wasCut && isConnected && isInFront;
  useEffect(() => {
    if (!isNoticed) return;
    const end = setTimeout(() => microphone.wasCut.set(false), CUT_NOTICE_MS);
    return () => clearTimeout(end);
  }, [microphone, isNoticed]);

  const toggle = async () => {
    const failure = await microphone.toggle();
    if (failure) showToast(translate(failure), 'problem');
  };
  return {
    isOn: useSyncExternalStore(microphone.isOn.subscribe, microphone.isOn.get),
    wasCut,
    toggle: () => void toggle(),
  };
}

// The microphone of one session screen.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Vibration } from 'react-native';
import { translate } from '#/i18n/i18n';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { MicMute } from '#/platform/sound/MicMute';
import { askForMicrophone } from '#/platform/sound/microphonePermission';
import { useSession } from '../ground/SessionContext';
import { MicrophoneSwitch } from './MicrophoneSwitch';

export type Microphone = { isOn: boolean; toggle: () => void };

const PULSE_MS = 10;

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

  useEffect(() => {
    if (!isConnected) return;
    microphone.setSession(client);
    return () => microphone.setSession(null);
  }, [microphone, client, isConnected]);
  useEffect(
    () => onAppActiveChange((active) => void (active || microphone.silence())),
    [microphone],
  );

  const toggle = async () => {
    const failure = await microphone.toggle();
    if (failure) showToast(translate(failure), 'problem');
  };
  return {
    isOn: useSyncExternalStore(microphone.isOn.subscribe, microphone.isOn.get),
    toggle: () => void toggle(),
  };
}

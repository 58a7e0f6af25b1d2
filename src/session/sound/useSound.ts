// The remote machine's sound, while the user's setting wants it.
import { useEffect, useState } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import { AudioPlayer } from './AudioPlayer';

export function useSound(client: WebRTCClient | null): void {
  const { audioEnabled } = useSettings().settings;
  const [player] = useState(() => new AudioPlayer());
  useEffect(() => client?.onAudioData((packet) => player.onPacket(packet)), [client, player]);
  useEffect(() => {
    player.setEnabled(audioEnabled);
    return () => player.setEnabled(false);
  }, [player, audioEnabled]);
}

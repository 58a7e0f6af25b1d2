// The remote machine's sound, while the user's setting wants it.
import { useEffect, useState } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { AudioPlayer } from './AudioPlayer';

export function useSound(client: BorrowedClient | null): void {
  const { audioEnabled } = useSettings().settings;
  const [player] = useState(() => new AudioPlayer());
  useEffect(
    () => client?.onAudioData.listen((packet) => player.onPacket(packet)),
    [client, player],
  );
  useEffect(() => {
    player.setEnabled(audioEnabled);
    return () => player.setEnabled(false);
  }, [player, audioEnabled]);
}

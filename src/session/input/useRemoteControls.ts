// Ties the viewer's controls to the client, the settings and the control channel.
import { useEffect, useState } from 'react';
import { onAppActiveChange } from '#/platform/device/appState';
import { useSettings } from '#/settings/SettingsProvider';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { together } from '#/webrtc/CallbackSlots';
import type { RemoteControls } from './RemoteControls';

/** Gives whether the control channel is open. */
export function useRemoteControls(
  controls: RemoteControls,
  client: BorrowedClient | null,
): boolean {
  const [hidOpen, setHidOpen] = useState(false);
  const { settings } = useSettings();

  useEffect(() => controls.setSettings(settings), [controls, settings]);
  useEffect(() => {
    controls.setClient(client);
    if (!client) return;
    return together(
      client.onHidChannelState.listen((open) => {
        controls.setOpen(open);
        setHidOpen(open);
      }),
      client.onStateChange.listen(({ status }) => controls.setStatus(status)),
    );
  }, [controls, client]);

  // Whoever comes back from another app has forgotten what was held down.
  useEffect(
    () => onAppActiveChange((active) => void (active || controls.releaseAll())),
    [controls],
  );

  return hidOpen;
}

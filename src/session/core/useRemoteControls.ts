// Ties the viewer's controls to the client, the settings and the control channel.
import { useEffect, useState } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import { RemoteControls } from './RemoteControls';

export function useRemoteControls(client: WebRTCClient | null): {
  controls: RemoteControls;
  hidOpen: boolean;
} {
  const [controls] = useState(() => new RemoteControls());
  const [hidOpen, setHidOpen] = useState(false);
  const { settings } = useSettings();

  useEffect(() => controls.setSettings(settings), [controls, settings]);
  useEffect(() => {
    controls.setClient(client);
    client?.onHidChannelState((open) => {
      controls.setOpen(open);
      setHidOpen(open);
    });
  }, [controls, client]);

  return { controls, hidOpen: hidOpen && client !== null };
}

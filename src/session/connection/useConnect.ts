// Asks the remote device for a session. It runs once every part of the screen listens.
import { useEffect, useEffectEvent } from 'react';
import { getFreshApiToken } from '#/api/apiClient';
import { SIGNALING_JWT, SIGNALING_URL } from '#/build/endpoints';
import { useSettings } from '#/settings/SettingsProvider';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import type { SessionRouteParams } from '../ground/SessionRouteParams';
import { classifyConnectionError, type SessionErrorKey } from './sessionEnd';

type Asking = Pick<WebRTCClient, 'connect' | 'requestConnection'>;

export function useConnect(
  client: Asking | null,
  params: SessionRouteParams,
  onFailed: (errorKey: SessionErrorKey) => void,
): void {
  const { settings } = useSettings();

  const connect = useEffectEvent(async (to: Asking, isCurrent: () => boolean) => {
    const { hostId, jwtToken, connectToken, tokenKind, toolsOnly } = params;
    // Asked at each attempt: while the phone slept, nobody renewed the token.
    const token = async () => (await getFreshApiToken()) ?? (jwtToken || SIGNALING_JWT || null);
    try {
      await to.connect(SIGNALING_URL, token);
      if (!isCurrent()) return;
      const { av1CodecEnabled } = settings;
      await to.requestConnection(hostId, connectToken, tokenKind, toolsOnly, av1CodecEnabled);
    } catch (error) {
      console.warn('[VIEWER] Connection failed:', error);
      if (isCurrent()) onFailed(classifyConnectionError(error));
    }
  });

  useEffect(() => {
    if (!client) return;
    let current = true;
    void connect(client, () => current);
    return () => {
      current = false;
    };
  }, [client]);
}

// In the background the session rests: what it would try there, the phone would cut off halfway.
import { useEffect } from 'react';
import { onAppActiveChange } from '#/platform/device/appState';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';

export function useAppLife(client: Pick<WebRTCClient, 'suspend' | 'resume'> | null): void {
  useEffect(() => {
    if (!client) return;
    return onAppActiveChange((active) => (active ? client.resume() : client.suspend()));
  }, [client]);
}

// Builds the session's client, and ends the session with the screen.
import { useEffect, useEffectEvent, useState } from 'react';
import { getFreshApiToken } from '#/api/apiClient';
import { getStableClientId, makeViewerClientId } from '#/api/clientId';
import { fetchTurnIceServers } from '#/api/iceServers';
import { API_URL } from '#/build/endpoints';
import { MicMute } from '#/platform/sound/MicMute';
import { WebRTCClient } from '#/webrtc/WebRTCClient';

type SessionClient = {
  /** Null until it is built. */
  client: WebRTCClient | null;
  viewerId: string;
};

export function useSessionClient(
  jwtToken: string,
  /** The last chance to send something. */
  beforeEnd: () => void,
): SessionClient {
  const [built, setBuilt] = useState<SessionClient>({ client: null, viewerId: '' });
  const buildNow = useEffectEvent(() => build(jwtToken));
  const takeLeave = useEffectEvent(beforeEnd);

  useEffect(() => {
    let client: WebRTCClient | null = null;
    let closed = false;
    void MicMute.setMuted(true);
    void buildNow().then((next) => {
      if (closed) return;
      client = next.client;
      setBuilt(next);
    });
    return () => {
      closed = true;
      void MicMute.setMuted(true);
      takeLeave();
      client?.disconnect();
    };
  }, []);

  return built;
}

async function build(jwtToken: string): Promise<{ client: WebRTCClient; viewerId: string }> {
  const [deviceId, iceServers, canMute] = await Promise.all([
    getStableClientId(),
    fetchTurnIceServers(
      API_URL,
      getFreshApiToken().then((token) => token ?? jwtToken),
    ),
    MicMute.isInstalled(),
  ]);
  if (!canMute) {
    console.warn('[Mic] ADM muet non injecté — émission micro désactivée (fail-closed vie privée)');
  }
  const viewerId = makeViewerClientId(deviceId);
  const client = new WebRTCClient(viewerId, iceServers, API_URL);
  client.setMicMuter((muted) => void MicMute.setMuted(muted));
  client.setAllowAudioSend(canMute);
  return { client, viewerId };
}

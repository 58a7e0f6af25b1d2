// What the viewer keeps itself from doing. The host hears of each change, and again after each
// reconnection; it may tighten the posture, and never loosen it.
import { useEffect, useEffectEvent, useState } from 'react';
import type { PermLevel } from '#/webrtc/channels/hidMessages';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import { reconcilePosture, type ViewerPosture } from '../rules/posture';
import type { RemoteControls } from './RemoteControls';

export type Posture = ViewerPosture & {
  setViewOnly: (on: boolean) => void;
  setPermLevel: (level: PermLevel) => void;
};

export function usePosture(
  client: WebRTCClient | null,
  controls: RemoteControls,
  hidOpen: boolean,
): Posture {
  const [posture, setPosture] = useState<ViewerPosture>({ viewOnly: false, permLevel: 'full' });

  const take = (next: ViewerPosture) => {
    // Before anything else: what is held must still be released.
    controls.setViewOnly(next.viewOnly);
    setPosture(next);
  };

  const tellHost = useEffectEvent(() => {
    if (posture.viewOnly) client?.sendViewOnly(true);
    if (posture.permLevel !== 'full') client?.sendPermLevel(posture.permLevel);
  });
  useEffect(() => {
    if (hidOpen) tellHost();
  }, [hidOpen]);

  const hearHost = useEffectEvent((reported: Parameters<typeof reconcilePosture>[1]) => {
    const { next, reaffirmViewOnly, reaffirmPermLevel } = reconcilePosture(posture, reported);
    take(next);
    if (reaffirmViewOnly) client?.sendViewOnly(true);
    if (reaffirmPermLevel) client?.sendPermLevel(next.permLevel);
  });
  useEffect(() => client?.onPostureState((reported) => hearHost(reported)), [client]);

  return {
    ...posture,
    setViewOnly: (on) => {
      take({ ...posture, viewOnly: on });
      client?.sendViewOnly(on);
    },
    setPermLevel: (permLevel) => {
      take({ ...posture, permLevel });
      client?.sendPermLevel(permLevel);
    },
  };
}

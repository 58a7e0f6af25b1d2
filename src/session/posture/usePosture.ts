// What the viewer keeps itself from doing. The host hears of each change, and again after each
// reconnection; it may tighten the posture, and never loosen it.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { Store } from '#/common/Store';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import type { PermLevel, PostureState } from '#/webrtc/channels/hidMessages';
import { tellTwice } from '../ground/tellTwice';
import type { RemoteControls } from '../input/RemoteControls';
import { reconcilePosture, type ViewerPosture } from './posture';

type Posture = ViewerPosture & {
  setViewOnly: (on: boolean) => void;
  setPermLevel: (level: PermLevel) => void;
};

export function usePosture(
  client: BorrowedClient | null,
  controls: RemoteControls,
  hidOpen: boolean,
): Posture {
  // A store, since the host may report twice before anything is drawn.
  const [posture] = useState(
    () => new Store<ViewerPosture>({ viewOnly: false, permLevel: 'full' }),
  );
  const now = useSyncExternalStore(posture.subscribe, posture.get);

  const take = (change: Partial<ViewerPosture>) => {
    const next = { ...posture.get(), ...change };
    // Before anything else: what is held must still be released.
    controls.follow({ viewOnly: next.viewOnly });
    posture.set(next);
  };

  useEffect(() => {
    if (!hidOpen) return;
    return tellTwice(() => {
      const { viewOnly, permLevel } = posture.get();
      if (viewOnly) client?.sendViewOnly(true);
      if (permLevel !== 'full') client?.sendPermLevel(permLevel);
    });
  }, [client, posture, hidOpen]);

  const hearHost = useEffectEvent((reported: PostureState) => {
    const { next, reaffirmViewOnly, reaffirmPermLevel } = reconcilePosture(posture.get(), reported);
    take(next);
    if (reaffirmViewOnly) client?.sendViewOnly(true);
    if (reaffirmPermLevel) client?.sendPermLevel(next.permLevel);
  });
  useEffect(() => client?.onPostureState.listen((reported) => hearHost(reported)), [client]);

  return {
    ...now,
    setViewOnly: (viewOnly) => {
      take({ viewOnly });
      client?.sendViewOnly(viewOnly);
    },
    setPermLevel: (permLevel) => {
      take({ permLevel });
      client?.sendPermLevel(permLevel);
    },
  };
}

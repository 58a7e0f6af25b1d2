// The screen on which a viewer sees and controls one remote device.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettings } from '#/settings/SettingsProvider';
import { ConnectionContext } from './core/ConnectionContext';
import { useConnect } from './core/useConnect';
import { useConnectionState } from './core/useConnectionState';
import { usePosture } from './core/usePosture';
import { useRemoteControls } from './core/useRemoteControls';
import { useSessionClient } from './core/useSessionClient';
import { useToast } from './core/useToast';
import { PictureArea } from './picture/PictureArea';
import { hostLabel } from './rules/sessionSituation';
import { type Session, SessionContext } from './SessionContext';
import type { SessionParams } from './sessionParams';
import { usePanels } from './usePanels';

type SessionScreenProps = SessionParams & { onDisconnect: () => void };

export function SessionScreen({ onDisconnect, ...params }: SessionScreenProps) {
  const { hostId, jwtToken, toolsOnly = false } = params;
  const { settings } = useSettings();
  const { client, viewerId, end } = useSessionClient(jwtToken);
  const { status, fail, ...connection } = useConnectionState(client);
  const { controls, hidOpen } = useRemoteControls(client);
  const posture = usePosture(client, controls, hidOpen);
  const panels = usePanels();
  const { showToast } = useToast();
  const [bars, setBars] = useState({ top: 0, bottom: 0 });
  useConnect(client, params, fail);

  const session: Session = {
    hostId,
    hostLabel: hostLabel(hostId, settings),
    toolsOnly,
    client,
    viewerId,
    status,
    hidOpen,
    ...posture,
    forwardHid: controls.forward,
    showToast,
    panels,
    viewport: controls.viewport,
    bars,
    setBarHeight: (bar, height) => setBars((now) => ({ ...now, [bar]: height })),
    quit: () => {
      controls.releaseAll();
      end();
      onDisconnect();
    },
  };

  return (
    <SessionContext value={session}>
      <ConnectionContext value={connection}>
        <View style={styles.screen}>
          <PictureArea controls={controls} />
        </View>
      </ConnectionContext>
    </SessionContext>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: '#000' } });

// The screen on which a viewer sees and controls one remote device.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AnnotationOverlay } from './annotations/AnnotationOverlay';
import { SessionBanners } from './bars/SessionBanners';
import { SessionBars } from './bars/SessionBars';
import { useRemoteClipboard } from './clipboard/useRemoteClipboard';
import { ConnectionContext } from './connection/ConnectionContext';
import { ConnectionOverlays } from './connection/ConnectionOverlays';
import { isSessionOver } from './connection/sessionSituation';
import { useAppLife } from './connection/useAppLife';
import { useConnect } from './connection/useConnect';
import { useConnectionState } from './connection/useConnectionState';
import { useHostLabel } from './connection/useHostLabel';
import { useSessionClient } from './connection/useSessionClient';
import { useSecureInput } from './elevation/useSecureInput';
import { useHostFactsOf } from './ground/HostFacts';
import { type Session, SessionContext, type TakenRoom } from './ground/SessionContext';
import type { SessionRouteParams } from './ground/SessionRouteParams';
import { sessionColors } from './ground/sessionTheme';
import { Toast } from './ground/Toast';
import { usePanels } from './ground/usePanels';
import { useToast } from './ground/useToast';
import { RemoteControls } from './input/RemoteControls';
import { useObstacle } from './input/useObstacle';
import { useRemoteControls } from './input/useRemoteControls';
import { KeyboardContext } from './keyboard/KeyboardContext';
import { SoftKeyboardInput } from './keyboard/SoftKeyboardInput';
import { PictureNotes } from './PictureNotes';
import { PictureArea } from './picture/PictureArea';
import { isFilesBlocked, shouldBlockCapture } from './posture/posture';
import { usePosture } from './posture/usePosture';
import { SessionDuties } from './SessionDuties';
import { SessionPanels } from './SessionPanels';
import { useSound } from './sound/useSound';
import { useViewerInput } from './useViewerInput';
import { useWindow } from './useWindow';
import { useWatermark } from './watermark/useWatermark';

const NOTHING_TAKEN: TakenRoom = { topBar: 0, top: 0, notes: 0, bottom: 0 };

type SessionScreenProps = SessionRouteParams & { onDisconnect: () => void };

export function SessionScreen({ onDisconnect, ...params }: SessionScreenProps) {
  const { hostId, jwtToken, toolsOnly = false } = params;
  const [screen, setScreen] = useState({ width: 0, height: 0 });
  const [bars, setBars] = useState(NOTHING_TAKEN);
  const panels = usePanels();
  const { toast, showToast, hideToast } = useToast();

  const [controls] = useState(() => new RemoteControls());
  const { client, viewerId } = useSessionClient(jwtToken, () => controls.releaseAll());
  const hidOpen = useRemoteControls(controls, client);
  const facts = useHostFactsOf(client, hidOpen);
  const obstacle = useObstacle(controls, facts);
  const { status, fail, ...connection } = useConnectionState(client, facts.cameraSource);
  const connected = status === 'connected';
  const hostName = useHostLabel(params, connected);
  const posture = usePosture(client, controls, hidOpen);
  const { secureDesktop, inputSecure } = useSecureInput(client, hidOpen);
  const clipReceived = useRemoteClipboard(client, isFilesBlocked(posture));
  useSound(client);
  useWatermark(client, connected && hidOpen);
  useAppLife(client);
  const isOver = isSessionOver(connection.situation);
  useWindow({ isOver, captureBlocked: shouldBlockCapture(posture) }, panels);
  const { hasMouse, fingers, keyboard, softKeyboard } = useViewerInput(controls, {
    panels,
    screen,
    connected,
    hidOpen,
    toolsOnly,
    isSecure: secureDesktop || inputSecure,
  });
  // Last of all: by now everybody listens to the client.
  useConnect(client, params, fail);

  const session: Session = {
    hostId,
    hostLabel: hostName,
    toolsOnly,
    client,
    viewerId,
    status,
    hidOpen,
    secureDesktop,
    clipReceived,
    obstacle,
    ...posture,
    forwardHid: controls.forward,
    showToast,
    hideToast,
    panels,
    viewport: controls.viewport,
    bars,
    setBarHeight: (bar, height) => setBars((now) => ({ ...now, [bar]: height })),
    quit: onDisconnect,
  };

  return (
    <SessionContext value={session}>
      <ConnectionContext value={connection}>
        <KeyboardContext value={keyboard}>
          <SessionDuties facts={facts}>
            <SessionPanels>
              <View
                style={styles.screen}
                onLayout={({ nativeEvent }) => setScreen(nativeEvent.layout)}
              >
                <PictureArea
                  controls={controls}
                  hasMouse={hasMouse}
                  fingers={fingers}
                  bottom={softKeyboard.pad}
                >
                  <AnnotationOverlay />
                </PictureArea>
                <PictureNotes />
                <ConnectionOverlays />
                <SessionBanners controls={controls} />
                {softKeyboard.isOpen && (
                  <SoftKeyboardInput controls={controls} keyboard={softKeyboard} screen={screen} />
                )}
                <SessionBars />
                {toast && <Toast {...toast} />}
              </View>
            </SessionPanels>
          </SessionDuties>
        </KeyboardContext>
      </ConnectionContext>
    </SessionContext>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: sessionColors.screen },
});

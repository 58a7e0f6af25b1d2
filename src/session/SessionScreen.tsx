// The screen on which a viewer sees and controls one remote device.
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettings } from '#/settings/SettingsProvider';
import { AnnotationOverlay } from './annotations/AnnotationOverlay';
import { SessionBanners } from './banners/SessionBanners';
import { SessionBars } from './bars/SessionBars';
import { ConnectionContext } from './core/ConnectionContext';
import { useHostFactsOf } from './core/HostFacts';
import { RemoteControls } from './core/RemoteControls';
import { SessionDuties } from './core/SessionDuties';
import { Toast } from './core/Toast';
import { useAppLife } from './core/useAppLife';
import { useConnect } from './core/useConnect';
import { useConnectionState } from './core/useConnectionState';
import { usePosture } from './core/usePosture';
import { useRemoteClipboard } from './core/useRemoteClipboard';
import { useRemoteControls } from './core/useRemoteControls';
import { useSecureInput } from './core/useSecureInput';
import { useSessionClient } from './core/useSessionClient';
import { useSound } from './core/useSound';
import { useToast } from './core/useToast';
import { useWatermark } from './core/useWatermark';
import { useWindow } from './core/useWindow';
import { useViewerInput } from './input/useViewerInput';
import { KeyboardContext } from './keyboard/KeyboardContext';
import { SoftKeyboardInput } from './keyboard/SoftKeyboardInput';
import { ConnectionOverlays } from './overlays/ConnectionOverlays';
import { PictureNotes } from './panels/PictureNotes';
import { SessionPanels } from './panels/SessionPanels';
import { PictureArea } from './picture/PictureArea';
import { shouldBlockCapture } from './rules/posture';
import { hostLabel } from './rules/sessionSituation';
import { type Session, SessionContext, type TakenRoom } from './SessionContext';
import type { SessionParams } from './sessionParams';
import { sessionColors } from './sessionTheme';
import { usePanels } from './usePanels';

const NOTHING_TAKEN: TakenRoom = { topBar: 0, top: 0, notes: 0, bottom: 0 };

type SessionScreenProps = SessionParams & { onDisconnect: () => void };

export function SessionScreen({ onDisconnect, ...params }: SessionScreenProps) {
  const { hostId, jwtToken, toolsOnly = false } = params;
  const { settings } = useSettings();
  const [screen, setScreen] = useState({ width: 0, height: 0 });
  const [bars, setBars] = useState(NOTHING_TAKEN);
  const panels = usePanels();
  const { toast, showToast, hideToast } = useToast();

  const [controls] = useState(() => new RemoteControls());
  const { client, viewerId } = useSessionClient(jwtToken, () => controls.releaseAll());
  const hidOpen = useRemoteControls(controls, client);
  const facts = useHostFactsOf(client, hidOpen);
  const { status, fail, ...connection } = useConnectionState(client, facts.cameraSource);
  const connected = status === 'connected';
  const posture = usePosture(client, controls, hidOpen);
  const { secureDesktop, inputSecure } = useSecureInput(client, hidOpen);
  const clipReceived = useRemoteClipboard(client);
  useSound(client);
  useWatermark(client, connected && hidOpen);
  useAppLife(client);
  useWindow(shouldBlockCapture(posture), panels);
  const { hasMouse, keyboard, softKeyboard } = useViewerInput(controls, {
    panels,
    screen,
    connected,
    hidOpen,
    isSecure: secureDesktop || inputSecure,
  });
  // Last of all: by now everybody listens to the client.
  useConnect(client, params, fail);

  const session: Session = {
    hostId,
    hostLabel: hostLabel(hostId, settings),
    toolsOnly,
    client,
    viewerId,
    status,
    hidOpen,
    secureDesktop,
    clipReceived,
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
                <PictureArea controls={controls} hasMouse={hasMouse} bottom={softKeyboard.pad}>
                  <AnnotationOverlay />
                </PictureArea>
                <PictureNotes />
                <ConnectionOverlays />
                <SessionBanners />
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

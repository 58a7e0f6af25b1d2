// The bars over the picture, the panels that open from them, and the small tab that puts them away.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { space } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { useSideInsets } from '#/ui/useSideInsets';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { ElevationControls } from '../elevation/ElevationControls';
import { useHostFacts } from '../ground/HostFacts';
import { isOnlySeen } from '../ground/obstacles';
import { useSession } from '../ground/SessionContext';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { sessionTopBarVisible } from '../keyboard/keyboardRoom';
import { usePictureFills } from '../keyboard/usePictureFills';
import { labelOf } from '../keys/modifiers';
import { RebootDialog } from '../reboot/RebootDialog';
import { UnlockDialog } from '../unlock/UnlockDialog';
import { BarsTab } from './BarsTab';
import { BottomBar } from './BottomBar';
import { DisplayPicker } from './DisplayPicker';
import { useDuties } from './DutiesContext';
import { MorePanel } from './MorePanel';
import { useLinkQuality } from './QualityPill';
import { SystemPanel } from './SystemPanel';
import { TopBar } from './TopBar';
import { type Tool, useTools } from './useTools';

/** From this width on the bottom bar has room for the tools that are wanted most. */
const WIDE = 840;
/** In a lower window every point belongs to the picture. */
const LOW = 500;

const PANELS = ['more', 'system', 'displays'] as const;

export function SessionBars() {
  const { obstacle, panels, viewport, clipReceived, secureDesktop, setBarHeight } = useSession();
  const { situation } = useConnection();
  const { platform, preloginLocked } = useHostFacts();
  const takesNoKeys = preloginLocked || isOnlySeen(obstacle);
  const window = useWindowDimensions();
  // A panel beside the picture takes some of the window.
  const [width, setWidth] = useState(window.width);
  const insets = useSafeAreaInsets();
  const { start, end } = useSideInsets();
  const topInset = useTopInset();
  const { recorder, reboot, unlock } = useDuties();
  const quality = useLinkQuality();
  const tools = useTools();
  const { heldModifiers } = useSessionKeyboard();
  const [toolbarVisible, setToolbarVisible] = useState(true);

  // Why a session is over must be in sight then, and the way out of it.
  const isOver = isSessionOver(situation);
  const [wasOver, setWasOver] = useState(isOver);
  if (isOver !== wasOver) {
    setWasOver(isOver);
    setToolbarVisible(true);
  }
  const showEnd = useEffectEvent(() => panels.closeDock());
  useEffect(() => {
    if (isOver) showEnd();
  }, [isOver]);
  const closeRefused = useEffectEvent(() => {
    if (takesNoKeys) panels.toggle('keyboard', false);
    panels.toggle('system', false);
  });
  useEffect(() => {
    // The buttons that would close them are gone then, or refuse.
    if (takesNoKeys || platform === 'android') closeRefused();
  }, [takesNoKeys, platform]);
  const keyboardVisible = panels.isOpen('keyboard');
  const isUpright = useSyncExternalStore(viewport.frame.subscribe, () => {
    const frame = viewport.frame.get();
    return frame !== null && frame.h > frame.w;
  });
  const fills = usePictureFills(viewport);
  const topBarVisible =
    // Such a picture reaches up to the bar, and people type into what lies there.
    !(keyboardVisible && (isUpright || fills)) &&
    sessionTopBarVisible({ ...window, toolbarVisible, keyboardVisible });
  const panel = PANELS.find((name) => panels.isOpen(name));
  const quickTools = tools.filter(({ isQuick }) => isQuick && width >= WIDE);
  const moreTools = tools.filter((tool) => !quickTools.includes(tool));
  // Nobody sees the badges of tools that lie in a closed panel.
  const hiddenBadges = (hidden: readonly Tool[]) =>
    hidden.reduce((sum, { badge = 0 }) => sum + badge, 0);

  const gap = window.height < LOW ? 6 : 12;
  const sides = {
    paddingStart: Math.max(start, space.sm),
    paddingEnd: Math.max(end, space.sm),
  };
  return (
    <>
      <View
        pointerEvents="box-none"
        onLayout={({ nativeEvent }) => {
          setBarHeight('topBar', nativeEvent.layout.height);
          setWidth(nativeEvent.layout.width);
        }}
        style={[
          styles.top,
          sides,
          (topBarVisible || secureDesktop) && { paddingTop: topInset + gap / 2 },
        ]}
      >
        {topBarVisible && (
          <TopBar
            quality={quality}
            isRecording={recorder.isRecording}
            clipReceived={clipReceived}
          />
        )}
        <ElevationControls />
      </View>
      <View
        pointerEvents="box-none"
        onLayout={({ nativeEvent }) => setBarHeight('bottom', nativeEvent.layout.height)}
        style={[styles.bottom, sides, { paddingBottom: insets.bottom + gap }]}
      >
        {panel === 'more' && <MorePanel tools={moreTools} />}
        {panel === 'system' && <SystemPanel />}
        {panel === 'displays' && <DisplayPicker />}
        {!panel && (
          <BarsTab
            barsShow={toolbarVisible}
            badge={toolbarVisible ? 0 : hiddenBadges(tools)}
            holds={toolbarVisible ? '' : labelOf(heldModifiers)}
            onPress={() => setToolbarVisible(!toolbarVisible)}
          />
        )}
        {toolbarVisible && (
          <BottomBar
            quickTools={quickTools}
            moreBadge={panel === 'more' ? 0 : hiddenBadges(moreTools)}
          />
        )}
      </View>
      <RebootDialog reboot={reboot} />
      <UnlockDialog unlock={unlock} />
    </>
  );
}

const styles = StyleSheet.create({
  top: {
    position: 'absolute',
    top: 0,
    start: 0,
    end: 0,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
  },
  bottom: {
    position: 'absolute',
    bottom: 0,
    start: 0,
    end: 0,
    alignItems: 'center',
    gap: space.xs + 2,
  },
});

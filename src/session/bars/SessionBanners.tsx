// The banners at the top of the picture, below the top bar. They take no touches, and each goes when its
// condition does.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import type { RemoteControls } from '../input/RemoteControls';
import { type Banner, sessionBanners, topBannersPlacement } from './banners';
import { useDuties } from './DutiesContext';
import { useReminder } from './useReminder';

const LOOKS = {
  live: {
    background: sessionColors.danger,
    clear: sessionColors.clearDanger,
    content: '#ffffff',
  },
  quiet: {
    background: sessionColors.bar,
    clear: sessionColors.clearBar,
    content: sessionColors.text,
  },
  warning: {
    background: sessionColors.warning,
    clear: sessionColors.clearWarning,
    content: sessionColors.onWarning,
  },
} as const;

export function SessionBanners({ controls }: { controls: RemoteControls }) {
  const { viewOnly, permLevel, bars, setBarHeight, viewport } = useSession();
  const { pointerCover } = viewport;
  const isInTheWay = useSyncExternalStore(pointerCover.subscribe, pointerCover.get) === 'head';
  const { microphone, blackScreen, reboot, guard } = useDuties();
  const [height, setHeight] = useState(0);
  const facts = useHostFacts();
  const insets = useSafeAreaInsets();
  const { situation, captureReauth } = useConnection();
  // What was so of a session tells nothing of one that is over.
  const isOver = isSessionOver(situation);
  const hasPicture = captureReauth === 'none';
  const tellsNoControl = useReminder(facts.neverControlled, controls.acts);
  const banners = sessionBanners({
    ...facts,
    tellsNoControl,
    // A phone obeys nobody who can't see it. Nobody there has turned anything off.
    controlAvailable: hasPicture ? facts.controlAvailable : null,
    viewOnly,
    permLevel,
    micOn: microphone.isOn,
    micWasCut: microphone.wasCut,
    blackScreenOn: blackScreen.isOn,
    rebootRequested: reboot.wasRequested,
  });
  const { topBar } = bars;
  const place = topBannersPlacement({ toolbarVisible: topBar > 0, topBarHeight: topBar, insets });

  // Whatever else comes up at the top keeps clear of the banners too.
  const taken = height > 0 ? place.top + height : Math.max(topBar, insets.top);
  const tellTaken = useEffectEvent((room: number) => setBarHeight('top', room));
  useEffect(() => tellTaken(taken), [taken]);

  return (
    <View
      pointerEvents="none"
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.column, place]}
    >
      {(isOver ? [] : banners).map((banner) => (
        <Animated.View
          key={banner.text}
          style={banner.text === 'session.preloginViewOnly' && { opacity: guard.pulse }}
        >
          <BannerLine {...banner} isInTheWay={isInTheWay} />
        </Animated.View>
      ))}
    </View>
  );
}

function BannerLine({ text, icon, look, isInTheWay }: Banner & { isInTheWay: boolean }) {
  const t = useTexts();
  const { background, clear, content } = LOOKS[look];
  return (
    <View
      {...live(text === 'session.controlUnavailable' ? 'alert' : 'status')}
      style={[styles.banner, { backgroundColor: isInTheWay ? clear : background }]}
    >
      <Icon name={icon} size={15} color={content} />
      {look === 'live' && <View style={styles.dot} />}
      <Text style={[styles.text, { color: content }]}>
        {t(text, { button: t('unlock.button') })}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { position: 'absolute', start: 0, end: 0, alignItems: 'center', gap: 6 },
  banner: {
    maxWidth: 520,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.md,
    paddingVertical: 6,
    borderRadius: sessionRadius.panel,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: '#ffffff' },
  text: { flexShrink: 1, fontSize: font.label, lineHeight: 18, fontWeight: '600' },
});

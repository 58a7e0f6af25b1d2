// The banners at the top of the picture, below the top bar. They take no touches, and each goes when its
// condition does.
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { font, space } from '#/ui/theme';
import { useHostFacts } from '../bars/HostFacts';
import { useDuties } from '../bars/SessionDuties';
import { useSituation } from '../overlays/useSituation';
import { PictureNotes } from '../panels/PictureNotes';
import { type Banner, sessionBanners, topBannersPlacement } from '../rules/banners';
import { useSession } from '../SessionContext';
import { sessionColors, sessionRadius } from '../sessionTheme';

const LOOKS = {
  live: { background: sessionColors.danger, content: '#ffffff' },
  quiet: { background: sessionColors.bar, content: sessionColors.text },
  warning: { background: sessionColors.warning, content: sessionColors.onWarning },
} as const;

export function SessionBanners() {
  const { viewOnly, permLevel, bars } = useSession();
  const { microphone, blackScreen, reboot, guard } = useDuties();
  const facts = useHostFacts();
  const insets = useSafeAreaInsets();
  const situation = useSituation();
  const banners = sessionBanners({
    ...facts,
    viewOnly,
    permLevel,
    micOn: microphone.isOn,
    blackScreenOn: blackScreen.isOn,
    rebootRequested: reboot.wasRequested,
  });
  // What was so of a session tells nothing of one that is over.
  if (situation === 'failed') return null;
  const place = topBannersPlacement({
    toolbarVisible: bars.top > 0,
    topBarHeight: bars.top,
    insets,
  });
  return (
    <View pointerEvents="box-none" style={[styles.column, place]}>
      {banners.map((banner) => (
        <Animated.View
          key={banner.text}
          pointerEvents="none"
          style={banner.text === 'session.preloginViewOnly' && { opacity: guard.pulse }}
        >
          <BannerLine {...banner} />
        </Animated.View>
      ))}
      <PictureNotes />
    </View>
  );
}

function BannerLine({ text, icon, look }: Banner) {
  const t = useTexts();
  const { background, content } = LOOKS[look];
  return (
    <View
      role={text === 'session.controlUnavailable' ? 'alert' : 'status'}
      style={[styles.banner, { backgroundColor: background }]}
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

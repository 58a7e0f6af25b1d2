// The top of the device list: whose list it is, how many machines are on, and the ways to everything
// else.
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useOrgBranding } from '#/api/useOrgBranding';
import type { TextKey } from '#/i18n/i18n';
import { useLanguage, useTexts } from '#/i18n/i18n';
import type { IconName } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { textStartStyle, titleTrackingStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { isHeaderStacked, WIDEST } from '../screenLayout';
import { BrandRow } from './BrandRow';

/** Where the header leads. What is absent can't be opened from here. */
type HeaderWays = {
  scan: () => void;
  contacts: (() => void) | undefined;
  history: (() => void) | undefined;
  support: () => void;
  settings: () => void;
  signOut: () => void;
};

const BUTTONS: readonly { way: keyof HeaderWays; icon: IconName; label: TextKey }[] = [
  { way: 'scan', icon: 'qr-code-outline', label: 'devices.qrScanA11y' },
  { way: 'contacts', icon: 'people-outline', label: 'contacts.title' },
  { way: 'history', icon: 'time-outline', label: 'history.title' },
  { way: 'support', icon: 'help-circle-outline', label: 'support.title' },
  { way: 'settings', icon: 'settings-outline', label: 'devices.settingsA11y' },
  { way: 'signOut', icon: 'log-out-outline', label: 'devices.logoutA11y' },
];

type DeviceListHeaderProps = {
  /** How many machines there are; null while that isn't known. */
  summary: { online: number; count: number } | null;
  ways: HeaderWays;
  /** The room that it has. */
  width: number;
  /** It lies in the list and scrolls with it. */
  inList: boolean;
  onHeight: (height: number) => void;
};

export function DeviceListHeader(props: DeviceListHeaderProps) {
  const { summary, ways, width, inList, onHeight } = props;
  const t = useTexts();
  const colors = useColors();
  const branding = useOrgBranding();
  const top = useTopInset();
  const { fontScale } = useWindowDimensions();
  const tracking = titleTrackingStyle(useLanguage());
  const stacked = isHeaderStacked({ usableWidth: width - 2 * space.xl, fontScale });

  return (
    <View
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
      style={[
        styles.header,
        inList ? styles.inList : { paddingTop: top + space.md },
        stacked && styles.stacked,
      ]}
    >
      <View style={!stacked && styles.titles}>
        {branding && <BrandRow branding={branding} />}
        <Text
          role="heading"
          numberOfLines={2}
          style={[styles.title, textStartStyle(), tracking, { color: colors.text }]}
        >
          {t('devices.title')}
        </Text>
        {summary && (
          <Text style={[styles.summary, textStartStyle(), { color: colors.subtext }]}>
            {summary.count === 0 ? t('devices.noDevice') : t('devices.summary', summary)}
          </Text>
        )}
      </View>
      <View style={[styles.actions, stacked && styles.spread]}>
        {BUTTONS.map(({ way, icon, label }) => {
          const go = ways[way];
          return (
            go && <IconButton key={way} name={icon} accessibilityLabel={t(label)} onPress={go} />
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    width: '100%',
    maxWidth: WIDEST,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.xl,
    paddingBottom: space.sm,
  },
  // The list has a smaller margin of its own.
  inList: { paddingTop: space.md, paddingHorizontal: space.xs },
  stacked: { flexDirection: 'column', alignItems: 'stretch', gap: space.xs },
  titles: { flex: 1 },
  title: { fontSize: font.h1, lineHeight: 38, fontWeight: '800' },
  summary: { fontSize: font.label, lineHeight: 18 },
  actions: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  spread: { justifyContent: 'space-between', marginHorizontal: -space.sm },
});

// Stands where a client station's home screen is still to be built: it leads to the settings, and out
// of an enrolment that has ended.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useStation } from '#/station/stationStore';
import { Card } from '#/ui/Card';
import { ErrorLine } from '#/ui/ErrorLine';
import { IconButton } from '#/ui/IconButton';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { textStartStyle } from '#/ui/rtl';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { font, space, useColors } from '#/ui/theme';
import { useStationLeave } from './useStationLeave';

/**
 * One card serves two situations. Normally it holds a single introductory text; once the server
 * has denied the station, it gains a warning border, a title, another text and the button that
 * leaves the enrolment.
 */
export function StationHome({ onSettings }: { onSettings: () => void }) {
  const t = useTexts();
  const colors = useColors();
  // Just the value `denied` counts. In whatever other state the server is, the card keeps to the
  // introduction and offers no way out, so a station is not invited to leave merely because its
  // state is not known.
  const denied = useStation().server === 'denied';
  // The hook owns both the leaving and its error text. The error line is drawn outside the
  // `denied` conditions, so a message does not vanish merely because that flag changes.
  const { leaveError, onLeave } = useStationLeave();
  return (
    <View style={[styles.screen, { backgroundColor: colors.bg }]}>
      <ScreenHeader title={t('host.title')}>
        <IconButton
          name="settings-outline"
          accessibilityLabel={t('clientStation.settingsTitle')}
          onPress={onSettings}
        />
      </ScreenHeader>
      <Card style={[styles.card, denied && { borderColor: colors.warning }]}>
        {denied && (
          <Text style={[styles.title, textStartStyle(), { color: colors.text }]}>
            {t('clientStation.notManagedTitle')}
          </Text>
        )}
        <Text style={[styles.text, textStartStyle(), { color: colors.subtext }]}>
          {t(denied ? 'clientStation.notManagedBody' : 'clientStation.hostIntro')}
        </Text>
        <ErrorLine text={leaveError} />
        {denied && (
          <PrimaryButton
            variant="ghost"
            label={t('clientStation.backToLogin')}
            onPress={() => void onLeave()}
          />
        )}
      </Card>
    </View>
  );
}

/**
 * The body's line height is a fixed 22, so it has to be looked at again if `font.body` changes.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  card: { margin: space.lg, gap: space.md },
  title: { fontSize: font.title, fontWeight: '700' },
  text: { fontSize: font.body, lineHeight: 22 },
});

// Chooses which of the remote device's displays is shown.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import { font, space } from '#/ui/theme';
import type { RemoteDisplay } from '#/webrtc/channels/hidMessages';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import { sessionColors } from '../ground/sessionTheme';
import { DockPanel } from './DockPanel';
import { ToolButton } from './ToolButton';

export function displayLabel({ width, height, is_primary }: RemoteDisplay, index: number): string {
  const label = `${index + 1} · ${width}×${height}${is_primary ? ' ★' : ''}`;
  // Among right-to-left words, bare numbers would change places.
  return isLayoutRtl() ? `\u2066${label}\u2069` : label;
}

export function DisplayPicker() {
  const t = useTexts();
  const { panels } = useSession();
  const { displays, activeDisplayId, showDisplay } = useHostFacts();
  return (
    <DockPanel name="displays" label={t('session.toolDisplay')}>
      {displays.length === 0 ? (
        <Text style={styles.waiting}>{t('session.displayDetecting')}</Text>
      ) : (
        <View style={styles.displays}>
          {displays.map((display, index) => (
            <ToolButton
              key={display.id}
              icon={display.id === activeDisplayId ? 'tv' : 'tv-outline'}
              label={displayLabel(display, index)}
              active={display.id === activeDisplayId}
              style={styles.display}
              onPress={() => {
                showDisplay(display.id);
                panels.toggle('displays', false);
              }}
            />
          ))}
        </View>
      )}
    </DockPanel>
  );
}

const styles = StyleSheet.create({
  displays: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: space.xs },
  display: { paddingHorizontal: space.md },
  waiting: {
    padding: space.md,
    color: sessionColors.subtext,
    fontSize: font.label,
    textAlign: 'center',
  },
});

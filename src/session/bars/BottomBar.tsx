// The tools that are always at hand, in reach of the thumb; the row scrolls where it is too long, and
// More and Quit stay.
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useSettings } from '#/settings/SettingsProvider';
import { space } from '#/ui/theme';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { useDuties } from './DutiesContext';
import { ToolButton } from './ToolButton';
import type { Tool } from './useTools';

type BottomBarProps = { quickTools: readonly Tool[] };

export function BottomBar({ quickTools }: BottomBarProps) {
  const t = useTexts();
  const { panels, quit } = useSession();
  return (
    <View style={styles.bar}>
      <Tools quickTools={quickTools} />
      <ToolButton
        style={styles.tool}
        icon="ellipsis-horizontal"
        label={t('session.toolMore')}
        active={panels.isOpen('more')}
        onPress={() => panels.toggle('more')}
      />
      <View style={styles.divider} />
      <ToolButton icon="power" label={t('session.toolQuit')} danger onPress={quit} />
    </View>
  );
}

function Tools({ quickTools }: BottomBarProps) {
  const t = useTexts();
  const { panels } = useSession();
  const { settings, updateSettings } = useSettings();
  const { isAttached } = useSessionKeyboard();
  const { preloginLocked } = useHostFacts();
  const { guard } = useDuties();
  const { dragMode, immersive } = settings;
  const drags = dragMode === 'drag';

  const toggleGuarded = (panel: 'keyboard' | 'system') => () => {
    if (!guard.refuses()) panels.toggle(panel);
  };
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.tools}
      contentContainerStyle={styles.row}
    >
      <ToolButton
        style={styles.tool}
        icon={drags ? 'hand-left-outline' : 'navigate-outline'}
        label={t(drags ? 'session.toolDrag' : 'session.toolCursor')}
        active={drags}
        onPress={() => updateSettings({ dragMode: drags ? 'cursor' : 'drag' })}
      />
      {!isAttached && (
        <ToolButton
          style={styles.tool}
          icon="create-outline"
          label={t('session.toolKeyboard')}
          active={panels.isOpen('keyboard')}
          dimmed={preloginLocked}
          onPress={toggleGuarded('keyboard')}
        />
      )}
      <ToolButton
        style={styles.tool}
        icon="keypad-outline"
        label={t('session.toolSystem')}
        active={panels.isOpen('system')}
        dimmed={preloginLocked}
        onPress={toggleGuarded('system')}
      />
      <ToolButton
        style={styles.tool}
        icon={immersive ? 'contract-outline' : 'expand-outline'}
        label={t(immersive ? 'session.toolReduce' : 'session.toolFullscreen')}
        active={immersive}
        onPress={() => updateSettings({ immersive: !immersive })}
      />
      {quickTools.map(({ label, isQuick: _isQuick, ...tool }) => (
        <ToolButton key={label} {...tool} label={t(label)} style={styles.tool} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  bar: {
    maxWidth: '100%',
    flexDirection: 'row',
    padding: space.xs,
    borderRadius: sessionRadius.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.bar,
  },
  tools: { flexGrow: 0, flexShrink: 1 },
  row: { gap: 1 },
  tool: { maxWidth: 80 },
  divider: {
    width: StyleSheet.hairlineWidth,
    marginHorizontal: space.xs,
    marginVertical: space.sm,
    backgroundColor: sessionColors.border,
  },
});

// The tools that are always at hand, in reach of the thumb. In a narrow window they share its width;
// where large letters leave them too little, the row scrolls, and More and Quit stay.
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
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

/** Below this width, long names leave the buttons no room for margins. */
const NARROW = 480;

export function BottomBar({ quickTools }: { quickTools: readonly Tool[] }) {
  const t = useTexts();
  const { panels, quit } = useSession();
  const { settings, updateSettings } = useSettings();
  const { isAttached } = useSessionKeyboard();
  const { preloginLocked } = useHostFacts();
  const { guard } = useDuties();
  const { dragMode, immersive } = settings;
  const drags = dragMode === 'drag';
  const isNarrow = useWindowDimensions().width < NARROW;
  const inBar = { inRow: true, style: isNarrow && styles.sharing };

  const toggleGuarded = (panel: 'keyboard' | 'system') => () => {
    if (!guard.refuses()) panels.toggle(panel);
  };
  return (
    <View style={[styles.bar, isNarrow && styles.filling]}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="always"
        style={isNarrow ? styles.sharingTools : styles.tools}
        contentContainerStyle={styles.row}
      >
        <ToolButton
          {...inBar}
          icon={drags ? 'hand-left-outline' : 'navigate-outline'}
          label={t(drags ? 'session.toolDrag' : 'session.toolCursor')}
          active={drags}
          onPress={() => updateSettings({ dragMode: drags ? 'cursor' : 'drag' })}
        />
        {!isAttached && (
          <ToolButton
            {...inBar}
            icon="create-outline"
            label={t('session.toolKeyboard')}
            active={panels.isOpen('keyboard')}
            dimmed={preloginLocked}
            onPress={toggleGuarded('keyboard')}
          />
        )}
        <ToolButton
          {...inBar}
          icon="keypad-outline"
          label={t('session.toolSystem')}
          active={panels.isOpen('system')}
          dimmed={preloginLocked}
          onPress={toggleGuarded('system')}
        />
        <ToolButton
          {...inBar}
          icon={immersive ? 'contract-outline' : 'expand-outline'}
          label={t(immersive ? 'session.toolReduce' : 'session.toolFullscreen')}
          active={immersive}
          onPress={() => updateSettings({ immersive: !immersive })}
        />
        {quickTools.map(({ label, isQuick: _isQuick, ...tool }) => (
          <ToolButton key={label} {...tool} label={t(label)} {...inBar} />
        ))}
      </ScrollView>
      <ToolButton
        {...inBar}
        icon="ellipsis-horizontal"
        label={t('session.toolMore')}
        active={panels.isOpen('more')}
        onPress={() => panels.toggle('more')}
      />
      <View style={styles.divider} />
      <ToolButton {...inBar} icon="power" label={t('session.toolQuit')} danger onPress={quit} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    maxWidth: '100%',
    flexDirection: 'row',
    gap: 2,
    padding: space.xs,
    borderRadius: sessionRadius.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
    backgroundColor: sessionColors.bar,
  },
  filling: { width: '100%' },
  tools: { flexGrow: 0 },
  // One share of the spare width for each of its buttons.
  sharingTools: { flexGrow: 4 },
  row: { flexGrow: 1, gap: 2 },
  sharing: { flexGrow: 1, minWidth: 44, paddingHorizontal: 1 },
  divider: {
    width: StyleSheet.hairlineWidth,
    marginHorizontal: 2,
    marginVertical: space.sm,
    backgroundColor: sessionColors.border,
  },
});

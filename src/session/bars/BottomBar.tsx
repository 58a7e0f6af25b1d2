// The tools that are always at hand, in reach of the thumb. In a narrow window they share its width;
// where large letters leave them too little, the row scrolls, and More and Quit stay.
import { useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useSettings } from '#/settings/SettingsProvider';
import { space } from '#/ui/theme';
import { useConnection } from '../connection/ConnectionContext';
import { isSessionOver } from '../connection/sessionSituation';
import { useHostFacts } from '../ground/HostFacts';
import { isOnlySeen } from '../ground/obstacles';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { labelOf } from '../keys/modifiers';
import { useDuties } from './DutiesContext';
import { ToolButton, type ToolButtonProps } from './ToolButton';
import type { Tool } from './useTools';

/** Below this width, long names leave the buttons no room for margins. */
const NARROW = 480;

type BottomBarProps = {
  quickTools: readonly Tool[];
  /** What waits for attention behind More. */
  moreBadge: number;
};

export function BottomBar({ quickTools, moreBadge }: BottomBarProps) {
  const t = useTexts();
  const { panels, viewport, quit } = useSession();
  const { pointerCover } = viewport;
  const isInTheWay = useSyncExternalStore(pointerCover.subscribe, pointerCover.get) === 'foot';
  // These tools mean nothing once the session's end covers the picture.
  const servesPicture = useConnection().situation !== 'failed';
  const isNarrow = useWindowDimensions().width < NARROW && servesPicture;
  const inBar = { inRow: true, style: isNarrow && styles.sharing };
  return (
    <View style={[styles.bar, isNarrow && styles.filling, isInTheWay && styles.clear]}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="always"
        style={isNarrow ? styles.sharingTools : styles.tools}
        contentContainerStyle={styles.row}
      >
        {servesPicture && <PictureTools inBar={inBar} />}
        {quickTools.map(({ label, isQuick: _isQuick, ...tool }) => (
          <ToolButton key={label} {...tool} label={t(label)} {...inBar} />
        ))}
      </ScrollView>
      <ToolButton
        {...inBar}
        icon="ellipsis-horizontal"
        label={t('session.toolMore')}
        active={panels.isOpen('more')}
        badge={moreBadge}
        onPress={() => panels.toggle('more')}
      />
      <View style={styles.divider} />
      <ToolButton {...inBar} icon="power" label={t('session.toolQuit')} danger onPress={quit} />
    </View>
  );
}

function PictureTools({ inBar }: { inBar: Pick<ToolButtonProps, 'inRow' | 'style'> }) {
  const t = useTexts();
  const { obstacle, panels, status, toolsOnly } = useSession();
  const { settings, updateSettings } = useSettings();
  const { isAttached, heldModifiers } = useSessionKeyboard();
  const { preloginLocked, platform } = useHostFacts();
  const { guard, unlock } = useDuties();
  // The picture may outlast the session, but then nobody takes keys.
  const isOver = isSessionOver(useConnection().situation);
  const { dragMode, immersive } = settings;
  const drags = dragMode === 'drag';
  const heldKeys = labelOf(heldModifiers);
  return (
    <>
      <ToolButton
        {...inBar}
        icon={drags ? 'hand-left-outline' : 'navigate-outline'}
        label={t(drags ? 'session.toolDrag' : 'session.toolCursor')}
        active={drags}
        disabled={toolsOnly || isOnlySeen(obstacle)}
        onPress={() => updateSettings({ dragMode: drags ? 'cursor' : 'drag' })}
      />
      {preloginLocked && (
        <ToolButton
          {...inBar}
          icon="lock-open-outline"
          label={t('unlock.button')}
          disabled={status !== 'connected'}
          onPress={() => {
            // What is typed next is for the dialog.
            panels.closeDock();
            unlock.open();
          }}
        />
      )}
      {!preloginLocked && !isAttached && (
        <ToolButton
          {...inBar}
          icon="create-outline"
          label={t('session.toolKeyboard')}
          active={panels.isOpen('keyboard')}
          disabled={isOver || isOnlySeen(obstacle)}
          onPress={() => panels.toggle('keyboard')}
        />
      )}
      {platform !== 'android' && (
        <ToolButton
          {...inBar}
          icon="keypad-outline"
          label={t('session.toolSystem')}
          // A key that is held must be seen, also when the panel is closed.
          active={panels.isOpen('system') || heldKeys !== ''}
          holds={heldKeys}
          disabled={isOver}
          dimmed={preloginLocked}
          onPress={() => {
            if (!guard.refuses()) panels.toggle('system');
          }}
        />
      )}
      <ToolButton
        {...inBar}
        icon={immersive ? 'contract-outline' : 'expand-outline'}
        label={t(immersive ? 'session.toolReduce' : 'session.toolFullscreen')}
        active={immersive}
        onPress={() => updateSettings({ immersive: !immersive })}
      />
    </>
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
  clear: { backgroundColor: sessionColors.clearBar },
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

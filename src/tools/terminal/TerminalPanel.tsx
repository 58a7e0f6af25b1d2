// A command line on the remote computer. Its shell lives while the sheet shows.
import { type RefObject, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import {
  Pressable,
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  type TextInputInstance,
  useWindowDimensions,
} from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { TERMINAL_LANDSCAPE_SIDE_INSET } from '#/ui/keyboard/keyboardRules';
import { Notice } from '#/ui/Notice';
import { space, useColors } from '#/ui/theme';
import { Code } from '../shared/Code';
import { SmallButton } from '../shared/SmallButton';
import { type ToolProps, ToolSheet } from '../shared/ToolSheet';
import { FONT_SIZE, gridFor, LINE_HEIGHT } from './emulator';
import { RemoteShell } from './RemoteShell';
import { CommandLine, InputBars, SpecialKeys } from './TerminalInput';

/** A little less than Android waits before it selects. */
const SELECTS_AFTER_MS = 350;
const BACKSPACE = '\x7f';

export function TerminalPanel({ client, ...sheet }: ToolProps & { viewOnly: boolean }) {
  const { visible } = sheet;
  const takesKeys = sheet.isConnected && !sheet.viewOnly;
  const t = useTexts();
  const { cols, rows } = gridFor(useWindowDimensions());
  const [shell] = useState(() => new RemoteShell({ cols, rows }));
  const { status, detail } = useSyncExternalStore(shell.standing.subscribe, shell.standing.get);
  const [line, setLine] = useState('');
  const field = useRef<TextInputInstance>(null);
  const screen = useRef<ScrollViewInstance>(null);
  /** Output leaves in place what is being read; the next key leads back to the end. */
  const isReadingBack = useRef(false);

  useEffect(() => shell.resize({ cols, rows }), [shell, cols, rows]);
  useEffect(() => {
    if (!visible || !client) return;
    isReadingBack.current = false;
    void shell.open(client, { saysSizeAgain: true });
    return () => shell.close();
  }, [shell, visible, client]);

  const showEnd = () => {
    isReadingBack.current = false;
    // The shell's answer may need no new line, which alone would move the screen.
    screen.current?.scrollToEnd({ animated: false });
  };
  const submit = () => {
    if (!takesKeys) return;
    showEnd();
    shell.enter(line);
    setLine('');
  };
  const pressKey = (key: string) => {
    // Tab, Escape and the arrows change the shell's own line, which must hold by then what was typed.
    const isOfLine = key === '\t' || key.startsWith('\x1b');
    showEnd();
    shell.type(isOfLine ? line + key : key);
    if (isOfLine) setLine('');
  };
  const focus = () => {
    // Android ignores this for a field that has the focus, also when its keyboard was sent away.
    if (field.current?.isFocused()) field.current.blur();
    field.current?.focus();
  };
  const ending =
    status === 'exited'
      ? t('terminal.exited') + (detail && ` (${detail})`)
      : detail || t('terminal.errorHint');

  return (
    <ToolSheet
      {...sheet}
      title="terminal.title"
      icon="terminal-outline"
      diagName="terminal"
      ignoresTapBeside
      shape={terminalLandscapeKeyboardLayout}
    >
      <Screen view={screen} shell={shell} isReadingBack={isReadingBack} onPress={focus} />
      {status !== 'live' && (
        <Notice tone={status === 'error' ? 'error' : 'plain'} text={ending}>
          <SmallButton
            label={t('terminal.reopen')}
            icon="refresh-outline"
            onPress={() => client && void shell.open(client)}
          />
        </Notice>
      )}
      <InputBars>
        <SpecialKeys disabled={!takesKeys || status !== 'live'} onKey={pressKey} />
        {visible && status === 'live' && (
          <CommandLine
            field={field}
            line={line}
            onChange={setLine}
            onSubmit={submit}
            onBackspace={() => void (line || pressKey(BACKSPACE))}
            editable={takesKeys}
          />
        )}
      </InputBars>
    </ToolSheet>
  );
}

export function terminalLandscapeKeyboardLayout(window: {
  width: number;
  height: number;
  keyboardOpen: boolean;
}): { sideInset: number; height: '100%' | '82%' } {
  return window.width > window.height && window.keyboardOpen
    ? { sideInset: TERMINAL_LANDSCAPE_SIDE_INSET, height: '100%' }
    : { sideInset: 0, height: '82%' };
}

type ScreenProps = {
  view: RefObject<ScrollViewInstance | null>;
  shell: RemoteShell;
  isReadingBack: RefObject<boolean>;
  onPress: () => void;
};

/** Output draws this part anew, and no other. */
function Screen({ view, shell, isReadingBack, onPress }: ScreenProps) {
  const colors = useColors();
  const text = useSyncExternalStore(shell.screen.subscribe, shell.screen.get);
  const lastTop = useRef(0);
  const followOutput = () => {
    if (!isReadingBack.current) view.current?.scrollToEnd({ animated: false });
  };
  return (
    <ScrollView
      ref={view}
      keyboardShouldPersistTaps="always"
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
        const below = contentSize.height - layoutMeasurement.height - contentOffset.y;
        // New output alone also takes the end out of sight.
        const isHigher = contentOffset.y < lastTop.current;
        lastTop.current = contentOffset.y;
        isReadingBack.current = below > LINE_HEIGHT && (isHigher || isReadingBack.current);
      }}
      scrollEventThrottle={16}
      onContentSizeChange={followOutput}
      onLayout={followOutput}
      style={[styles.screen, { backgroundColor: colors.bg }]}
      contentContainerStyle={styles.filling}
    >
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={onPress}
        // A long press selects text. Were it a tap too, the field would take the selection away.
        onLongPress={() => {}}
        delayLongPress={SELECTS_AFTER_MS}
        style={styles.page}
      >
        {/* The shell was told how many letters fit into a line, so they keep their size. */}
        <Code selectable role="log" allowFontScaling={false} style={styles.text}>
          {text}
        </Code>
      </Pressable>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  filling: { flexGrow: 1 },
  page: { flexGrow: 1, padding: space.sm, cursor: 'auto' },
  text: { fontSize: FONT_SIZE, lineHeight: LINE_HEIGHT },
});

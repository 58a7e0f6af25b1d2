// The bar that floats on the phone's keyboard: it says how the keys go, and holds the line in which a
// text is written before it is sent.
import { type Ref, useSyncExternalStore } from 'react';
import {
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  type TextInputInstance,
  useWindowDimensions,
  View,
} from 'react-native';
import type { Store } from '#/common/Store';
import { useTexts } from '#/i18n/i18n';
import { growsFromOneLine } from '#/ui/growsFromOneLine';
import { Icon } from '#/ui/Icon';
import { inputStartStyle, textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import {
  type ComposerState,
  type ComposerStep,
  composerBackspaceKey,
  composerHidMessages,
  composerSubmit,
  composerTextChange,
} from './composer';
import type { KeyboardInputMode } from './keyboardMode';
import type { IsStray } from './useStrayKeys';

/**
 * Both the input's style and its greatest height use this; if they part, the field cuts a line in
 * half or leaves a gap below the last one.
 */
const LINE_HEIGHT = 20;
const LINES = 3;
const LINES_COMPACT = 2;

type SessionComposerBarProps = {
  mode: KeyboardInputMode;
  /** Keys go one by one although the user would rather compose. */
  forcedDirect: boolean;
  /**
   * Distance from the parent's lower edge, since the bar is positioned absolutely.
   */
  bottom: number;
  sideInset: number;
  /** Both rows side by side. */
  compact: boolean;
  inputRef: Ref<TextInputInstance>;
  /**
   * Belongs to the caller, so a half-written text outlives ComposerLine, which is unmounted
   * whenever the mode is not "suggestions".
   */
  line: Store<ComposerState>;
  isStray: IsStray;
  onToggle: () => void;
  /** Gives whether they left. */
  onHid: (inputs: HidInput[]) => boolean;
  /**
   * Called after each layout that changes the bar, so it follows the line as it grows and the
   * hints as they come and go. Nothing is reported when the bar unmounts.
   */
  onHeight: (height: number) => void;
};

/**
 * Keeps for itself what concerns the frame and the toggle; the rest goes through `composer` to
 * ComposerLine untouched. A new prop that is not destructured here ends up there too.
 */
export function SessionComposerBar({
  mode,
  forcedDirect,
  bottom,
  sideInset,
  compact,
  onToggle,
  onHeight,
  ...composer
}: SessionComposerBarProps) {
  const t = useTexts();
  const composes = mode === 'suggestions';
  const side = space.sm + sideInset;
  // A lone button leaves the picture as much as it can.
  const width = composes || forcedDirect ? { start: side, end: side } : { end: side };
  return (
    <View
      style={[styles.bar, compact && styles.compact, { bottom }, width]}
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
    >
      <View style={[styles.row, compact && styles.compactRow]}>
        {composes && <HintText text={t('session.composer.noPassword')} />}
        {forcedDirect && <HintText text={t('session.composer.forcedDirect')} />}
        <Pressable
          role="button"
          aria-label={t(
            composes ? 'session.composer.toDirectA11y' : 'session.composer.toSuggestionsA11y',
          )}
          aria-disabled={forcedDirect}
          disabled={forcedDirect}
          onPress={onToggle}
          style={({ pressed }) => [styles.toggle, (pressed || forcedDirect) && styles.faded]}
        >
          <Icon
            name={composes ? 'flash-outline' : 'chatbubble-outline'}
            size={16}
            color={sessionColors.text}
          />
          <Text style={styles.toggleText}>
            {t(composes ? 'session.composer.toDirect' : 'session.composer.toSuggestions')}
          </Text>
        </Pressable>
      </View>
      {composes && <ComposerLine {...composer} compact={compact} />}
    </View>
  );
}

/**
 * Takes the free width of its row and so pushes the toggle to the end; a long text wraps instead
 * of shoving the button out.
 */
function HintText({ text }: { text: string }) {
  return <Text style={[styles.hint, textStartStyle()]}>{text}</Text>;
}

type ComposerLineProps = Pick<
  SessionComposerBarProps,
  'inputRef' | 'compact' | 'line' | 'isStray' | 'onHid'
>;

/**
 * Holds no text of its own: the field shows what the store has, and each edit, Backspace or submit
 * goes through `take`.
 */
function ComposerLine({ inputRef, compact, line, isStray, onHid }: ComposerLineProps) {
  const t = useTexts();
  const { text } = useSyncExternalStore(line.subscribe, line.get);
  const { fontScale } = useWindowDimensions();
  // Text grows with the system's font scale, padding does not, so only the lines are multiplied.
  // At scale 1.5 three lines need 3 * 20 * 1.5 = 90, in compact form 2 * 20 * 1.5 = 60, each plus
  // the upper and lower padding.
  const maxHeight = (compact ? LINES_COMPACT : LINES) * LINE_HEIGHT * fontScale + 2 * space.sm;

  // Runs one composer step: the step works out the next state and an action, the action becomes
  // key inputs, and the state is stored only if there was nothing to send or `onHid` says that it
  // left. After a failure the store is as before, so the same text can be sent again.
  const take = (step: (state: ComposerState, now: number) => ComposerStep) => {
    // Read from the store and not from the drawn `text`: two events may come before the next
    // render, and the second has to build on the first.
    const { state: next, action } = step(line.get(), Date.now());
    const inputs = composerHidMessages(action);
    // A line that could not leave stays.
    if (inputs.length === 0 || onHid(inputs)) line.set(next);
  };

  return (
    <View style={[styles.row, styles.line]}>
      <TextInput
        ref={inputRef}
        style={[styles.input, inputStartStyle(), { maxHeight }]}
        value={text}
        onChangeText={(changed) => {
          // A stray change never reaches the store, so the controlled field keeps the text it had.
          if (!isStray()) take((state, now) => composerTextChange(state, changed, now));
        }}
        onKeyPress={({ nativeEvent }) => {
          // Backspace in an empty field changes no text, so `onChangeText` stays silent and this
          // is the only sign of it. With text in the field both handlers run for the same key.
          if (nativeEvent.key === 'Backspace' && !isStray()) take(composerBackspaceKey);
        }}
        onSubmitEditing={() => {
          // Enter ends the text, hence 'last', as DirectCapture passes it for its own Enter. The
          // send button takes the same step without asking `isStray`, for a tap is not a key.
          if (!isStray('last')) take(composerSubmit);
        }}
        submitBehavior="submit"
        returnKeyType="send"
        placeholder={t('session.composer.placeholder')}
        aria-label={t('session.composer.placeholder')}
        placeholderTextColor={sessionColors.faint}
        {...growsFromOneLine}
        autoCapitalize="sentences"
        autoComplete="off"
        importantForAutofill="no"
        disableFullscreenUI
      />
      <Pressable
        role="button"
        aria-label={t('session.composer.send')}
        onPress={() => take(composerSubmit)}
        style={({ pressed }) => [styles.send, pressed && styles.faded]}
      >
        <Icon name="send" size={18} color={sessionColors.onAccent} />
      </Pressable>
    </View>
  );
}

/**
 * Compact reverses the row, so the line comes first and the toggle after it, held to 45% of the
 * width. The line aligns to its lower edge, which keeps the send button at the bottom while the
 * field grows; both start at a height of 40.
 */
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    gap: space.sm,
    padding: space.sm,
    borderRadius: sessionRadius.panel,
    backgroundColor: sessionColors.bar,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
  },
  compact: { flexDirection: 'row-reverse', alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: space.sm },
  compactRow: { maxWidth: '45%', flexShrink: 1 },
  line: { flexGrow: 1, flexShrink: 1, alignItems: 'flex-end' },
  hint: { flex: 1, color: sessionColors.subtext, fontSize: font.label },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    minHeight: 36,
    paddingHorizontal: space.md,
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.raised,
  },
  toggleText: { color: sessionColors.text, fontSize: font.label, fontWeight: '600' },
  faded: { opacity: 0.5 },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 40,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.raised,
    color: sessionColors.text,
    fontSize: font.body,
    lineHeight: LINE_HEIGHT,
  },
  send: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.accent,
  },
});

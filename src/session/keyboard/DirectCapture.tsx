// The hidden field that the phone's keyboard types into when each key leaves at once.
import { type Ref, useEffect, useRef } from 'react';
import { StyleSheet, TextInput, type TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { RemoteControls } from '../input/RemoteControls';
import { pressKey } from '../keys/keyInputs';
import { CAPTURE_SENTINEL, directInputs, UNTOUCHED_FIELD } from './directTyping';

/** Whoever is cut off in the middle of a line types on for a moment: until a pause as long as this. */
const STRAY_MS = 1000;

type DirectCaptureProps = {
  ref: Ref<TextInputInstance>;
  controls: RemoteControls;
  /** It has taken the place of a line that was being composed. */
  interrupts: boolean;
};

export function DirectCapture({ ref, controls, interrupts }: DirectCaptureProps) {
  const t = useTexts();
  const previous = useRef(UNTOUCHED_FIELD);
  const lastStray = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (interrupts) lastStray.current = performance.now();
  }, [interrupts]);

  /** A held modifier belongs to one key. */
  const act = (inputs: HidInput[]) => {
    const now = performance.now();
    if (now - lastStray.current < STRAY_MS) {
      lastStray.current = now;
      return;
    }
    for (const input of inputs) controls.forward(input);
    controls.releaseModifiers();
  };
  const onChangeText = (text: string) => {
    const field = { text, at: performance.now() };
    const inputs = directInputs(field, previous.current, controls.modifiers.get().length > 0);
    previous.current = field;
    if (inputs) act(inputs);
  };

  return (
    <TextInput
      ref={ref}
      aria-label={t('session.toolKeyboard')}
      style={styles.field}
      // Always the same: each change is undone once it has been read.
      value={CAPTURE_SENTINEL}
      onChangeText={onChangeText}
      onSubmitEditing={() => act(pressKey('Enter'))}
      blurOnSubmit={false}
      autoFocus
      caretHidden
      autoCapitalize="none"
      autoCorrect={false}
      // Some keyboards go on with a word that the field no longer holds, unless it seems to be a password.
      keyboardType="visible-password"
      autoComplete="off"
      spellCheck={false}
      disableFullscreenUI
      importantForAutofill="no"
    />
  );
}

const styles = StyleSheet.create({
  field: { position: 'absolute', top: 0, left: 0, width: 1, height: 1, padding: 0, opacity: 0 },
});

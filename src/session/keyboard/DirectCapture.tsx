// The hidden field that the phone's keyboard types into when each key leaves at once.
import { type Ref, useRef } from 'react';
import { StyleSheet, TextInput, type TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { RemoteControls } from '../input/RemoteControls';
import { pressKey } from '../keys/keyInputs';
import { CAPTURE_SENTINEL, directInputs, UNTOUCHED_FIELD } from './directTyping';
import type { IsStray } from './useStrayKeys';

type DirectCaptureProps = {
  ref: Ref<TextInputInstance>;
  controls: RemoteControls;
  isStray: IsStray;
};

export function DirectCapture({ ref, controls, isStray }: DirectCaptureProps) {
  const t = useTexts();
  const previous = useRef(UNTOUCHED_FIELD);

  /** A held modifier belongs to one key. */
  const act = (inputs: HidInput[], key?: 'last') => {
    if (isStray(key)) return;
    for (const input of inputs) controls.forward(input);
    controls.releaseModifiers();
  };
  const onChangeText = (text: string) => {
    const field = { text, at: performance.now() };
    const isShortcut = controls.modifiers.get().length > 0;
    const inputs = directInputs(field, previous.current, isShortcut);
    previous.current = field;
    if (inputs) act(inputs, isShortcut ? 'last' : undefined);
  };

  return (
    <TextInput
      ref={ref}
      aria-label={t('session.toolKeyboard')}
      style={styles.field}
      // Always the same: each change is undone once it has been read.
      value={CAPTURE_SENTINEL}
      onChangeText={onChangeText}
      onSubmitEditing={() => act(pressKey('Enter'), 'last')}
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

// The hidden field that the phone's keyboard types into when each key leaves at once.
import { type Ref, useRef } from 'react';
import { StyleSheet, TextInput, type TextInputInstance } from 'react-native';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { RemoteControls } from '../input/RemoteControls';
import { pressKey } from '../keys/keyInputs';
import { CAPTURE_SENTINEL, directInputs, UNTOUCHED_FIELD } from './directTyping';

type DirectCaptureProps = { ref: Ref<TextInputInstance>; controls: RemoteControls };

export function DirectCapture({ ref, controls }: DirectCaptureProps) {
  const previous = useRef(UNTOUCHED_FIELD);

  /** A held modifier belongs to one key. */
  const act = (inputs: HidInput[]) => {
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

// The hidden field that the phone's keyboard types into when each key leaves at once.
import { type Ref, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, TextInput, type TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { RemoteControls } from '../input/RemoteControls';
import { pressKey } from '../keys/keyInputs';
import {
  afterTyping,
  type DirectField,
  directInputs,
  putBack,
  UNTOUCHED_FIELD,
} from './directTyping';
import type { IsStray } from './useStrayKeys';

type DirectCaptureProps = {
  ref: Ref<TextInputInstance>;
  controls: RemoteControls;
  isStray: IsStray;
};

export function DirectCapture({ ref, controls, isStray }: DirectCaptureProps) {
  const t = useTexts();
  // What it holds by now, and what is drawn: keyboards may change it again in between.
  const field = useRef(UNTOUCHED_FIELD);
  const [value, setValue] = useState(UNTOUCHED_FIELD.text);
  const hold = (now: DirectField) => {
    field.current = now;
    setValue(now.text);
  };
  const beginAnew = () => hold(putBack(field.current));
  const onPress = useEffectEvent(beginAnew);
  useEffect(() => controls.presses.subscribe(onPress), [controls]);

  /** Gives whether the remote machine goes on with the same text. */
  const act = (inputs: HidInput[], key?: 'last'): boolean => {
    if (isStray(key)) return false;
    const hasLeft = inputs.every(controls.forward);
    // A held modifier belongs to one key.
    controls.releaseModifiers();
    return hasLeft && key !== 'last';
  };
  const onChangeText = (text: string) => {
    const isShortcut = controls.modifiers.get().length > 0;
    const inputs = directInputs(text, field.current, isShortcut);
    hold(afterTyping(text, field.current));
    if (inputs && !act(inputs, isShortcut ? 'last' : undefined)) beginAnew();
  };
  const onSubmitEditing = () => {
    act(pressKey('Enter'), 'last');
    hold({ ...putBack(field.current), isWordOpen: false });
  };

  return (
    <TextInput
      ref={ref}
      aria-label={t('session.toolKeyboard')}
      style={styles.field}
      value={value}
      onChangeText={onChangeText}
      onSubmitEditing={onSubmitEditing}
      blurOnSubmit={false}
      autoFocus
      caretHidden
      autoCapitalize="none"
      autoCorrect={false}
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

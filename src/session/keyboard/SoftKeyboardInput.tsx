// What the phone's own keyboard types into while it is open over the picture.
import { useEffect, useRef } from 'react';
import type { TextInputInstance } from 'react-native';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { holdTypingFocus } from '#/platform/input/typingFocus';
import { useSettings } from '#/settings/SettingsProvider';
import type { ViewSize } from '../geometry/pictureRect';
import { useSession } from '../ground/SessionContext';
import type { RemoteControls } from '../input/RemoteControls';
import { useDeliver } from '../input/useDeliver';
import { DirectCapture } from './DirectCapture';
import { nextKeyboardInputMode } from './keyboardMode';
import { sessionComposerLayout } from './keyboardRoom';
import { SessionComposerBar } from './SessionComposerBar';
import type { SoftKeyboard } from './useSoftKeyboard';
import { useStrayKeys } from './useStrayKeys';

/** A field that has only just come can't take the focus yet. */
const FOCUS_MS = 80;

type SoftKeyboardInputProps = {
  keyboard: SoftKeyboard;
  controls: RemoteControls;
  screen: ViewSize;
};

export function SoftKeyboardInput({ keyboard, controls, screen }: SoftKeyboardInputProps) {
  const { mode, height, setComposerHeight, line } = keyboard;
  const { settings, updateSettings } = useSettings();
  const { bars, secureDesktop } = useSession();
  const deliver = useDeliver();
  const capture = useRef<TextInputInstance>(null);
  const composer = useRef<TextInputInstance>(null);
  const forcedDirect = mode === 'direct' && settings.keyboardInputMode === 'suggestions';
  // A prompt comes unasked. Into a field for a secret people go by themselves, and type at once.
  const isStray = useStrayKeys(forcedDirect, () => secureDesktop && line.get().text !== '');

  useEffect(() => {
    const field = mode === 'direct' ? capture : composer;
    const focus = setTimeout(() => {
      field.current?.focus();
      void ScreenRecord.forceShowKeyboard();
    }, FOCUS_MS);
    return () => clearTimeout(focus);
  }, [mode]);
  useEffect(() => {
    const letGo = holdTypingFocus();
    return () => {
      letGo();
      void ScreenRecord.forceHideKeyboard();
    };
  }, []);

  // The session reaches down behind the navigation bar, as the keyboard does.
  const layout = sessionComposerLayout({ ...screen, keyboardHeight: height, bottomInset: 0 });
  return (
    <>
      {mode === 'direct' && <DirectCapture ref={capture} controls={controls} isStray={isStray} />}
      <SessionComposerBar
        {...layout}
        // The bottom bar stays in reach where no keyboard covers it.
        bottom={Math.max(layout.bottom, bars.bottom)}
        mode={mode}
        forcedDirect={forcedDirect}
        inputRef={composer}
        line={line}
        isStray={isStray}
        onToggle={() => updateSettings({ keyboardInputMode: nextKeyboardInputMode(mode) })}
        onHid={deliver}
        onHeight={setComposerHeight}
      />
    </>
  );
}

// What the phone's own keyboard types into while it is open over the picture.
import { useEffect, useRef, useState } from 'react';
import type { TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { holdTypingFocus } from '#/platform/input/typingFocus';
import { useSettings } from '#/settings/SettingsProvider';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { ViewSize } from '../geometry/pictureRect';
import { useSession } from '../ground/SessionContext';
import type { RemoteControls } from '../input/RemoteControls';
import { DirectCapture } from './DirectCapture';
import { nextKeyboardInputMode } from './keyboardMode';
import { sessionComposerLayout } from './keyboardRoom';
import { SessionComposerBar } from './SessionComposerBar';
import type { SoftKeyboard } from './useSoftKeyboard';

/** A field that has only just come can't take the focus yet. */
const FOCUS_MS = 80;

type SoftKeyboardInputProps = {
  keyboard: SoftKeyboard;
  controls: RemoteControls;
  screen: ViewSize;
};

export function SoftKeyboardInput({ keyboard, controls, screen }: SoftKeyboardInputProps) {
  const { mode, height, setComposerHeight, line, setLine } = keyboard;
  const { settings, updateSettings } = useSettings();
  const t = useTexts();
  const { bars, viewOnly, showToast } = useSession();
  const capture = useRef<TextInputInstance>(null);
  const composer = useRef<TextInputInstance>(null);
  const [hasComposed, setHasComposed] = useState(false);
  if (mode === 'suggestions' && !hasComposed) setHasComposed(true);
  const forcedDirect = mode === 'direct' && settings.keyboardInputMode === 'suggestions';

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

  const deliver = (inputs: HidInput[]) => {
    // All of it, or none: nothing cuts the line in between.
    const hasLeft = inputs.every(controls.forward);
    if (!hasLeft) showToast(t(viewOnly ? 'session.viewOnlyActive' : 'errors.network'), 'problem');
    return hasLeft;
  };

  // The session reaches down behind the navigation bar, as the keyboard does.
  const layout = sessionComposerLayout({ ...screen, keyboardHeight: height, bottomInset: 0 });
  return (
    <>
      {mode === 'direct' && (
        <DirectCapture
          ref={capture}
          controls={controls}
          interrupts={forcedDirect && hasComposed && line.text !== ''}
        />
      )}
      <SessionComposerBar
        {...layout}
        // The bottom bar stays in reach where no keyboard covers it.
        bottom={Math.max(layout.bottom, bars.bottom)}
        mode={mode}
        forcedDirect={forcedDirect}
        inputRef={composer}
        line={line}
        onLine={setLine}
        onToggle={() => updateSettings({ keyboardInputMode: nextKeyboardInputMode(mode) })}
        onHid={deliver}
        onHeight={setComposerHeight}
      />
    </>
  );
}

// Which keyboards and mice are attached to this device.
import { useEffect, useState } from 'react';
import { HardwareInput } from '#/platform/input/HardwareInput';
import type { HardwareInputState } from '#/platform/input/hardwareEvents';

export function useAttachedInput(): HardwareInputState {
  const [attached, setAttached] = useState({ hasKeyboard: false, hasMouse: false });
  useEffect(() => {
    // The subscription starts before the question is asked, so a report that comes in first is
    // newer than the answer, which is then dropped. Cleanup sets the same flag, so an answer after
    // unmount changes nothing.
    let isAnswerLate = false;
    const stop = HardwareInput.onDevices((state) => {
      isAnswerLate = true;
      setAttached(state);
    });
    void HardwareInput.getInputState().then((state) => {
      if (!isAnswerLate) setAttached(state);
    });
    return () => {
      isAnswerLate = true;
      stop();
    };
  }, []);
  return attached;
}

// A run that ended with the app's process could not tidy up after itself; the next start does.
import { removeHalfCopies } from '#/files/phone/documentCopies';
import { sweepScratchFiles } from '#/files/phone/storage';
import { RemoteControl } from '#/platform/input/RemoteControl';
import { ScreenPrivacy } from '#/platform/window/ScreenPrivacy';

export function clearLeftovers(): void {
  void RemoteControl.restorePreviousIme();
  void ScreenPrivacy.restoreIfNeeded();
  void removeHalfCopies().then(sweepScratchFiles);
}

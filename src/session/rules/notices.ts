// The short notices that answer what the viewer has just done.
import type { TextKey } from '#/i18n/i18n';
import type { ApproveUacFailure } from '#/webrtc/channels/hidMessages';

export const TOAST_MS = 4000;

/** How the clipboard button ended: what was read, and whether it left the phone. */
export type PasteOutcome = { kind: 'text'; value: string; sent: boolean } | { kind: 'error' };

/** The text of "empty" has a form of its own for tablets. */
export function clipboardToastKey(outcome: PasteOutcome): TextKey {
  if (outcome.kind === 'error') return 'session.clipboard.readFailed';
  if (outcome.value === '') return 'session.clipboard.empty';
  return outcome.sent ? 'session.clipboard.sent' : 'errors.network';
}

export function approveUacFailureKey(reason: ApproveUacFailure | undefined): TextKey {
  switch (reason) {
    case 'optin_disabled':
      return 'session.uacApproveFailedOptin';
    case 'prompt_hidden':
      return 'session.uacApproveFailedHidden';
    default:
      return 'session.uacApproveFailedGeneric';
  }
}

/** Which clipboard image shows once one was saved: one that failed stays, as does a newer one. */
export function imageAfterSave<Image>(
  shown: Image | null,
  saved: Image,
  succeeded: boolean,
): Image | null {
  return succeeded && shown === saved ? null : shown;
}

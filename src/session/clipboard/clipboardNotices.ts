// What the viewer is told after a paste, and which clipboard image stays on show.
import type { TextKey } from '#/i18n/i18n';

/** How the clipboard button ended: what was read, and whether it left the phone. */
export type PasteOutcome =
  | { kind: 'text'; value: string; sent: boolean }
  /** The host takes none of this length. */
  | { kind: 'tooLong' }
  | { kind: 'error' };

/** The text of "empty" has a form of its own for tablets. */
export function clipboardToastKey(outcome: PasteOutcome): TextKey {
  if (outcome.kind === 'error') return 'session.clipboard.readFailed';
  if (outcome.kind === 'tooLong') return 'session.clipboard.tooLong';
  if (outcome.value === '') return 'session.clipboard.empty';
  return outcome.sent ? 'session.clipboard.sent' : 'errors.network';
}

/** Which clipboard image shows once one was saved: one that failed stays, as does a newer one. */
export function imageAfterSave<Image>(
  shown: Image | null,
  saved: Image,
  succeeded: boolean,
): Image | null {
  return succeeded && shown === saved ? null : shown;
}

// What the viewer keeps itself from doing: it only watches, or leaves files and clipboard alone. The
// host may tighten either of the two, and never loosen it.
import type { TextKey } from '#/i18n/i18n';
import type { PermLevel, PostureState } from '#/webrtc/channels/hidMessages';

export type ViewerPosture = { viewOnly: boolean; permLevel: PermLevel };

const RESTRICTED: PermLevel = 'no_files_clipboard';

/** The posture after the host's report, and which of the viewer's choices the host must hear again. */
export function reconcilePosture(
  current: ViewerPosture,
  reported: PostureState,
): { next: ViewerPosture; reaffirmViewOnly: boolean; reaffirmPermLevel: boolean } {
  const restricted = current.permLevel === RESTRICTED;
  return {
    next: {
      viewOnly: current.viewOnly || reported.viewOnly === true,
      permLevel: restricted || reported.permLevel === RESTRICTED ? RESTRICTED : 'full',
    },
    reaffirmViewOnly: current.viewOnly && reported.viewOnly === false,
    reaffirmPermLevel: restricted && reported.permLevel === 'full',
  };
}

export function isFilesBlocked({ viewOnly, permLevel }: ViewerPosture): boolean {
  return viewOnly || permLevel === RESTRICTED;
}

/** Whoever may not take files from the remote machine may not photograph its screen either. */
export function shouldBlockCapture(posture: ViewerPosture): boolean {
  return isFilesBlocked(posture);
}

export function filesBlockedNoticeKey(
  posture: ViewerPosture,
  what: 'files' | 'clipboard' = 'files',
): TextKey | null {
  if (!isFilesBlocked(posture)) return null;
  if (what === 'clipboard') {
    return posture.viewOnly
      ? 'permLevel.clipboardBlockedByViewOnly'
      : 'permLevel.clipboardBlockedByRestriction';
  }
  return posture.viewOnly
    ? 'permLevel.filesBlockedByViewOnly'
    : 'permLevel.filesBlockedByRestriction';
}

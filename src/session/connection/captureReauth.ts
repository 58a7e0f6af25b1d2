// A phone host whose screen capture Android interrupted must have it allowed again by someone there.

export type CaptureReauthView = 'none' | 'pending' | 'not_validated';

/** A phone that says nothing more for this long is taken for one that nobody looks at. */
export const CAPTURE_REAUTH_STALE_MS = 90_000;

export function captureReauthViewFor(report: {
  pending: boolean;
  /** Why it was not allowed. */
  reason?: string | undefined;
}): CaptureReauthView {
  if (report.pending) return 'pending';
  return report.reason ? 'not_validated' : 'none';
}

export function staleCaptureReauthView(view: CaptureReauthView): CaptureReauthView {
  return view === 'pending' ? 'not_validated' : view;
}

export function captureReauthOffersRetry(view: CaptureReauthView): boolean {
  return view === 'not_validated';
}

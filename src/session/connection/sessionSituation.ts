// Where a session stands, in one word that the top bar and the overlays both follow.

import type { LastHost } from '#/auth/useLastHost';
import type { TextKey } from '#/i18n/i18n';
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import { type CaptureReauthView, captureReauthOffersRetry } from './captureReauth';
import { type SessionErrorKey, sessionEndStatusLabel } from './sessionEnd';

type Status = ConnectionStatus['status'];

/** For whom a session waits. */
export type Waits = {
  awaitingConsent: boolean;
  awaitingApproval: boolean;
  captureReauth: CaptureReauthView;
};

export const NO_WAITS: Waits = {
  awaitingConsent: false,
  awaitingApproval: false,
  captureReauth: 'none',
};

export type SessionSituation =
  Status | 'awaitingApproval' | 'captureNotValidated' | 'capturePending' | 'awaitingConsent';

/** What can still be waited for under a status. */
export function waitsUnder(status: Status, waits: Waits): Waits {
  switch (status) {
    case 'connecting':
      return waits;
    case 'reconnecting':
      return { ...NO_WAITS, awaitingApproval: waits.awaitingApproval };
    case 'connected':
      // A phone may lose its picture in the middle of a session.
      return { ...NO_WAITS, captureReauth: waits.captureReauth };
    default:
      return NO_WAITS;
  }
}

export function sessionSituation(status: Status, waits: Waits): SessionSituation {
  const { awaitingApproval, captureReauth, awaitingConsent } = waitsUnder(status, waits);
  if (awaitingApproval) return 'awaitingApproval';
  if (captureReauthOffersRetry(captureReauth)) return 'captureNotValidated';
  if (captureReauth === 'pending') return 'capturePending';
  return awaitingConsent ? 'awaitingConsent' : status;
}

/** Nothing is left to do but to leave. */
export function isSessionOver(situation: SessionSituation): boolean {
  return situation === 'failed' || situation === 'disconnected';
}

const STATUS_TEXTS: Record<Exclude<SessionSituation, 'failed'>, TextKey> = {
  connected: 'session.connectedTo',
  connecting: 'session.connectingTo',
  reconnecting: 'session.reconnecting',
  disconnected: 'session.disconnected',
  awaitingApproval: 'session.approvalPendingTitle',
  captureNotValidated: 'session.captureNotValidatedTitle',
  capturePending: 'session.captureReauthStatus',
  awaitingConsent: 'session.awaitingConsentStatus',
};

/** The top bar's text; some name the host by the value `id`. */
export function sessionStatusText(
  situation: SessionSituation,
  errorKey: SessionErrorKey | null,
): TextKey {
  return situation === 'failed' ? sessionEndStatusLabel(errorKey) : STATUS_TEXTS[situation];
}

/** A stored name belongs to the host that was reached last, and to no other. */
export function hostLabel(hostId: string, { lastHostId, lastHostName }: LastHost): string {
  return (lastHostId === hostId && lastHostName) || hostId;
}

/** The empty picture shows a spinner while the machines are at work, not while people are. */
export function videoPlaceholderSpinnerVisible(situation: SessionSituation): boolean {
  return ['connecting', 'connected', 'reconnecting'].includes(situation);
}

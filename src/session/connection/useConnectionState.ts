// Follows how the connection comes up, what it waits for and why it ended.
import { useEffect, useEffectEvent, useState } from 'react';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { type ConnectionStatus, together } from '#/webrtc/CallbackSlots';
import type { WebRTCClient } from '#/webrtc/WebRTCClient';
import type { Connection } from './ConnectionContext';
import {
  CAPTURE_REAUTH_STALE_MS,
  captureReauthViewFor,
  staleCaptureReauthView,
} from './captureReauth';
import { refusalMessageKey, type SessionErrorKey, sharingStoppedMessageKey } from './sessionEnd';
import { NO_WAITS, sessionSituation, type Waits, waitsUnder } from './sessionSituation';
import { useSafetyCode } from './useSafetyCode';

type Status = ConnectionStatus['status'];

type Progress = {
  status: Status;
  waits: Waits;
  connectedSince: number | null;
  /** How often the connection was reported to be up: each time it may be another one. */
  connections: number;
};

const AT_FIRST: Progress = {
  status: 'connecting',
  waits: NO_WAITS,
  connectedSince: null,
  connections: 0,
};

type ConnectionState = Connection & {
  status: Status;
  /** The session could not even be asked for. */
  fail: (errorKey: SessionErrorKey) => void;
};

export function useConnectionState(
  client: (BorrowedClient & Pick<WebRTCClient, 'retryConnection'>) | null,
  /** The picture is a phone's camera. */
  isCamera: boolean,
): ConnectionState {
  const [progress, setProgress] = useState(AT_FIRST);
  const [end, setEnd] = useState<Pick<Connection, 'errorKey' | 'errorDetail'>>({
    errorKey: null,
    errorDetail: null,
  });
  const { waits, connectedSince, connections } = progress;
  // A session that has a reason for its end keeps it, whatever the server says afterwards.
  const status = end.errorKey ? 'failed' : progress.status;
  const safetyCode = useSafetyCode(client, status === 'connected' ? connections : 0);

  const sharingStopped = useEffectEvent(() => sharingStoppedMessageKey(isCamera));
  useEffect(() => {
    if (!client) return;
    const wait = (change: Partial<Waits>) =>
      setProgress((now) => ({ ...now, waits: { ...now.waits, ...change } }));
    const stop = (errorKey: SessionErrorKey, errorDetail: string | null = null) =>
      setEnd({ errorKey, errorDetail });

    return together(
      client.onStateChange.listen((report) =>
        setProgress((now) => afterReport(now, report.status)),
      ),
      client.onAwaitingHostDecision.listen(() => wait({ awaitingConsent: true })),
      client.onApprovalPending.listen(() =>
        wait({ awaitingConsent: false, awaitingApproval: true }),
      ),
      client.onApprovalApproved.listen(() => wait({ awaitingApproval: false })),
      client.onCaptureReauth.listen((pending, reason) =>
        wait({ captureReauth: captureReauthViewFor({ pending, reason }) }),
      ),
      // It comes and goes with its connection, and a new one brings a picture. A report of "connected"
      // may speak of the one that has lost it.
      client.onHidChannelState.listen(() => wait({ captureReauth: 'none' })),
      client.onConnectionRefused.listen((reason) => stop(refusalMessageKey(reason))),
      client.onApprovalRejected.listen((reason) =>
        stop('errors.approvalDenied', reason?.trim() || null),
      ),
      client.onApprovalExpired.listen(() => stop('errors.approvalExpired')),
      client.onEndedByHost.listen(() => stop('errors.endedByHost')),
      client.onSessionTerminated.listen(() => stop('errors.accessRevoked')),
      client.onSharingStopped.listen(() => stop(sharingStopped())),
      client.onGuestTokenRequired.listen(() => stop('errors.guestTokenRequired')),
      client.onGuestDenied.listen(() => stop('errors.guestDenied')),
      client.onGuestCannotView.listen(() => stop('errors.guestCannotView')),
      client.onGuestEnded.listen(() => stop('errors.guestEnded')),
      client.onEmailNotVerified.listen(() => stop('errors.emailNotVerified')),
      client.onSolicitationRateLimited.listen(() => stop('errors.solicitationRateLimited')),
    );
  }, [client]);

  const setCaptureReauth = (change: (now: Waits['captureReauth']) => Waits['captureReauth']) =>
    setProgress((now) => ({
      ...now,
      waits: { ...now.waits, captureReauth: change(now.waits.captureReauth) },
    }));

  const isCapturePending = waits.captureReauth === 'pending';
  const giveUpOnCapture = useEffectEvent(() => setCaptureReauth(staleCaptureReauthView));
  useEffect(() => {
    if (!isCapturePending) return;
    const stale = setTimeout(() => giveUpOnCapture(), CAPTURE_REAUTH_STALE_MS);
    return () => clearTimeout(stale);
  }, [isCapturePending]);

  return {
    ...waits,
    ...end,
    status,
    situation: sessionSituation(status, waits),
    connectedSince,
    safetyCode,
    retryCapture: () => {
      setCaptureReauth(() => 'none');
      client?.retryConnection().catch((error: unknown) => {
        console.warn('[Session] Réessayer (HOST.2) a échoué :', error);
      });
    },
    fail: (errorKey) => setEnd({ errorKey, errorDetail: null }),
  };
}

function afterReport(now: Progress, status: Status): Progress {
  const isUp = status === 'connected';
  const { captureReauth } = now.waits;
  return {
    status,
    waits: { ...waitsUnder(status, now.waits), captureReauth },
    connectedSince: now.connectedSince ?? (isUp ? Date.now() : null),
    connections: now.connections + (isUp ? 1 : 0),
  };
}

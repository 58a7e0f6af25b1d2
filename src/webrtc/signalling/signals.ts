// What the signalling server says about a request and its session, read once as it arrives.
import { asId, asNumber, asObject, asText } from '#/common/json';
import type { IceCandidate } from '#/platform/webrtc/peerTypes';

/**
 * Checking event narrows a signal to its own fields. An optional field is undefined when the
 * payload held no usable value for it.
 */
export type Signal =
  | { event: 'connection:response'; accepted: boolean }
  | { event: 'sdp:answer'; sdp: string }
  | { event: 'ice:candidate'; candidate: IceCandidate }
  | { event: 'connection:error'; code?: string; error?: string }
  | { event: 'connection:refused'; reason: 'declined' | 'timeout' }
  | { event: 'capture:reauth'; clientId?: string; pending: boolean; reason?: string }
  | { event: 'connection:sent'; pendingApproval: boolean; requestId?: string }
  | { event: 'connection:approved-by-admin'; requestId?: string }
  | { event: 'connection:offer-refresh'; requestId?: string }
  | { event: 'connection:rejected-by-admin'; requestId?: string; reason?: string }
  | { event: 'connection:expired'; requestId?: string }
  | { event: 'session:ended' }
  | { event: 'session:terminated'; reason: string }
  | { event: 'client:offline'; clientId?: string }
  | { event: 'host:superseded'; clientId?: string };

/**
 * Undefined means that the listener is told nothing: either the event is not one of these, or it
 * lacks what it is useless without. A payload that is no object reads as an empty one, so
 * session:ended needs none.
 */
export function readSignal(event: string, payload: unknown): Signal | undefined {
  const fields = asObject(payload) ?? {};
  const clientId = asId(fields.clientId);
  const reason = asText(fields.reason);
  const requestId = asId(fields.requestId);
  switch (event) {
    case 'connection:response':
      // Only a literal true accepts; a missing field, 1 or "true" counts as a no.
      return { event, accepted: fields.accepted === true };
    case 'sdp:answer': {
      const sdp = asText(fields.sdp);
      // Without its text there is no answer to apply, so the whole signal is dropped.
      return sdp === undefined ? undefined : { event, sdp };
    }
    case 'ice:candidate': {
      const candidate = readCandidate(fields.candidate);
      return candidate && { event, candidate };
    }
    case 'connection:error':
      return { event, code: asText(fields.code), error: asText(fields.error) };
    case 'connection:refused':
      // Anything but "timeout" counts as declined, a missing reason included.
      return { event, reason: reason === 'timeout' ? 'timeout' : 'declined' };
    case 'capture:reauth':
      return { event, clientId, pending: fields.pending === true, reason };
    case 'connection:sent':
      // A missing or different status means that no administrator has to approve.
      return { event, pendingApproval: fields.status === 'pending_approval', requestId };
    case 'connection:rejected-by-admin':
      return { event, requestId, reason };
    case 'connection:approved-by-admin':
    case 'connection:offer-refresh':
    case 'connection:expired':
      return { event, requestId };
    case 'session:ended':
      return { event };
    case 'session:terminated':
      // The type promises a reason here, so a missing one gets this default.
      return { event, reason: reason ?? 'unattended_revoked' };
    case 'client:offline':
    case 'host:superseded':
      return { event, clientId };
    default:
      return undefined;
  }
}

/**
 * Only the candidate text is required; the other fields become null when absent. An sdpMLineIndex
 * of 0, the first media section, survives because ?? replaces only null and undefined.
 */
export function readCandidate(value: unknown): IceCandidate | undefined {
  const record = asObject(value);
  const candidate = asText(record?.candidate);
  if (!record || candidate === undefined) return undefined;
  return {
    candidate,
    sdpMid: asText(record.sdpMid) ?? null,
    sdpMLineIndex: asNumber(record.sdpMLineIndex) ?? null,
    usernameFragment: asText(record.usernameFragment) ?? null,
  };
}

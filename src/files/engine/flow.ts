// How fast a file may be sent: the limits, and the arithmetic of the receiver's acknowledgements.
import type { DataChannel } from '#/platform/webrtc/peerTypes';

const MiB = 1024 * 1024;

export const CHUNK_SIZE = 64 * 1024;
/** No chunk is sent while the channel holds more than this. */
export const HIGH_WATER_MARK = MiB / 2;
/** The most that is sent beyond what the receiver confirmed. */
export const MAX_IN_FLIGHT_BYTES = 8 * MiB;
const ACK_EVERY_BYTES = 4 * MiB;
const ACK_EVERY_MS = 250;

/** `peerReceived` stays null with a peer that never acknowledges. */
type FlowState = { peerReceived: number | null };

export const INITIAL_FLOW_STATE: FlowState = { peerReceived: null };

export function noteAck(flow: FlowState, bytes: number): FlowState {
  if (bytes < 0) return flow;
  return { peerReceived: Math.max(flow.peerReceived ?? 0, Math.floor(bytes)) };
}

export function shouldAck(received: number, acked: number, now: number, ackedAt: number): boolean {
  if (received <= acked) return false;
  return received - acked >= ACK_EVERY_BYTES || now - ackedAt >= ACK_EVERY_MS;
}

export function mustThrottle(sent: number, { peerReceived }: FlowState): boolean {
  return peerReceived !== null && sent - peerReceived >= MAX_IN_FLIGHT_BYTES;
}

/** What has really left: what the peer confirmed, or else what the channel no longer holds. */
export function progressBytes(sent: number, buffered: number, { peerReceived }: FlowState): number {
  return peerReceived === null ? Math.max(0, sent - buffered) : Math.min(peerReceived, sent);
}

export function peerMoved(earlier: FlowState, later: FlowState): boolean {
  return (later.peerReceived ?? -1) > (earlier.peerReceived ?? -1);
}

export function peerHasAll(total: number, { peerReceived }: FlowState): boolean {
  return peerReceived !== null && peerReceived >= total;
}

/** Calls back whenever the channel has drained to its threshold; gives the way to stop. */
export type DrainSubscriber = (callback: () => void) => () => void;

export function makeDrainSubscriber(channel: DataChannel, threshold: number): DrainSubscriber {
  channel.bufferedAmountLowThreshold = threshold;
  return (callback) => {
    channel.addEventListener('bufferedamountlow', callback);
    return () => channel.removeEventListener('bufferedamountlow', callback);
  };
}

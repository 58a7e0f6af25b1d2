// How the host stands with the signalling server, and the status that its user sees.

/** "connected": the server has acknowledged the host. "offline": it has turned the host away, and only a
 * new run leads back. */
export type HostSignalingState = 'connected' | 'reconnecting' | 'offline';

export type HostStatus =
  'idle' | 'starting' | 'online' | 'viewer-connected' | 'reconnecting' | 'offline' | 'error';

/** A viewer who is in shows first: it needs no server to stay. */
export function statutAffiche(viewerConnected: boolean, state: HostSignalingState): HostStatus {
  if (viewerConnected) return 'viewer-connected';
  return state === 'connected' ? 'online' : state;
}

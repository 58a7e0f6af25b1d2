// What other parts of the app ask of the phone as a host. Sharing this phone is not built yet, so
// the host is always at rest.
export type MobileHostState = {
  status:
    | 'idle'
    | 'starting'
    | 'online'
    | 'viewer-connected'
    | 'reconnecting'
    | 'offline'
    | 'error';
  /** Viewers connected to this phone, view-only ones included. */
  viewerCount: number;
  stop: () => Promise<void>;
};

const AT_REST: MobileHostState = { status: 'idle', viewerCount: 0, stop: async () => undefined };

export function useHost(): MobileHostState {
  return AT_REST;
}

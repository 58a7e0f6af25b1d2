// What a road into a session hands over, and the session screen is opened with.
export type SessionRouteParams = {
  /** The client ID of the device to see and control. */
  hostId: string;
  /** The name under which it becomes the last connection; without one it doesn't. */
  hostName?: string | undefined;
  /** The signed-in user's access token: the account's, or the technician's on a client station. */
  jwtToken: string;
  /** A guest or unattended token, when the road gave one. */
  connectToken?: string | undefined;
  tokenKind?: 'guest' | 'unattended' | undefined;
  /** A session with the tools and no screen sharing. */
  toolsOnly?: boolean | undefined;
};

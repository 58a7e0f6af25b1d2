// The shell's single navigation value: which screen shows, and what it was opened with.
export type SessionRouteParams = {
  /** The client ID of the device to see and control. */
  hostId: string;
  /** The signed-in user's access token: the account's, or the technician's on a client station. */
  jwtToken: string;
  /** A guest or unattended token, when the road into the session gave one. */
  connectToken?: string | undefined;
  tokenKind?: 'guest' | 'unattended' | undefined;
  /** A session with the tools and no screen sharing. */
  toolsOnly?: boolean | undefined;
};

export type SimpleRouteName =
  | 'login'
  | 'stationEnroll'
  | 'devices'
  | 'host'
  | 'stationSettings'
  | 'settings'
  | 'contacts'
  | 'history';

export type Route =
  | { name: SimpleRouteName }
  | ({ name: 'session' } & SessionRouteParams)
  | { name: 'interventions'; clientId: string; from: 'devices' | 'contacts' };

export type RouteName = Route['name'];

export function simpleRoute(name: SimpleRouteName): Route {
  return { name };
}

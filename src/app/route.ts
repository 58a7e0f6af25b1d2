// The shell's single navigation value: which screen shows, and what it was opened with.
import type { SessionRouteParams } from '#/session/ground/SessionRouteParams';

export type SimpleRouteName =
  | 'login'
  | 'stationEnroll'
  | 'devices'
  | 'host'
  | 'stationSettings'
  | 'settings'
  | 'contacts'
  | 'history';

export type ScreenRoute =
  | { name: SimpleRouteName }
  | ({ name: 'session' } & SessionRouteParams)
  | { name: 'interventions'; clientId: string; from: 'devices' | 'contacts' };

/** "failed": the screen there has thrown. */
export type Route = ScreenRoute | { name: 'failed'; at: ScreenRoute };

export type RouteName = ScreenRoute['name'];

export function simpleRoute(name: SimpleRouteName): ScreenRoute {
  return { name };
}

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

export type Route =
  | { name: SimpleRouteName }
  | ({ name: 'session' } & SessionRouteParams)
  | { name: 'interventions'; clientId: string; from: 'devices' | 'contacts' };

export type RouteName = Route['name'];

export function simpleRoute(name: SimpleRouteName): Route {
  return { name };
}

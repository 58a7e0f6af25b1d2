/*
 * Checks the rules for modes and routes as tables, without drawing a screen. The first table turns
 * start-up facts into a mode; the second takes a mode and a context and compares the full set of
 * allowed routes, so a route too many fails as well as one too few. It also holds `homeRouteFor`
 * to `isRouteAllowed`.
 */
import { type AppMode, deduceAppMode, homeRouteFor, isRouteAllowed } from './appMode';
import type { RouteName } from './route';

// Quick support wins whatever the station's state, even while that is still loading.
test.each([
  [true, 'loading', 'quicksupport'],
  [true, 'present', 'quicksupport'],
  [false, 'loading', 'loading'],
  [false, 'present', 'clientStation'],
  [false, 'absent', 'account'],
] as const)(
  'quick support %s with a station %s runs as %s',
  (isQuickSupport, stationLoad, mode) => {
    expect(deduceAppMode({ isQuickSupport, stationLoad })).toBe(mode);
  },
);

/**
 * The filter below keeps this order, so the expected strings must list their routes in it too.
 */
const ROUTES: RouteName[] = [
  'login',
  'stationEnroll',
  'devices',
  'host',
  'stationSettings',
  'settings',
  'contacts',
  'history',
  'interventions',
  'session',
];

test.each<[AppMode, boolean, boolean, string]>([
  ['account', false, false, 'login stationEnroll'],
  ['account', true, false, 'devices host settings contacts history interventions session'],
  ['clientStation', true, false, 'host stationSettings'],
  ['clientStation', true, true, 'devices host stationSettings session'],
  ['loading', true, true, ''],
  ['quicksupport', true, true, ''],
])(
  '%s (signed in %s, technician %s) may show: %s',
  (mode, authenticated, technicianActive, allowed) => {
    const context = { authenticated, technicianActive };
    expect(ROUTES.filter((route) => isRouteAllowed(mode, route, context)).join(' ')).toBe(allowed);
    // Null for `loading` and `quicksupport`, which have no home to check.
    const home = homeRouteFor(mode, context);
    if (home) expect(isRouteAllowed(mode, home, context)).toBe(true);
  },
);

// In which mode the app runs, and which screens it may show there.
import type { RouteName, SimpleRouteName } from './route';

export type AppMode = 'quicksupport' | 'loading' | 'clientStation' | 'account';

/**
 * `isRouteAllowed` reads one of these per mode: `technicianActive` for a client station,
 * `authenticated` for an account.
 */
export type RouteContext = {
  /** An access token exists: the account's or a technician's. */
  authenticated: boolean;
  technicianActive: boolean;
};

export function deduceAppMode(facts: {
  isQuickSupport: boolean;
  stationLoad: 'loading' | 'absent' | 'present';
}): AppMode {
  if (facts.isQuickSupport) return 'quicksupport';
  // Must come before the last line, or a station still being loaded would run as an account until
  // it was found.
  if (facts.stationLoad === 'loading') return 'loading';
  return facts.stationLoad === 'present' ? 'clientStation' : 'account';
}

const SIGNED_OUT: readonly RouteName[] = ['login', 'stationEnroll'];
const STATION: readonly RouteName[] = ['host', 'stationSettings'];
const TECHNICIAN: readonly RouteName[] = ['devices', 'session'];

export function isRouteAllowed(mode: AppMode, route: RouteName, context: RouteContext): boolean {
  switch (mode) {
    case 'clientStation':
      // A technician adds routes and takes none away. `authenticated` plays no part here.
      return STATION.includes(route) || (context.technicianActive && TECHNICIAN.includes(route));
    case 'account':
      // Signed in, an account may show whatever is not excluded, so a new route name is allowed at
      // once; signed out, it must be listed.
      return context.authenticated
        ? !SIGNED_OUT.includes(route) && route !== 'stationSettings'
        : SIGNED_OUT.includes(route);
    default:
      return false;
  }
}

/**
 * A home must itself be allowed in the same mode and context.
 */
export function homeRouteFor(
  mode: AppMode,
  context: Pick<RouteContext, 'authenticated'>,
): SimpleRouteName | null {
  switch (mode) {
    case 'clientStation':
      return 'host';
    case 'account':
      return context.authenticated ? 'devices' : 'login';
    default:
      return null;
  }
}

/**
 * Answers for each mode, even those that allow no settings; a caller that may be in one must ask
 * `isRouteAllowed` first.
 */
export function settingsRouteFor(mode: AppMode): 'stationSettings' | 'settings' {
  return mode === 'clientStation' ? 'stationSettings' : 'settings';
}

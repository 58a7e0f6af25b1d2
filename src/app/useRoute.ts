// The screen that shows, kept within what the app's mode allows.
import { useState } from 'react';
import { type AppMode, homeRouteFor, isRouteAllowed, type RouteContext } from './appMode';
import { type Route, simpleRoute } from './route';

export function useRoute(
  mode: AppMode,
  context: RouteContext,
  isLoading: boolean,
): [Route, (route: Route) => void] {
  const [route, setRoute] = useState<Route>(simpleRoute('login'));
  const home = isLoading ? null : homeRouteFor(mode, context);
  const { name } = route.name === 'failed' ? route.at : route;
  const strayed = home !== null && !isRouteAllowed(mode, name, context);
  // Set while drawing, so that a screen which is not allowed never shows.
  if (strayed) setRoute(simpleRoute(home));
  return [strayed ? simpleRoute(home) : route, setRoute];
}

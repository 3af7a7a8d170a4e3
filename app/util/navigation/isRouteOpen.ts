import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import type { RouteName } from '~/navigation/routes';

/** Whether one of the routes is open, even if other screens cover it. */
export function isRouteOpen(...names: RouteName[]): boolean {
  const holds = (state: ResetState | undefined): boolean =>
    state?.routes.some((route) => names.includes(route.name) || holds(route.state)) ?? false;
  return holds(NavigationHolder.navigation?.getRootState());
}

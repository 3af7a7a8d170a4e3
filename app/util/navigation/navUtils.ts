import { useNavigationState, useRoute } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigateOptions, ResetState } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';

/** The two arguments that open a screen: `navigation.navigate(...details)`. */
export type NavigationDetails<Name extends RouteName = RouteName> = readonly [name: Name, params?: RouteParams[Name]];

// Accepts any navigation object: its type depends on the stack, but route names are unique in the app.
type Navigate = { navigate(name: never, params?: never, options?: NavigateOptions): void };

/**
 * Creates a function that builds the arguments to open a route, or a screen inside the route's stack:
 *
 *     export const createDeepLinkModalNavDetails = createNavigationDetails(MODAL.ROOT_MODAL_FLOW, MODAL.DEEP_LINK_MODAL);
 */
export function createNavigationDetails<Name extends RouteName, Screen extends RouteName = Name>(
  routeName: Name,
  screen?: Screen,
) {
  return (params?: RouteParams[Screen]) =>
    [routeName, screen ? { screen, params } : params] as unknown as NavigationDetails<Name>;
}

/** Opens a screen with details that are used more than once, such as those of a table. */
export function navigateWithDetails(
  navigation: Navigate,
  [name, params]: NavigationDetails,
  options?: NavigateOptions,
): void {
  if (options) navigation.navigate(name as never, renewTarget(params) as never, options);
  else navigation.navigate(name as never, renewTarget(params) as never);
}

// A stack ignores a `params` object that it has handled before, and opens its first screen instead. So pass a copy.
function renewTarget(params: unknown): unknown {
  if (typeof params !== 'object' || params === null || !('screen' in params)) return params;
  return { ...params, ...('params' in params && { params: renewTarget(params.params) }) };
}

export function resetWithRoutes(navigation: { reset(state: never): void }, state: ResetState): void {
  navigation.reset(state as never);
}

/** The screen's parameters, merged over the defaults. The same object is returned until either changes. */
export function useParams<Params extends object>(defaults?: Partial<Params>): Params {
  const { params } = useRoute();
  return useMemo(() => ({ ...defaults, ...params }) as Params, [defaults, params]);
}

/** Closes the screen unless another one is on top of it. */
export function goBackIfFocused(navigation: { isFocused(): boolean; goBack(): void }): void {
  if (navigation.isFocused()) navigation.goBack();
}

/** All route names of a group, including those of nested groups. */
export function getAllRouteValues(group: object): string[] {
  return Object.values(group).flatMap((entry) => {
    if (typeof entry === 'string') return [entry];
    return typeof entry === 'object' && entry !== null ? getAllRouteValues(entry) : [];
  });
}

const BRIDGE_ROUTES = new Set(getAllRouteValues(RouteNames.BRIDGE));

/** Whether a swap or bridge screen is on top. */
export function useIsOnBridgeRoute(): boolean {
  const routes = useNavigationState(({ routes }) => routes[0]?.state?.routes);
  return BRIDGE_ROUTES.has(routes?.at(-1)?.name ?? '');
}

import { NavigationHolder } from '~/navigation/NavigationHolder';
import type { RouteName } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

const PAUSE_MS = 300;

/**
 * Closes a sheet by its route, for code outside of it. One that another sheet covers goes as soon as that one has;
 * going back before would close the wrong one. Returns the way to call that off.
 */
export function closeSheet(route: RouteName): () => void {
  const { navigation } = NavigationHolder;
  const current = navigation?.getCurrentRoute();
  // Opened in this very moment, it is only named by the flow that will show it.
  const isNext = (current?.params as { screen?: unknown } | undefined)?.screen === route;
  if (current?.name === route || isNext) {
    if (navigation?.canGoBack()) navigation.goBack();
    return () => undefined;
  }
  if (!isRouteOpen(route)) return () => undefined;
  let callOff = () => clearTimeout(timer);
  const timer = setTimeout(() => {
    callOff = closeSheet(route);
  }, PAUSE_MS);
  return () => callOff();
}

import { NavigationHolder } from '~/navigation/NavigationHolder';
import type { RouteName } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

const PAUSE_MS = 300;

/**
 * Closes a sheet by its route, for code outside of the sheet. If another sheet covers it, it is closed after that one:
 * going back earlier would close the wrong sheet. Returns a function that cancels the wait.
 */
export function closeSheet(route: RouteName): () => void {
  const { navigation } = NavigationHolder;
  const current = navigation?.getCurrentRoute();
  // A sheet that is just opening is not a route yet, but the `screen` parameter of its flow.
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

import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { BROWSER, HOME_TABS } = RouteNames;

/** Whether the browser is visible, covered at most by sheets and confirmations. */
export function isBrowserInFront(): boolean {
  const tabs = findTopTabs(NavigationHolder.navigation?.getRootState());
  return tabs?.routes[tabs.index ?? 0]?.name === BROWSER.HOME;
}

/** The tab navigator, unless another screen covers it. */
function findTopTabs(state: ResetState | undefined): ResetState | undefined {
  if (!state) return undefined;
  const index = state.routes.findIndex(({ name }) => name === HOME_TABS);
  if (index >= 0) return index === state.routes.length - 1 ? state.routes[index]?.state : undefined;
  for (const route of state.routes) {
    const found = findTopTabs(route.state);
    if (found) return found;
  }
  return undefined;
}

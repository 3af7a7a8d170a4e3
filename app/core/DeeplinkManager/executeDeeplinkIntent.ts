import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { type NestedTarget, type RouteName, RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';

const { HOME_TABS, ONBOARDING } = RouteNames;

/**
 * The destination of a link: a tab, or a screen above the tabs from which "back" leads to `backTab`. With `pop`, a screen
 * that is already open under others is returned to.
 */
export type DeeplinkIntent = {
  target:
    | { type: 'home-tab'; routeName: RouteName; params?: object }
    | { type: 'main-stack'; routeName: RouteName; params?: object; backTab?: RouteName; pop?: boolean };
};

export async function executeDeeplinkIntent({ target }: DeeplinkIntent): Promise<void> {
  const { navigation } = NavigationHolder;
  if (!navigation) throw new Error('A link has come before the screens');
  const { routeName: screen, params } = target;
  if (target.type === 'home-tab') {
    return openInMain(navigation, { screen: HOME_TABS, pop: true, params: { screen, params } });
  }
  // Each navigator gets its own call: it reads a target inside it only when it is drawn again, and then only the last
  // one.
  navigation.navigate(ONBOARDING.HOME_NAV, undefined, { pop: true });
  // If the screen is in front already, it is closed first: a half-filled form would keep its own values.
  const tab = target.backTab && ({ screen: target.backTab } as NestedTarget);
  if (tab || isInFront(screen, navigation.getRootState())) navigation.navigate(HOME_TABS, tab, { pop: true });
  openInMain(navigation, { screen, params, pop: target.pop });
}

function isInFront(name: RouteName, state: ResetState | undefined): boolean {
  const route = state?.routes[state.index ?? state.routes.length - 1];
  return route !== undefined && (route.name === name || isInFront(name, route.state));
}

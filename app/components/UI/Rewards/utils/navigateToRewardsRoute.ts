import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { selectKnownSubscriptionId } from '~/selectors/rewards';
import { openInMain } from '~/util/navigation/openInMain';

/** Opens a rewards page from another rewards page. */
export function navigateToRewardsRoute<Name extends RouteName>(
  navigation: { navigate(name: never, params?: never): void },
  route: Name,
  params?: RouteParams[Name],
): void {
  navigation.navigate(route as never, params as never);
}

/**
 * Opens the rewards from anywhere, or one of a member's pages above the dashboard. Closes the screens above the tabs.
 */
export function openRewards(route?: RouteName, params?: object): void {
  const { navigation } = NavigationHolder;
  if (!navigation) return;
  const { store } = ReduxService;
  const known = selectKnownSubscriptionId(store.getState());
  // Without this, a member would see the screens for joining, which do not include this page.
  if (known) store.dispatch(setCandidateSubscriptionId(known));
  // With `pop`, a page that is already open is not opened a second time.
  const target = { screen: route, params, initial: false, pop: true };
  const page = route && { screen: RouteNames.REWARDS_HOME, params: target };
  openInMain(navigation, {
    screen: RouteNames.HOME_TABS,
    pop: true,
    params: { screen: RouteNames.REWARDS_VIEW, ...(page && { params: page }) },
  });
}

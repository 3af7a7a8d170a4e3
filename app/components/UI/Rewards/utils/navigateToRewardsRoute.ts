import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames, type RouteParams } from '~/navigation/routes';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { selectKnownSubscriptionId } from '~/selectors/rewards';
import { openInMain } from '~/util/navigation/openInMain';

/** Opens a page of the rewards from another of their pages. */
export function navigateToRewardsRoute<Name extends RouteName>(
  navigation: { navigate(name: never, params?: never): void },
  route: Name,
  params?: RouteParams[Name],
): void {
  navigation.navigate(route as never, params as never);
}

/** Opens the rewards, or one of a member's pages with the dashboard below it, from anywhere. What lies over the tabs closes. */
export function openRewards(route?: RouteName, params?: object): void {
  const { navigation } = NavigationHolder;
  if (!navigation) return;
  const { store } = ReduxService;
  const known = selectKnownSubscriptionId(store.getState());
  // Without it a member would be met by the way to become one, which has no such page.
  if (known) store.dispatch(setCandidateSubscriptionId(known));
  // A page that is open already would else lie over itself.
  const target = { screen: route, params, initial: false, pop: true };
  const page = route && { screen: RouteNames.REWARDS_HOME, params: target };
  openInMain(navigation, {
    screen: RouteNames.HOME_TABS,
    pop: true,
    params: { screen: RouteNames.REWARDS_VIEW, ...(page && { params: page }) },
  });
}

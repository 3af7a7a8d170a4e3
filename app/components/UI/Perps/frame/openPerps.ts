import { selectIsFirstTimeUser } from '@nembra/perps-controller';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { isVornDistribution } from '~/util/vorn';
import { openPerpsModeSelectionIfNeeded } from '../choices/modeSelection';
import type { MarketDetailsParams, MarketListParams } from './usePerpsNavigation';

const { PERPS } = RouteNames;

export type PerpsTarget =
  | { screen: typeof PERPS.HOME; params?: { source?: string } }
  | { screen: typeof PERPS.MARKET_LIST; params?: MarketListParams }
  | { screen: typeof PERPS.MARKET_DETAILS; params: MarketDetailsParams };

/** The perps home, as a target inside the perps navigator. */
export const getPerpsHomeNavigationTarget = (source?: string): PerpsTarget => ({
  screen: PERPS.HOME,
  ...(source && { params: { source } }),
});
export const useGetPerpsHomeNavigationTarget = () => getPerpsHomeNavigationTarget;

/** Opens a perps screen from another area. New users see the tutorial first. */
export function openPerps(
  navigate: NavigationReference['navigate'],
  state: RootState,
  target: PerpsTarget = getPerpsHomeNavigationTarget(),
): void {
  const perps = selectPerpsControllerState(state);
  const isNew = !isVornDistribution() && (perps ? selectIsFirstTimeUser(perps) : true);
  if (isNew) {
    navigate(PERPS.TUTORIAL, { redirectScreen: target.screen, redirectParams: target.params });
    return;
  }
  navigate(PERPS.ROOT, target);
  void openPerpsModeSelectionIfNeeded({ navigate });
}

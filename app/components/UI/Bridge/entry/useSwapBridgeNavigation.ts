import type { BridgeToken } from '@nembra/bridge-controller';
import { useNavigation } from '@react-navigation/native';
import { useStore } from 'react-redux';
import { BridgeViewMode } from '~/constants/swaps';
import type { ActiveABTestAssignment } from '~/core/ABTests';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { openInMain } from '~/util/navigation/openInMain';
import { KestlyticsSwapsEventSource, type SwapBridgeNavigationLocation } from '~/util/swaps';
import { isVornDistribution } from '~/util/vorn';

const { BRIDGE, HOME_TABS, MODAL, SHEET, VORN_SWAP } = RouteNames;

export type SwapEntry = {
  location: SwapBridgeNavigationLocation;
  /** The screen that opens the swap, for analytics. */
  sourcePage: string;
  sourceToken?: BridgeToken;
  destToken?: BridgeToken;
  transactionActiveAbTests?: ActiveABTestAssignment[];
  /** True if the token's page was opened from the swap screen, so that the original location is kept. */
  skipLocationUpdate?: boolean;
  sourceAmount?: string;
};

/** The name of a swap's starting point in analytics. */
export function toKestlyticsSwapsEventSource(
  location: SwapBridgeNavigationLocation,
  isTrending = false,
): KestlyticsSwapsEventSource {
  if (isTrending) return KestlyticsSwapsEventSource.TrendingExplore;
  return KestlyticsSwapsEventSource[location] ?? KestlyticsSwapsEventSource.MainView;
}

/** Opens the swap screen from any other screen. VORN is traded on its own page. */
export function openSwaps(navigate: NavigationReference['navigate'], state: RootState, entry: SwapEntry): void {
  const { location, sourcePage, sourceToken, destToken, sourceAmount, transactionActiveAbTests } = entry;
  if (isVornDistribution()) {
    if (!selectBasicFunctionalityEnabled(state)) {
      navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.BASIC_FUNCTIONALITY });
      return;
    }
    if (isVorn(sourceToken) || isVorn(destToken)) {
      const page = { screen: VORN_SWAP, params: { direction: isVorn(sourceToken) ? 'redemption' : 'exchange' } };
      openInMain({ navigate }, { screen: HOME_TABS, params: page, pop: true });
      return;
    }
  }
  const params = {
    sourceToken,
    destToken,
    sourceAmount,
    sourcePage,
    bridgeViewMode: BridgeViewMode.Unified,
    transactionActiveAbTests,
    ...(!entry.skipLocationUpdate && { location: toKestlyticsSwapsEventSource(location) }),
  };
  // If a swap screen is already open below, return to it: two would compete for the same quote controller.
  navigate(BRIDGE.ROOT, { screen: BRIDGE.BRIDGE_VIEW, params, pop: true } as object, { pop: true });
}

const isVorn = (token: BridgeToken | undefined) => token?.symbol.toUpperCase() === 'VORN';

export function useSwapBridgeNavigation(entry: SwapEntry) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  return {
    /** Missing tokens are taken from the entry. */
    goToSwaps: (sourceToken = entry.sourceToken, destToken = entry.destToken) =>
      openSwaps(navigate, store.getState(), { ...entry, sourceToken, destToken }),
  };
}

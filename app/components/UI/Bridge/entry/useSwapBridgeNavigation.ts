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
  /** The screen that leads here, for analytics. */
  sourcePage: string;
  sourceToken?: BridgeToken;
  destToken?: BridgeToken;
  transactionActiveAbTests?: ActiveABTestAssignment[];
  /** The token's page was itself opened from the swap screen: the visit keeps where it began. */
  skipLocationUpdate?: boolean;
  sourceAmount?: string;
};

/** Where a swap began, as reports call it. */
export function toKestlyticsSwapsEventSource(
  location: SwapBridgeNavigationLocation,
  isTrending = false,
): KestlyticsSwapsEventSource {
  if (isTrending) return KestlyticsSwapsEventSource.TrendingExplore;
  return KestlyticsSwapsEventSource[location] ?? KestlyticsSwapsEventSource.MainView;
}

/** Opens the swap screen from any other. VORN is traded on a page of its own. */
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
  // A swap screen that lies below already is gone back to: two would ask the one controller against each other.
  navigate(BRIDGE.ROOT, { screen: BRIDGE.BRIDGE_VIEW, params, pop: true } as object, { pop: true });
}

const isVorn = (token: BridgeToken | undefined) => token?.symbol.toUpperCase() === 'VORN';

export function useSwapBridgeNavigation(entry: SwapEntry) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  return {
    /** Tokens that are not named are those of the entry. */
    goToSwaps: (sourceToken = entry.sourceToken, destToken = entry.destToken) =>
      openSwaps(navigate, store.getState(), { ...entry, sourceToken, destToken }),
  };
}

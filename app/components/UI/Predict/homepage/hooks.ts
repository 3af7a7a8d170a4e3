/*
 * Supplies the homepage section with its market lists and with the experiment that picks the
 * layout for users without positions. The list hooks wrap one shared query hook with different
 * categories and sizes. The last hook turns the raw fetching flag into a first-load flag, so that
 * a refresh does not bring the placeholders back.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  getPredictPositionsEmptyStateActiveAbTests,
  PREDICT_POSITIONS_EMPTY_STATE_AB_KEY,
  PREDICT_POSITIONS_EMPTY_STATE_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { usePredictMarketData } from '../queries/useMarketLists';
import { HOMEPAGE_PREDICT_EVENT_QUERY, HOMEPAGE_PREDICT_EVENT_SLOTS, orderHomepagePredictEventMarkets } from './slots';

export const MAX_MARKETS_DISPLAYED = 5;

/**
 * The query names the slot markets by id, and the page size equals their number. The refine
 * function then puts them in slot order and drops the rest.
 */
export const useHomepagePredictMarketSlots = ({ enabled }: { enabled: boolean }) =>
  usePredictMarketData({
    category: 'hot',
    customQueryParams: HOMEPAGE_PREDICT_EVENT_QUERY,
    pageSize: HOMEPAGE_PREDICT_EVENT_SLOTS.length,
    enabled,
    refine: orderHomepagePredictEventMarkets,
  });

export function usePredictMarketsForHomepage(
  pageSize = MAX_MARKETS_DISPLAYED,
  { enabled = true }: { enabled?: boolean } = {},
) {
  const { marketData, isFetching, error, refetch } = usePredictMarketData({ category: 'trending', pageSize, enabled });
  return { markets: marketData, isLoading: isFetching, error, refetch };
}

const EXPOSURE = {
  experimentName: 'Predict positions empty state',
  variationNames: { control: 'Trending carousel', treatment: 'Sports discovery list' },
};

/** The experiment on what users without positions see. */
export function usePredictHomepageDiscoveryExperiment() {
  const { variant, variantName, isActive } = useABTest(
    PREDICT_POSITIONS_EMPTY_STATE_AB_KEY,
    PREDICT_POSITIONS_EMPTY_STATE_VARIANTS,
    EXPOSURE,
  );
  // Memoized so that its identity changes just with the assignment. The memoized market rows
  // receive it as a prop and would otherwise render again each time.
  const predictEmptyStateActiveAbTests = useMemo(
    () => getPredictPositionsEmptyStateActiveAbTests(isActive, variantName),
    [isActive, variantName],
  );
  return {
    discoveryLayout: variant.layout,
    isTreatmentDiscovery: variant.layout === 'list',
    predictEmptyStateActiveAbTests,
    predictEmptyStateVariantName: variantName,
    isPredictEmptyStateAssignmentActive: isActive,
  };
}

/** Whether the list is loading for the first time. A later refresh does not hide it. */
export function useTreatmentDiscoveryFeedsLoading({
  isTreatmentDiscovery,
  isDiscoveryFetching,
}: {
  isTreatmentDiscovery: boolean;
  isDiscoveryFetching: boolean;
}): boolean {
  const [hasLoaded, setLoaded] = useState(false);
  const wasTreatment = useRef(false);
  // A layout effect applies its state updates before the screen is painted, so an outdated loading
  // state is not seen.
  useLayoutEffect(() => {
    const hasEntered = isTreatmentDiscovery && !wasTreatment.current;
    wasTreatment.current = isTreatmentDiscovery;
    // The reset must come before the next line. On entering with nothing being fetched both run,
    // and the later update wins: loaded. During a refresh neither runs, so hasLoaded stays true.
    if (!isTreatmentDiscovery || hasEntered) setLoaded(false);
    if (isTreatmentDiscovery && !isDiscoveryFetching) setLoaded(true);
  }, [isTreatmentDiscovery, isDiscoveryFetching]);
  return isTreatmentDiscovery && !hasLoaded;
}

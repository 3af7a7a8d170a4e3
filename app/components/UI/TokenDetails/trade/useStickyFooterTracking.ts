/*
 * Reports presses on the footer's trade buttons, with the balance reduced to a range before it
 * enters the event. The active indicators are sent only while their feature flag is on; a press
 * that names none then sends an empty list.
 */
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { selectTokenDetailsTechnicalIndicatorsEnabled } from '~/selectors/featureFlagController/tokenDetails';
import { useAnalytics } from '~/util/analytics';

export type StickyFooterPress = {
  ctaType: string;
  balanceFiatUsd: number | string | undefined;
  tokenAddress: string;
  chainId: string;
  indicatorsActive?: string[];
};

/**
 * Searched from the top, and the first lower bound that is reached wins, so the order must stay
 * descending: 250 misses 1000 and stops at 100.
 */
const BANDS = [
  [1000, '1000.00+'],
  [100, '100.00 - 999.99'],
  [10, '10.00 - 99.99'],
  [1, '1.00 - 9.99'],
  [0.01, '0.01 - 0.99'],
] as const;
const LOWEST_BAND = '< 0.01';

/** Returns a function that reports a press on one of the footer's trade buttons. */
export function useStickyFooterTracking(): (press: StickyFooterPress) => void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const hasIndicators = useSelector(selectTokenDetailsTechnicalIndicatorsEnabled);
  return ({ ctaType, balanceFiatUsd, tokenAddress, chainId, indicatorsActive = [] }) => {
    const event = createEventBuilder(KestlyticsEvents.TOKEN_DETAILS_CTA_CLICKED).addProperties({
      cta_type: ctaType,
      usd_amount_range: getUsdAmountRange(balanceFiatUsd),
      token_address: tokenAddress,
      chain_id: chainId,
      ...(hasIndicators && { indicators_active: indicatorsActive }),
    });
    trackEvent(event.build());
  };
}

/** Only a rough range: analytics must not learn the exact balance. */
export function getUsdAmountRange(dollars: number | string | undefined): string {
  // "12.5" falls into "10.00 - 99.99". A missing balance counts as 0, and text without a number
  // becomes NaN, which fails each comparison; both end in the lowest band.
  const amount = Number.parseFloat(String(dollars ?? 0));
  return BANDS.find(([least]) => amount >= least)?.[1] ?? LOWEST_BAND;
}

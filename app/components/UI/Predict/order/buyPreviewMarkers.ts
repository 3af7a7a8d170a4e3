import type { PredictAnalyticsProperties } from '@nembra/predict-controller';
import type { PredictBuySheetParams } from '../entry/previewSheet';

// Only one sheet is open at a time. These values are read after it has closed.
/** True if the user has placed the order. */
export const predictBuyPreviewOrderInitiatedRef = { current: false };
/** True if the sheet was closed with its button, not with a swipe. */
export const predictBuyPreviewDismissedViaBackRef = { current: false };
export const predictBuyPreviewSessionRef = { hadEnteredAmount: false, mountTimestamp: 0 };

export function parseAnalyticsProperties({
  market,
  outcomeToken,
  entryPoint,
  predictFeedTab,
  predictScreen,
}: Omit<PredictBuySheetParams, 'outcome'>): PredictAnalyticsProperties {
  return {
    marketId: market.id,
    marketTitle: market.title,
    marketCategory: market.category,
    marketSlug: market.slug,
    outcome: outcomeToken.title.toLowerCase(),
    entryPoint,
    ...(predictFeedTab && { predictFeedTab }),
    ...(predictScreen && { predictScreen }),
  };
}

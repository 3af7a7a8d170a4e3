import type { PredictAnalyticsProperties } from '@nembra/predict-controller';
import type { PredictBuySheetParams } from '../entry/previewSheet';

// One sheet is open at a time, and what it has come to is asked after it has gone.
/** The user has said yes on the sheet. */
export const predictBuyPreviewOrderInitiatedRef = { current: false };
/** It was closed by its button, and not swiped away. */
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

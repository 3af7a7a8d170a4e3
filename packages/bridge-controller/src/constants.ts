/** The analytics events of a swap or bridge, from opening the screen to the end. */
export const UnifiedSwapBridgeEventName = {
  ButtonClicked: 'Unified SwapBridge Button Clicked',
  PageViewed: 'Unified SwapBridge Page Viewed',
  InputChanged: 'Unified SwapBridge Input Changed',
  AssetPickerOpened: 'Unified SwapBridge Asset Picker Opened',
  FiatCryptoToggleClicked: 'Unified SwapBridge Fiat Crypto Toggle Clicked',
  QuotesRequested: 'Unified SwapBridge Quotes Requested',
  QuotesReceived: 'Unified SwapBridge Quotes Received',
  QuotesError: 'Unified SwapBridge Quotes Failed Error',
  QuotesValidationFailed: 'Unified SwapBridge Quotes Failed Validation',
  QuoteSelected: 'Unified SwapBridge Quote Selected',
  AllQuotesOpened: 'Unified SwapBridge All Quotes Opened',
  Submitted: 'Unified SwapBridge Submitted',
  Completed: 'Unified SwapBridge Completed',
  Failed: 'Unified SwapBridge Failed',
  PollingStatusUpdated: 'Unified SwapBridge Polling Status Updated',
} as const;
/**
 * The union of the event strings above, derived from the object so that a new entry joins it
 * without a second edit.
 */
export type UnifiedSwapBridgeEventName = (typeof UnifiedSwapBridgeEventName)[keyof typeof UnifiedSwapBridgeEventName];

/**
 * Kept apart from the unified events: the two unions share no string, so a parameter typed for one
 * set rejects the other's events.
 */
export const BatchSellMetricsEventName = {
  BatchSellTokenPageViewed: 'Batch Sell Token Page Viewed',
  BatchSellTokenPageContinueClicked: 'Batch Sell Token Page Continue Clicked',
  BatchSellQuotePageReviewClicked: 'Batch Sell Quote Page Review Clicked',
  BatchSellReviewModalSubmitted: 'Batch Sell Review Modal Submitted',
} as const;
/**
 * Holds the values, not the keys: 'Batch Sell Token Page Viewed' fits this type, but
 * 'BatchSellTokenPageViewed' does not.
 */
export type BatchSellMetricsEventName = (typeof BatchSellMetricsEventName)[keyof typeof BatchSellMetricsEventName];

/**
 * Names for traces of quote fetches, split by batch sell, bridge and swap. Unlike the objects
 * above, this one has no union type of the same name.
 */
export const TraceName = {
  BatchSellQuotesFetched: 'Batch Sell Quotes Fetched',
  BridgeQuotesFetched: 'Bridge Quotes Fetched',
  SwapQuotesFetched: 'Swap Quotes Fetched',
} as const;

/** The product's fee in percent, for quotes that state none. */
export const BRIDGE_QX_FEE_RATE = 0.875;

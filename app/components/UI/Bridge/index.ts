export { useIsTokenUnlisted } from './confirm/destTokenListing';
export { useIsResting } from './confirm/useIsResting';
export {
  openSwaps,
  type SwapEntry,
  toKestlyticsSwapsEventSource,
  useSwapBridgeNavigation,
} from './entry/useSwapBridgeNavigation';
export { useHandleOnSwap, useSwapButton } from './entry/useSwapButton';
export { isQuoteTooOld, useIsQuoteTooOld } from './quote/useIsQuoteTooOld';
export {
  BridgeTokenSelectorSelectorsIDs,
  BridgeViewSelectorsIDs,
  BridgeWarningSheetSelectorsIDs,
  HighRateAlertModalSelectorsIDs,
  PostTradeBottomSheetTestIds,
  SwapsBannersSelectorsIDs,
} from './testIds';

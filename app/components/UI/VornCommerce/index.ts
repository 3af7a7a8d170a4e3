export { AmountField, type AmountFieldProps } from './AmountField';
export { calculateFontSizeForWidth, getTextWidthRatio, useAutoSizingFont } from './autoSizingFont';
export { DirectionSwitch, type SwapDirection } from './DirectionSwitch';
export { EntryProblem } from './EntryProblem';
export { getVornWorth } from './getVornWorth';
export { CopyRow, CopyText, StatusHeader, shorten, writeAmount } from './pieces';
export {
  formatPaymentAssetRate,
  formatPaymentSplit,
  getDirectExchangePreview,
  getDualPaymentPreviewLegs,
  getPaymentAssetShareBps,
  getQuotedExchangePreview,
  getRedemptionPreview,
  normalizePaymentSplitBps,
  UNKNOWN_AMOUNT,
  type VornDualPaymentLeg,
  type VornExchangeAmounts,
  type VornExchangePreview,
} from './previews';
export { RedemptionSwap } from './RedemptionSwap';
export { readVornEntry } from './readVornEntry';
export { getStatusTone, type StatusTone } from './statusTone';
export { EcosystemSelectorsIDs } from './testIds';
export { useIsOver } from './useIsOver';
export { useMaskHeld } from './useMaskHeld';
export { useMovedBalances } from './useMovedBalances';
export { useVornWorkflows, type VornWorkflowsInUse } from './useVornWorkflows';
export { VornCommerceView } from './VornCommerceView';

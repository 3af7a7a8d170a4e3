export { AmountField, type AmountFieldProps, readTypedAmount } from './AmountField';
export { calculateFontSizeForWidth, getTextWidthRatio, useAutoSizingFont } from './autoSizingFont';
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
export { getStatusTone, type StatusTone } from './statusTone';

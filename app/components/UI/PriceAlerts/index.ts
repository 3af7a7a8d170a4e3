export { formatPercentAlertSubtitle, formatPercentAlertTitle, formatRecurrence } from './alertTexts';
export { PriceAlertAnalytics } from './analytics';
export {
  getKeypadDecimalPlaces,
  KEYPAD_EMPTY,
  MAX_DOWN_PERCENT_THRESHOLD,
  PERCENT_KEYPAD_DECIMALS,
  toKeypadString,
  toPercentKeypadString,
} from './keypad';
export { useIsPriceAlertsChainSupported } from './useIsPriceAlertsChainSupported';
export { usePriceAlertActions } from './usePriceAlertActions';
export { usePriceAlertSave } from './usePriceAlertSave';
export { usePriceAlerts } from './usePriceAlerts';

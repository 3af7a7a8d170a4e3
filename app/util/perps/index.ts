export {
  formatFundingRate,
  formatPerpsFiat,
  formatPositionSize,
  PRICE_RANGES_MINIMAL_VIEW,
  PRICE_RANGES_UNIVERSAL,
} from '@nembra/perps-controller';
export {
  formatDateSection,
  formatOrderCardDate,
  formatPercentage,
  formatPerpsFunds,
  formatPerpsPrice,
  formatPnl,
  formatProOrderCardTimestamp,
  formatVolume,
  readMarketTexts,
} from './formatPerps';
export { ERROR_CODE_TO_I18N_KEY, handlePerpsError, matchApiErrorPattern, translatePerpsError } from './perpsErrors';

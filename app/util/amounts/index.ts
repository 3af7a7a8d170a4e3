export { getDecimalMark, withDecimalMark } from '@nembra/primitives';
export { abbreviateNumber } from './abbreviateNumber';
export { DEFAULT_PRECISION, formatAmount, formatAmountMaxPrecision, roundAmount } from './formatAmount';
export { formatAmountWithLocaleSeparators } from './formatAmountWithLocaleSeparators';
export { FIAT_UNAVAILABLE, formatFiat } from './formatFiat';
export { isIsoCurrency } from './isIsoCurrency';
export { groupDigits } from './separators';
export { snapToNiceFiatAmount } from './snapToNiceFiatAmount';
export { formatCompactUsd, formatSignedUsd } from './usd';

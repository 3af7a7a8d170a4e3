export { DEFAULT_PRECISION, formatAmount, formatAmountMaxPrecision, roundAmount } from './formatAmount';
export { formatAmountWithLocaleSeparators } from './formatAmountWithLocaleSeparators';
export { FIAT_UNAVAILABLE, formatFiat } from './formatFiat';
export { getPercentOf } from './getPercentOf';
export { isIsoCurrency } from './isIsoCurrency';
export { getDecimalMark, groupDigits, withDecimalMark } from './separators';
export { snapToNiceFiatAmount } from './snapToNiceFiatAmount';
export { formatCompactUsd, formatSignedUsd } from './usd';

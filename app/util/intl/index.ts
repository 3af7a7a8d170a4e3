export { formatWithThreshold, getIntlDateTimeFormatter, getIntlNumberFormatter } from '@nembra/primitives';
export { getFormatters, useFormatters } from './formatters';

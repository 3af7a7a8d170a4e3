export { formatWithThreshold, getIntlDateTimeFormatter, getIntlNumberFormatter } from '@nembra/primitives';
export { formatDateAndTime } from './formatDateAndTime';
export { getFormatters, useFormatters } from './formatters';

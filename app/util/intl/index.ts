export { formatWithThreshold, getIntlDateTimeFormatter, getIntlNumberFormatter } from '@nembra/primitives';
export * from './formatters';

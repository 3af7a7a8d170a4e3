import { formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { formatVornRawAmount } from './format-amounts';

const MOST_DECIMALS = 18;

/** Shown for an unknown amount. */
export const UNKNOWN_AMOUNT = '--';

/** Writes a raw amount in the user's locale, rounded down. */
export const writeAmount = (raw: bigint | string, decimals: number): string =>
  writeQuantity(formatVornRawAmount(raw, decimals));

/** Writes a decimal string in the user's locale, rounded down. */
export const writeQuantity = (amount: string): string => formatTokenQuantity(amount, locale, 6);

/**
 * Formats the number in a text such as "+1234.5 VORN" for the user's locale, with all its decimals. USDT has its usual
 * name, which the programme shortens to U.
 */
export const writeNumberOf = (text: string): string =>
  text.replace(/\d+(\.\d+)?/, (amount) => formatTokenQuantity(amount, locale, MOST_DECIMALS)).replace(/ U$/, ' USDT');

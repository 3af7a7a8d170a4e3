import { formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { formatVornRawAmount } from './format-amounts';

const MOST_DECIMALS = 18;

/** Stands for every amount that cannot be told. */
export const UNKNOWN_AMOUNT = '--';

/** An amount as the user's language writes it, cut and never rounded up. */
export const writeAmount = (raw: bigint | string, decimals: number): string =>
  writeQuantity(formatVornRawAmount(raw, decimals));

/** The same for a decimal text, such as a preview's. */
export const writeQuantity = (amount: string): string => formatTokenQuantity(amount, locale, 6);

/** Writes the number of a text such as "+1234.5 VORN" as the user's language does, with all its decimals. */
export const writeNumberOf = (text: string): string =>
  text.replace(/\d+(\.\d+)?/, (amount) => formatTokenQuantity(amount, locale, MOST_DECIMALS));

import { formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { formatVornRawAmount } from './format-amounts';

/** Stands for every amount that cannot be told. */
export const UNKNOWN_AMOUNT = '--';

/** An amount as the user's language writes it, cut and never rounded up. */
export const writeAmount = (raw: bigint | string, decimals: number): string =>
  writeQuantity(formatVornRawAmount(raw, decimals));

/** The same for a decimal text, such as a preview's. */
export const writeQuantity = (amount: string): string => formatTokenQuantity(amount, locale, 6);

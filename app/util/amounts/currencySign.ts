import { getIntlNumberFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** Whether the language writes "5 $" and not "$5". */
export const isCurrencySignLast = (): boolean =>
  /^\p{Nd}/u.test(
    getIntlNumberFormatter(locale, { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol' }).format(5),
  );

/** Puts the sign to digits that are written already, such as those that are being typed. */
export const withCurrencySign = (digits: string, sign = '$'): string =>
  isCurrencySignLast() ? `${digits}\u00a0${sign}` : sign + digits;

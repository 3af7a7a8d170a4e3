import { getIntlNumberFormatter } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** Whether the language writes "5 $" and not "$5". */
export const isCurrencySignLast = (): boolean =>
  /^\p{Nd}/u.test(
    getIntlNumberFormatter(locale, { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol' }).format(5),
  );

/** Adds the currency's sign to a formatted number, such as an amount that the user is typing. */
export const withCurrencySign = (digits: string, sign = '$'): string =>
  isCurrencySignLast() ? `${digits}\u00a0${sign}` : sign + digits;

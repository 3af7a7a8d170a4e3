import { BigNumber } from 'bignumber.js';
import { getLocaleLanguageCode } from '~/locales/i18n';
import { formatWithThreshold } from '~/util/intl';

/** What is less is shown as nothing. */
export const DUST_THRESHOLD = 0.01;
/** Where a token names no currency. */
export const MONEY_DEFAULT_FIAT_CURRENCY = 'usd';

export const moneySafeTokenFiatCurrency = (token: { fiat?: { currency?: string } } | undefined): string =>
  token?.fiat?.currency || MONEY_DEFAULT_FIAT_CURRENCY;

/** In the user's language. Takes magnitudes: a sign belongs in front of the text. */
export const moneyFormatFiat = (amount: BigNumber, currency: string): string =>
  format(amount, getLocaleLanguageCode(), currency);

export const moneyFormatUsd = (amount: BigNumber): string => format(amount, 'en-US', 'USD');

function format(amount: BigNumber, locale: string, currency: string): string {
  const shown = amount.abs().isLessThan(DUST_THRESHOLD) ? 0 : amount.toNumber();
  return formatWithThreshold(shown, DUST_THRESHOLD, locale, { style: 'currency', currency: currency.toUpperCase() });
}

/** The vault counts in whole shares, so that a few of its smallest units are missing from every deposit. */
const VAULT_ROUNDING = 0.00001;

/** What can be taken out, to the cent: never a cent more than there is, and 300 dollars from the moment they arrive. */
export const moneyFormatBalance = (balance: BigNumber): string =>
  moneyFormatUsd(balance.plus(VAULT_ROUNDING).decimalPlaces(2, BigNumber.ROUND_DOWN));

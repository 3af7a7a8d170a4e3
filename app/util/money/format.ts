import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatWithThreshold } from '~/util/intl';

/** What is less is shown as nothing. */
export const DUST_THRESHOLD = 0.01;
/** Where a token names no currency. */
export const MONEY_DEFAULT_FIAT_CURRENCY = 'usd';

export const moneySafeTokenFiatCurrency = (token: { fiat?: { currency?: string } } | undefined): string =>
  token?.fiat?.currency || MONEY_DEFAULT_FIAT_CURRENCY;

/** Takes magnitudes: a sign belongs in front of the text. */
export function moneyFormatFiat(amount: BigNumber, currency: string): string {
  const shown = amount.abs().isLessThan(DUST_THRESHOLD) ? 0 : amount.toNumber();
  return formatWithThreshold(shown, DUST_THRESHOLD, locale, { style: 'currency', currency: currency.toUpperCase() });
}

export const moneyFormatUsd = (amount: BigNumber): string => moneyFormatFiat(amount, 'USD');

/** The vault counts in whole shares, so that a few of its smallest units are missing from every deposit. */
const VAULT_ROUNDING = 0.00001;

/** What can be taken out, to the cent: never a cent more than there is, and 300 dollars from the moment they arrive. */
export const moneyFormatBalance = (balance: BigNumber): string =>
  moneyFormatUsd(balance.plus(VAULT_ROUNDING).decimalPlaces(2, BigNumber.ROUND_DOWN));

import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatWithThreshold } from '~/util/intl';

/** Smaller amounts are shown as zero. */
export const DUST_THRESHOLD = 0.01;
/** Used for a token without a currency. */
export const MONEY_DEFAULT_FIAT_CURRENCY = 'usd';

export const moneySafeTokenFiatCurrency = (token: { fiat?: { currency?: string } } | undefined): string =>
  token?.fiat?.currency || MONEY_DEFAULT_FIAT_CURRENCY;

/** Expects an amount without its sign, which the caller writes in front. */
export function moneyFormatFiat(amount: BigNumber, currency: string): string {
  const shown = amount.abs().isLessThan(DUST_THRESHOLD) ? 0 : amount.toNumber();
  return formatWithThreshold(shown, DUST_THRESHOLD, locale, { style: 'currency', currency: currency.toUpperCase() });
}

export const moneyFormatUsd = (amount: BigNumber): string => moneyFormatFiat(amount, 'USD');

/** The vault rounds to whole shares, so every deposit loses a few of its smallest units. */
const VAULT_ROUNDING = 0.00001;

/** Rounds a balance down to the cent. A deposit of 300 dollars stays 300, despite the vault's rounding. */
export const moneyRoundBalance = (balance: BigNumber.Value): BigNumber =>
  new BigNumber(balance).plus(VAULT_ROUNDING).decimalPlaces(2, BigNumber.ROUND_DOWN);

export const moneyFormatBalance = (balance: BigNumber): string => moneyFormatUsd(moneyRoundBalance(balance));

import { formatSubscriptNotation } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale as appLocale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { getIntlNumberFormatter } from '~/util/intl';

const MINIMUM_DISPLAY_THRESHOLD = 0.00001;

type Priced = { symbol: string; currencyExchangeRate?: number };

export function formatQuickBuyRateValue(
  value: number,
  options: Intl.NumberFormatOptions,
  locale: string = appLocale,
): string {
  const subscript = value >= MINIMUM_DISPLAY_THRESHOLD ? formatSubscriptNotation(value) : undefined;
  return subscript ?? getIntlNumberFormatter(locale, options).format(value);
}

/** For example "1 ETH = 3,442.34 USDC". Undefined if one of the prices is missing. */
export function formatExchangeRate(from: Priced, to: Priced): string | undefined {
  const [worth, price] = [from.currencyExchangeRate ?? 0, to.currencyExchangeRate ?? 0];
  if (!(worth > 0) || !(price > 0)) return undefined;
  const rate = new BigNumber(worth).div(price).toNumber();
  if (!(rate > 0)) return undefined;
  const text =
    rate < MINIMUM_DISPLAY_THRESHOLD
      ? `< ${withDecimalMark(appLocale, new BigNumber(MINIMUM_DISPLAY_THRESHOLD).toFixed())}`
      : formatQuickBuyRateValue(rate, rate > 1 ? { maximumFractionDigits: 2 } : { maximumSignificantDigits: 3 });
  return `1 ${from.symbol} = ${text} ${to.symbol}`;
}

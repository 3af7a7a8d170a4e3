import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { getFormatters, getIntlNumberFormatter } from '~/util/intl';

/** Calls the formatters' `formatCurrency`; the default currency is US dollars. */
export const formatCurrency = (
  value: string | number,
  currency: string | undefined,
  options?: Intl.NumberFormatOptions,
): string => getFormatters().formatCurrency(new BigNumber(value).toFixed(), currency || 'USD', options);

/** Rounds down: the user may receive no less than the shown amount. */
export function formatMinimumReceived(value: string | number): string {
  if (value === '' || Number.isNaN(Number(value))) return '0';
  const cut = new BigNumber(value).decimalPlaces(8, BigNumber.ROUND_FLOOR);
  return getIntlNumberFormatter(locale, { maximumSignificantDigits: 8 }).format(cut.toFixed() as `${number}`);
}

/** The symbol of a currency, such as "$", or its code if it has no symbol. */
export function getCurrencySymbol(code = 'USD'): string {
  const upperCase = code.toUpperCase();
  try {
    const options = {
      style: 'currency',
      currency: upperCase,
      currencyDisplay: 'narrowSymbol',
      maximumFractionDigits: 0,
    };
    const zero = getIntlNumberFormatter(locale, options as Intl.NumberFormatOptions).format(0);
    const symbol = zero.replace(/[\s\d,\-.'’_]/g, '').trim();
    return symbol && symbol.toUpperCase() !== upperCase ? symbol : upperCase;
  } catch {
    return upperCase;
  }
}

import { formatTokenQuantity, getCurrencyDigits, getIntlNumberFormatter } from '@nembra/primitives';

export type Formatters = {
  /** Formats money. Returns the plain amount for an unsupported currency. */
  formatCurrency(amount: number | string, currencyCode: string, options?: Intl.NumberFormatOptions): string;
  /** Writes amounts below a cent as "<$0.01", those below a yen as "<¥1", and an empty text for an invalid number. */
  formatCurrencyWithMinThreshold(amount: number, currencyCode: string): string;
  /** Formats a token amount. With an empty symbol, a blank can remain at the end. */
  formatTokenAmount(amount: number | string, symbol: string): string;
};

/** Creates the formatters for a language. */
export function createFormatters({ locale }: { locale: string }): Formatters {
  const formatCurrency: Formatters['formatCurrency'] = (amount, currencyCode, options) => {
    try {
      return format(amount, { style: 'currency', currency: currencyCode, currencyDisplay: 'narrowSymbol', ...options });
    } catch {
      return String(amount);
    }
  };

  const format = (amount: number | string, options: Intl.NumberFormatOptions) =>
    getIntlNumberFormatter(locale, options).format(amount);

  return {
    formatCurrency,

    formatCurrencyWithMinThreshold(amount, currencyCode) {
      if (!Number.isFinite(amount)) return '';
      const smallest = 10 ** -getCurrencyDigits(currencyCode);
      const isTiny = amount !== 0 && Math.abs(amount) < smallest;
      if (!isTiny) return formatCurrency(amount, currencyCode);
      return `${amount < 0 ? '-' : ''}<${formatCurrency(smallest, currencyCode)}`;
    },

    formatTokenAmount: (amount, symbol) => `${formatTokenQuantity(amount, locale)} ${symbol}`,
  };
}

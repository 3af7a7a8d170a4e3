import { BigNumber } from 'bignumber.js';

export const QUICK_BUY_EDIT_AMOUNT_COUNT = 4;
export const BUY_AMOUNT_MIN_EXCLUSIVE = 0;
export const BUY_AMOUNT_MAX_VALID_USD = 9_999_999;
export const SELL_PERCENT_MIN_EXCLUSIVE = 0;
export const SELL_PERCENT_MAX = 100;

export type QuickAmountProblem = 'buy_above_zero' | 'buy_below_max' | 'sell_above_zero' | 'sell_below_max';
export type CurrencyContext = { currency: string; usdToCurrentCurrencyRate: number | undefined };

export function getBuyAmountMaxValid(currency: string, usdToCurrentCurrencyRate: number | undefined): number {
  const code = currency.toUpperCase();
  if (code === 'USD') return BUY_AMOUNT_MAX_VALID_USD;
  return snapToNiceFiatAmount(BUY_AMOUNT_MAX_VALID_USD * toRate(usdToCurrentCurrencyRate), code);
}

const toRate = (rate: number | undefined): number => (rate && Number.isFinite(rate) && rate > 0 ? rate : 1);

/** The nearest of 1, 2, 2.5, 5 and 10 times a power of ten. No currency needs less than its hundredth. */
export function snapToNiceFiatAmount(amount: number, _currency: string): number {
  if (!(amount > 0)) return 0;
  const power = new BigNumber(10).pow(Math.floor(Math.log10(amount)));
  const nice = [1, 2, 2.5, 5, 10].map((step) => power.times(step).toNumber());
  return nice.reduce((best, one) => (Math.abs(one - amount) < Math.abs(best - amount) ? one : best));
}

export function validateQuickBuyEditField(
  mode: string,
  value: number,
  context?: CurrencyContext,
): QuickAmountProblem | null {
  if (mode === 'buy') {
    const most = context
      ? getBuyAmountMaxValid(context.currency, context.usdToCurrentCurrencyRate)
      : BUY_AMOUNT_MAX_VALID_USD;
    if (!Number.isFinite(value) || value <= BUY_AMOUNT_MIN_EXCLUSIVE) return 'buy_above_zero';
    return value > most ? 'buy_below_max' : null;
  }
  if (!Number.isFinite(value) || value <= SELL_PERCENT_MIN_EXCLUSIVE) return 'sell_above_zero';
  return value > SELL_PERCENT_MAX ? 'sell_below_max' : null;
}

export function validateQuickBuyEditAmounts(
  buyAmounts: readonly number[],
  sellPercents: readonly number[],
  context?: CurrencyContext,
) {
  const buyErrors = buyAmounts.map((amount) => validateQuickBuyEditField('buy', amount, context));
  const sellErrors = sellPercents.map((percent) => validateQuickBuyEditField('sell', percent, context));
  return { buyErrors, sellErrors, isValid: [...buyErrors, ...sellErrors].every((error) => error === null) };
}

export type QuickBuyAmounts = { buyAmounts: number[]; sellPercents: number[] };

const DEFAULT_BUY_USD = [10, 50, 100, 250];
const DEFAULT_SELL_PERCENTS = [25, 50, 75, 100];

export function getDefaultQuickAmounts({ currency, usdToCurrentCurrencyRate }: CurrencyContext): QuickBuyAmounts {
  const isDollar = currency.toUpperCase() === 'USD';
  const toCurrency = (usd: number) => snapToNiceFiatAmount(usd * toRate(usdToCurrentCurrencyRate), currency);
  return {
    buyAmounts: isDollar ? DEFAULT_BUY_USD : DEFAULT_BUY_USD.map(toCurrency),
    sellPercents: DEFAULT_SELL_PERCENTS,
  };
}

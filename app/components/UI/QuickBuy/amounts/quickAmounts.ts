import { snapToNiceFiatAmount } from '~/util/amounts';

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

/**
 * Parses a typed amount with a point or a comma as decimal separator. Groups of three digits are thousands: "1,000" is
 * not one dollar. Returns NaN for anything else.
 */
export function readQuickAmount(text: string): number {
  const typed = text.replace(/\s/g, '');
  if (/^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/.test(typed)) return Number(typed.replace(/[.,]/g, ''));
  return /^\d+([.,]\d*)?$/.test(typed) ? Number(typed.replace(',', '.')) : Number.NaN;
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

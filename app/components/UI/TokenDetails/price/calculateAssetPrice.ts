import type { TimePeriod } from '~/components/UI/Tokens';
import type { PricePoint } from './pricePoints';

export type AssetPriceInput = {
  isEvmAssetSelected: boolean;
  exchangeRate?: number;
  tickerConversionRate?: number;
  prices: readonly PricePoint[];
  multichainAssetRates?: { rate?: string; marketData?: { pricePercentChange?: Record<string, number | undefined> } };
  timePeriod: TimePeriod;
};

export type AssetPriceResult = {
  /** 0 when there is no rate; `priceDiff` then has no meaning. */
  currentPrice: number | string;
  priceDiff: number;
  comparePrice: number;
  pricePercentChange?: number;
};

const DURATIONS: Record<TimePeriod, string> = {
  '1d': 'P1D',
  '1w': 'P7D',
  '7d': 'P7D',
  '1m': 'P30D',
  '3m': 'P200D',
  '1y': 'P1Y',
  '3y': 'P3Y',
  all: 'P1000Y',
};

/** The current price, compared with that at the start of the period. */
export function calculateAssetPrice({
  isEvmAssetSelected,
  exchangeRate = 0,
  tickerConversionRate = 0,
  prices,
  multichainAssetRates,
  timePeriod,
}: AssetPriceInput): AssetPriceResult {
  const comparePrice = prices[0]?.[1] ?? 0;
  const at = (currentPrice: number | string) => ({
    currentPrice,
    priceDiff: Number(currentPrice) - comparePrice,
    comparePrice,
  });
  if (isEvmAssetSelected) return at(exchangeRate * tickerConversionRate);
  if (multichainAssetRates?.rate) {
    const { rate, marketData } = multichainAssetRates;
    return { ...at(rate), pricePercentChange: marketData?.pricePercentChange?.[DURATIONS[timePeriod]] };
  }
  return exchangeRate ? at(exchangeRate) : { currentPrice: 0, priceDiff: 0, comparePrice };
}

import { MARKET_SORTING_CONFIG, PERPS_CONSTANTS, type PerpsSortField } from '../constants/perpsConfig';
import type { PerpsMarketData } from '../types/records';

const UNITS: Readonly<Record<string, number>> = { K: 1e3, M: 1e6, B: 1e9, T: 1e12 };
const { SortFields, DefaultDirection } = MARKET_SORTING_CONFIG;

/** Reads the number in a formatted amount such as "$1.2B". Without one it returns -1, which sorts below zero. */
export function parseVolume(text: string | undefined): number {
  if (!text || text === PERPS_CONSTANTS.FallbackPriceDisplay) return -1;
  if (text === '$<1') return 0.5;
  const [, digits = '', unit = ''] = text.match(/\$?([\d,.]+)([KMBT])?/) ?? [];
  const value = Number.parseFloat(digits.replace(/,/g, ''));
  return Number.isNaN(value) ? -1 : value * (UNITS[unit] ?? 1);
}

/** Returns a sorted copy. Equal rows keep their order. */
export function sortMarkets<Market extends PerpsMarketData>({
  markets,
  sortBy,
  direction = DefaultDirection,
}: {
  markets: readonly Market[];
  sortBy: PerpsSortField | (string & {});
  direction?: 'asc' | 'desc';
}): Market[] {
  const keyOf = KEYS[sortBy as PerpsSortField];
  if (!keyOf) return [...markets];
  const sign = direction === DefaultDirection ? -1 : 1;
  return markets
    .map((market) => ({ market, key: keyOf(market) }))
    .sort((one, other) => sign * (one.key - other.key))
    .map(({ market }) => market);
}

const KEYS: Readonly<Record<PerpsSortField, (market: PerpsMarketData) => number>> = {
  [SortFields.Volume]: ({ volume }) => parseVolume(volume),
  // A NaN key would leave the whole list unsorted.
  [SortFields.PriceChange]: ({ change24hPercent }) =>
    Number.parseFloat((change24hPercent ?? '0').replace(/[%+,]/g, '')) || 0,
  [SortFields.FundingRate]: ({ fundingRate }) => fundingRate || 0,
  [SortFields.OpenInterest]: ({ openInterest }) => parseVolume(openInterest),
};

import { correctedNow } from '@nembra/controller-host';
import {
  applyMarketFilters,
  getMarketTypeFilter,
  MARKET_CATEGORIES,
  MarketCategory,
  PERPS_CONSTANTS,
  type PerpsMarketData,
  type PerpsMarketTypeFilter,
  parseVolume,
} from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';

export type MarketWithVolume = PerpsMarketData & { volumeNumber: number };

const NO_FIGURES: ReadonlySet<string | undefined> = new Set([
  undefined,
  '',
  PERPS_CONSTANTS.FallbackPriceDisplay,
  PERPS_CONSTANTS.FallbackDataDisplay,
  PERPS_CONSTANTS.ZeroAmountDisplay,
  PERPS_CONSTANTS.ZeroAmountDetailedDisplay,
]);

const isInvalidMetric = (text: string | undefined) => NO_FIGURES.has(text) || parseVolume(text) <= 0;

/** The markets to list, the most traded first. */
export function filterAndSortMarkets({
  marketData,
  showZeroVolume,
  showZeroOpenInterest = showZeroVolume,
}: {
  marketData: readonly PerpsMarketData[];
  showZeroVolume: boolean;
  showZeroOpenInterest?: boolean;
}): MarketWithVolume[] {
  return marketData
    .filter(({ volume }) => showZeroVolume || !isInvalidMetric(volume))
    .filter(({ openInterest }) => showZeroOpenInterest || !isInvalidMetric(openInterest))
    .map((market) => ({ ...market, volumeNumber: parseVolume(market.volume) }))
    .sort((one, other) => other.volumeNumber - one.volumeNumber);
}

export type CategoryEntry = { id: PerpsMarketTypeFilter; label: string };

export const HIP3_FILTER_KEYS: ReadonlySet<string> = new Set(
  MARKET_CATEGORIES.filter((category) => category !== MarketCategory.CryptoCurrency),
);
export const isHip3Filter = (key: string): boolean => HIP3_FILTER_KEYS.has(key);
export const normalizeFilterKey = (key: string): string => key.replaceAll('-', '_');

export const CATEGORY_DISPLAY_ORDER = [
  'crypto',
  'stock',
  'pre-ipo',
  'forex',
  'commodity',
  'index',
  'etf',
] as const satisfies readonly PerpsMarketTypeFilter[];

const CATEGORY_LABELS = {
  crypto: 'perps.home.tabs.crypto',
  stock: 'perps.home.tabs.stock',
  'pre-ipo': 'perps.home.tabs.pre_ipo',
  forex: 'perps.home.tabs.forex',
  commodity: 'perps.home.tabs.commodity',
  index: 'perps.home.tabs.index',
  etf: 'perps.home.tabs.etf',
  new: 'perps.home.tabs.new',
  all: 'perps.home.tabs.all',
} as const satisfies Record<PerpsMarketTypeFilter, string>;

export const getCategoryLabel = (id: PerpsMarketTypeFilter): string => strings(CATEGORY_LABELS[id]);

/** The categories that have markets, in display order. "new" is never included. */
export function getPresentCategories(markets: readonly PerpsMarketData[]): CategoryEntry[] {
  const present = new Set(
    markets.map(({ isHip3, marketType }) => (isHip3 ? marketType && isHip3Filter(marketType) && marketType : 'crypto')),
  );
  return CATEGORY_DISPLAY_ORDER.filter((id) => present.has(id)).map((id) => ({ id, label: getCategoryLabel(id) }));
}

export function filterMarketsByCategory<Market extends PerpsMarketData>(
  markets: readonly Market[],
  key: PerpsMarketTypeFilter,
): readonly Market[] {
  if (key === 'all') return markets;
  if (key === 'crypto') return markets.filter(({ isHip3 }) => !isHip3);
  if (key === 'new') return markets.filter(({ isNewMarket }) => isNewMarket);
  return markets.filter(({ marketType }) => marketType === key);
}

export type RelatedMarkets = { collection: CategoryEntry; markets: PerpsMarketData[] };

/** The other markets of a market's category. Undefined if there are none, or if the market has no category. */
export function getRelatedMarketsForMarket(
  market: PerpsMarketData,
  markets: readonly PerpsMarketData[],
): RelatedMarkets | undefined {
  if (!hasRelatedMarketsCategory(market)) return undefined;
  const id = getMarketTypeFilter(market);
  const own = normalizeSymbol(market.symbol);
  const others = applyMarketFilters(markets, { categories: [id] }).filter(
    ({ symbol }) => normalizeSymbol(symbol) !== own,
  );
  return others.length > 0 ? { collection: { id, label: getCategoryLabel(id) }, markets: others } : undefined;
}

export function hasRelatedMarketsCategory(market: PerpsMarketData): boolean {
  return Boolean(market.symbol) && !['all', 'new'].includes(getMarketTypeFilter(market));
}

const normalizeSymbol = (symbol: string) => symbol.trim().toUpperCase();

const DAY_MS = 86_400_000;
const MONTH_MS = 30 * DAY_MS;

export const isWithinLast30Days = (timestamp: number, now: number): boolean =>
  now - timestamp > 0 && now - timestamp < MONTH_MS;

export const isRecentlyListed = (listedAt: number | undefined, now: number): boolean =>
  listedAt !== undefined && isWithinLast30Days(listedAt, now);

/** For example "6h ago", "1 day ago" or "12 days ago". */
export function formatTimeSinceListing(listedAt: number): string {
  const age = correctedNow() - listedAt;
  if (age < DAY_MS) return strings('relative_time.short_hours', { count: Math.max(1, Math.floor(age / 3_600_000)) });
  const days = Math.floor(age / DAY_MS);
  return days === 1 ? strings('relative_time.one_day') : strings('relative_time.days', { count: days });
}

/** Rounds to the largest fitting unit: 5400 seconds become "2 hours". */
export function formatDurationForDisplay(seconds: number): string {
  const whole = Math.round(seconds);
  const minutes = Math.round(whole / 60);
  if (minutes >= 60) return count(Math.round(whole / 3600), 'hour');
  return whole >= 60 ? count(minutes, 'minute') : count(whole, 'second');
}

const count = (value: number, unit: 'hour' | 'minute' | 'second') =>
  value === 1
    ? strings(`relative_time.duration.${unit}`)
    : strings(`relative_time.duration.${unit}s`, { count: value });

import type { RelatedAsset } from '@nembra/ai-digest-controller';
import type { TextColor } from '@nembra/design-system';
import { formatPerpsFiat } from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';

export type ParsedPrice = { price?: number; percentChange24h?: number };
export type PerpsPriceBySymbol = ReadonlyMap<string, ParsedPrice>;
type LivePrices = Readonly<Record<string, { price?: string; percentChange24h?: string } | undefined>>;

export const getPerpsSymbols = (assets: readonly RelatedAsset[]): string[] => [
  ...new Set(assets.flatMap(({ hlPerpsMarket }) => hlPerpsMarket ?? [])),
];

const readNumber = (text: string | undefined): number | undefined => {
  const value = Number.parseFloat(text ?? '');
  return Number.isNaN(value) ? undefined : value;
};

/** Uses live prices, and the last valid price where the live one is unusable. */
export function mergeLivePrices(
  symbols: readonly string[],
  live: LivePrices,
  lastGood: PerpsPriceBySymbol,
): Map<string, ParsedPrice> {
  return new Map(
    symbols.map((symbol) => {
      const { price, percentChange24h } = live[symbol] ?? {};
      const parsed = { price: readNumber(price), percentChange24h: readNumber(percentChange24h) };
      return [symbol, Number.isFinite(parsed.price) ? parsed : (lastGood.get(symbol) ?? parsed)];
    }),
  );
}

export function isRelatedAssetTradable({ hlPerpsMarket }: RelatedAsset, tradableSymbols: ReadonlySet<string>): boolean {
  const symbol = hlPerpsMarket?.[0];
  return symbol === undefined || tradableSymbols.has(symbol);
}

export function formatPercentageChange(change: number | undefined): { text?: string; color: TextColor } {
  if (change === undefined || !Number.isFinite(change)) return { color: 'text-alternative' };
  const text = `${change >= 0 ? '+' : ''}${formatPercent(change, { minimumFractionDigits: 2 })}`;
  if (change === 0) return { text, color: 'text-alternative' };
  return { text, color: change > 0 ? 'success-default' : 'error-default' };
}

export function formatAssetPrice(price: number | undefined, change: number | undefined, currency = 'USD') {
  const { text: changeText, color: changeColor } = formatPercentageChange(change);
  const priceText =
    price === undefined || !Number.isFinite(price)
      ? '—'
      : formatPerpsFiat(price, { currency, stripTrailingZeros: false });
  return { priceText, changeText, changeColor };
}

import type { TrendingToken } from '@nembra/api-platform-client';
import { getPriceChangeFieldKey, PriceChangeOption, SortDirection, TimeOption } from './options';

type Ranked = Pick<TrendingToken, 'price' | 'priceChangePct' | 'aggregatedUsdVolume' | 'marketCap'>;

/** Removes tokens without a name or symbol to show. */
export const filterLowQualityTokens = <Token extends { symbol?: string; name?: string }>(
  tokens: readonly Token[],
): Token[] => tokens.filter(({ symbol, name }) => symbol?.trim() && name?.trim());

/** Returns a sorted copy. Tokens without the sort value come last, in either direction. */
export function sortTrendingTokens<Token extends Ranked>(
  tokens: readonly Token[],
  option: PriceChangeOption = PriceChangeOption.PriceChange,
  direction: SortDirection = SortDirection.Descending,
  time: TimeOption = TimeOption.TwentyFourHours,
): Token[] {
  const { hasFigure, figureOf } = FIGURES[option];
  const sign = direction === SortDirection.Ascending ? 1 : -1;
  return [
    ...tokens.filter(hasFigure).sort((one, other) => sign * (figureOf(one, time) - figureOf(other, time))),
    ...tokens.filter((token) => !hasFigure(token)),
  ];
}

type Figure = { hasFigure: (token: Ranked) => boolean; figureOf: (token: Ranked, time: TimeOption) => number };

const FIGURES: Record<PriceChangeOption, Figure> = {
  [PriceChangeOption.PriceChange]: {
    hasFigure: ({ price }) => Boolean(price) && price !== '0',
    figureOf: ({ priceChangePct }, time) =>
      Number.parseFloat(priceChangePct?.[getPriceChangeFieldKey(time)] ?? '') || 0,
  },
  [PriceChangeOption.Volume]: {
    hasFigure: ({ aggregatedUsdVolume }) => Boolean(aggregatedUsdVolume),
    figureOf: ({ aggregatedUsdVolume }) => aggregatedUsdVolume ?? 0,
  },
  [PriceChangeOption.MarketCap]: {
    hasFigure: ({ marketCap }) => Boolean(marketCap),
    figureOf: ({ marketCap }) => marketCap ?? 0,
  },
};

/*
 * Builds the query keys under which the feature's data is cached. Each key starts with the prefix
 * of its family and goes on with the values that tell one result from another. A family's all()
 * returns just the prefix, which matches all its keys when queries are invalidated. Parameters
 * with equivalent forms are normalized or given their defaults first, so that they share one cache
 * entry.
 */
import {
  type FilterOptionsParams,
  type MarketSeriesParams,
  type PreviewMaxBuyOrderParams,
  type PreviewOrderParams,
  SERIES_MAX_EVENTS,
} from '@nembra/predict-controller';
import { normalizeMarketListParams } from './normalizeMarketListParams';

/** All keys start with these two parts, so that all queries of one kind can be invalidated together. */
const familyOf = <Segment extends string>(segment: Segment) => {
  // Created once per family, so repeated calls return the same array.
  const prefix = ['predict', segment] as const;
  return () => prefix;
};

/**
 * The segments must differ from each other, or invalidating one family would also reach another.
 */
const all = {
  activity: familyOf('activity'),
  balance: familyOf('balance'),
  cryptoPriceHistory: familyOf('cryptoPriceHistory'),
  cryptoTargetPrice: familyOf('cryptoTargetPrice'),
  featuredCarousel: familyOf('featuredCarousel'),
  filterOptions: familyOf('filterOptions'),
  game: familyOf('game'),
  market: familyOf('market'),
  maxBuyOrderPreview: familyOf('maxBuyOrderPreview'),
  orderPreview: familyOf('orderPreview'),
  positions: familyOf('positions'),
  priceHistory: familyOf('priceHistory'),
  series: familyOf('series'),
  tradeTotal: familyOf('tradeTotal'),
  unrealizedPnL: familyOf('unrealizedPnL'),
};

export const predictActivityKeys = {
  all: all.activity,
  // The limit belongs to the key because page offsets are multiples of it. Pages of different
  // sizes must not end up in one entry.
  byAddress: (address: string, limit: number) => [...all.activity(), address, limit] as const,
};

export const predictBalanceKeys = {
  all: all.balance,
  detail: (address: string) => [...all.balance(), address] as const,
};

export const predictCryptoTargetPriceKeys = {
  all: all.cryptoTargetPrice,
  // An omitted window keeps its place as undefined, so the positions of the parts stay fixed.
  detail: (
    eventId: string,
    symbol: string,
    eventStartTime: string,
    variant: string,
    endDate: string,
    twapWindowSeconds?: number,
  ) => [...all.cryptoTargetPrice(), eventId, symbol, eventStartTime, variant, endDate, twapWindowSeconds] as const,
};

export const predictFeaturedCarouselKeys = { all: all.featuredCarousel };

/** The parameters that affect a feed's filters. */
export function normalizeFilterOptionsParams({ source, limit, baseTagSlug, baseParams }: FilterOptionsParams) {
  // A missing baseTagSlug and an explicit 'all' give the same key. The order of tags in baseParams
  // does not matter either.
  return {
    source,
    limit,
    baseTagSlug: baseTagSlug ?? 'all',
    baseParams: baseParams && normalizeMarketListParams(baseParams),
  };
}

export const predictFilterOptionsKeys = {
  all: all.filterOptions,
  list: (params: FilterOptionsParams) => [...all.filterOptions(), normalizeFilterOptionsParams(params)] as const,
};

export const predictGameKeys = { all: all.game, detail: (id: string) => [...all.game(), id] as const };

export const predictMarketKeys = {
  all: all.market,
  detail: (marketId: string) => [...all.market(), marketId] as const,
};

export const predictMaxBuyOrderPreviewKeys = {
  all: all.maxBuyOrderPreview,
  // The balance is part of the key, so a changed balance asks for a new preview instead of reusing
  // the old maximum.
  detail: ({ marketId, outcomeId, outcomeTokenId, availableBalance }: PreviewMaxBuyOrderParams) =>
    [...all.maxBuyOrderPreview(), marketId, outcomeId, outcomeTokenId, availableBalance] as const,
};

export const predictOrderPreviewKeys = {
  all: all.orderPreview,
  // Only these six fields identify a preview. Any other field of the parameters would not lead to
  // a new request.
  detail: ({ marketId, outcomeId, outcomeTokenId, side, size, positionId }: PreviewOrderParams) =>
    [...all.orderPreview(), marketId, outcomeId, outcomeTokenId, side, size, positionId] as const,
};

export const predictPositionsKeys = {
  all: all.positions,
  byAddress: (address: string) => [...all.positions(), address] as const,
};

export const predictCryptoPriceHistoryKeys = {
  all: all.cryptoPriceHistory,
  detail: (symbol: string, eventStartTime: string, variant: string, endDate = '') =>
    [...all.cryptoPriceHistory(), symbol, eventStartTime, variant, endDate] as const,
};

export const predictPriceHistoryKeys = {
  all: all.priceHistory,
  // Omitted values keep their places, so a start time cannot be taken for a fidelity.
  detail: (marketId: string, interval: string, fidelity?: number, startTs?: number, endTs?: number) =>
    [...all.priceHistory(), marketId, interval, fidelity, startTs, endTs] as const,
};

export const predictSeriesKeys = {
  all: all.series,
  // Leaving out the limit and passing SERIES_MAX_EVENTS lead to the same entry.
  detail: ({ seriesId, endDateMin, endDateMax, limit = SERIES_MAX_EVENTS }: MarketSeriesParams) =>
    [...all.series(), seriesId, endDateMin, endDateMax, limit] as const,
};

export const predictTradeTotalKeys = {
  all: all.tradeTotal,
  detail: (address: string, activityId: string) => [...all.tradeTotal(), address, activityId] as const,
};

export const predictUnrealizedPnLKeys = {
  all: all.unrealizedPnL,
  byAddress: (address: string) => [...all.unrealizedPnL(), address] as const,
};

import type { PredictGame } from './game';

export const PredictMarketStatus = { OPEN: 'open', CLOSED: 'closed' } as const;
export type PredictMarketStatus = (typeof PredictMarketStatus)[keyof typeof PredictMarketStatus];
export const OPEN_PREDICT_OUTCOME_STATUS = PredictMarketStatus.OPEN;

/** One side of an outcome, such as "Yes". */
export type PredictOutcomeToken = {
  id: string;
  title: string;
  shortTitle?: string;
  image?: string;
  /** Between 0 and 1. NaN when the venue gave none: no price is shown, and nothing can be bought. */
  price: number;
  buyPrice?: number;
};

/** A yes-or-no question of a market, identified by its condition id. */
export type PredictOutcome = {
  id: string;
  providerId: string;
  marketId: string;
  title: string;
  description: string;
  image: string;
  groupItemTitle: string;
  groupItemThreshold?: number;
  status: PredictMarketStatus;
  active: boolean;
  acceptingOrders: boolean;
  /** In dollars. */
  volume: number;
  liquidity: number;
  tokens: PredictOutcomeToken[];
  sportsMarketType?: string;
  /** The handicap or the total of a sports market. */
  line?: number;
  negRisk: boolean;
  tickSize: string;
  resolvedBy?: string;
  resolutionStatus?: string;
};

export type PredictTag = { id?: string; slug: string; label?: string };
export type PredictSeries = { id: string; slug?: string; title?: string; recurrence?: string };

/** An event of the venue with all its outcomes. */
export type PredictMarketRecord = {
  id: string;
  providerId: string;
  slug: string;
  title: string;
  description: string;
  image: string;
  status: PredictMarketStatus;
  category: string;
  tags: PredictTag[];
  outcomes: PredictOutcome[];
  series: PredictSeries[];
  /** In dollars, for all its outcomes. */
  volume: number;
  liquidity: number;
  startDate?: string;
  /** When the game or the period of a series begins. */
  startTime?: string;
  endDate?: string;
  /** The price that a coin must reach for "Up", if the venue has given it. */
  targetPrice?: number;
  parentMarketId?: string;
  game?: PredictGame;
  childMarketIds?: string[];
  isHighlighted?: boolean;
};

export type MarketPage = { markets: PredictMarketRecord[]; nextCursor: string | null };
export type MarketSearchResult = { markets: PredictMarketRecord[]; totalResults: number };

export type GetMarketsParams = {
  category?: string;
  limit?: number;
  afterCursor?: string;
  /** Pairs of names and values, joined by "&". */
  customQueryParams?: string;
};

export type MarketListOrder =
  'liquidity' | 'volume' | 'volume24hr' | 'ending_soon' | 'newest' | 'upcoming' | 'start_time';

export type ListMarketsParams = {
  tagSlugs?: string[];
  /** Ids of tags. */
  excludedTags?: string[];
  status?: PredictMarketStatus;
  order?: MarketListOrder;
  startTimeMinMinutesAgo?: number;
  /** Further filters of the venue, by name. */
  queryParams?: Record<string, string | number | boolean | string[]>;
  limit?: number;
  afterCursor?: string;
};

export type FilterOptionsParams = {
  source: string;
  baseTagSlug?: string;
  baseParams?: ListMarketsParams;
  limit?: number;
};
export type PredictFilterOption = { id: string; label: string; source: string; params: ListMarketsParams };

export type SearchMarketsParams = { q: string; limit?: number; page?: number };
export type MarketSeriesParams = { seriesId: string; endDateMin: string; endDateMax: string; limit?: number };

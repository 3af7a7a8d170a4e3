import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import type { CaipChainId } from '@nembra/primitives';
import { type FeedItem, nameOfTrader } from '@nembra/social-controllers';
import type { TypeFilter } from '../leaderboard/filters';
import { formatTradeDayLabel } from '../utils/formatters';
import {
  getPerpTradeAction,
  getSupportedXyzPerpMarketSymbol,
  HYPERLIQUID_CHAIN_NAME,
  isPerpTrade,
  tradeTimestampToMs,
} from '../utils/positions';
import { positionToQuickBuyTarget } from '../utils/quickBuyTarget';

export const FEED_CAIP2_CHAINS = [
  'eip155:8453',
  'eip155:1',
  'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
  'eip155:999',
] as const;

export type FeedAction = 'bought' | 'sold' | 'opened_long' | 'opened_short' | 'closed_long' | 'closed_short';

type CommonFields = {
  id: string;
  positionId?: string;
  /** In milliseconds. */
  timestamp: number;
  traderId: string;
  traderAddress: string;
  username: string;
  imageUrl?: string | null;
  action: FeedAction;
  usd: number;
  isNewPosition: boolean;
};
export type SpotFeedRow = CommonFields & {
  type: 'spot';
  tokenAddress: string;
  tokenSymbol: string;
  tokenName: string;
  chain: CaipChainId;
};
export type PerpsFeedRow = CommonFields & {
  type: 'perps';
  marketSymbol: string;
  marketName?: string;
  /** The perps market in which the wallet would trade. */
  tradeSymbol: string;
};
export type FeedRow = SpotFeedRow | PerpsFeedRow;

/** Converts a feed item into a row. Null if it is not a trade, or its chain is unknown to the wallet. */
export function toFeedRow(item: FeedItem): FeedRow | null {
  const { id, positionId, trader, trade, isNewPosition, tokenSymbol, tokenName } = item;
  const { classification, direction } = trade;
  if (classification === 'send' || classification === 'receive') return null;
  const common = {
    id,
    positionId,
    timestamp: tradeTimestampToMs(trade.timestamp),
    traderId: trader.profileId,
    traderAddress: trader.address,
    username: nameOfTrader(trader),
    imageUrl: trader.imageUrl,
    usd: trade.usdCost,
    isNewPosition,
  };
  if (isPerpTrade(trade) || item.chain.toLowerCase() === HYPERLIQUID_CHAIN_NAME) {
    return {
      ...common,
      type: 'perps',
      action: getPerpTradeAction(trade),
      marketSymbol: getPerpsDisplaySymbol(tokenSymbol),
      marketName: tokenName || undefined,
      tradeSymbol: getSupportedXyzPerpMarketSymbol(tokenSymbol).targetSymbol,
    };
  }
  const target = positionToQuickBuyTarget(item);
  return target && { ...common, type: 'spot', action: direction === 'buy' ? 'bought' : 'sold', ...target };
}

/** Removes duplicates: new trades that arrive while older pages load shift some trades to the next page. */
export function toFeedRows(items: readonly FeedItem[]): FeedRow[] {
  const byId = new Map<string, FeedRow>();
  for (const item of items) {
    const row = byId.has(item.id) ? null : toFeedRow(item);
    if (row) byId.set(row.id, row);
  }
  return [...byId.values()];
}

export function matchesTypeFilter({ type }: Pick<FeedRow, 'type'>, filter: TypeFilter): boolean {
  if (filter === 'all') return true;
  return type === (filter === 'tokens' ? 'spot' : 'perps');
}

export type DaySection<Row> = { dateLabel: string; data: Row[] };

/** Groups consecutive rows of the same day. */
export function groupByDay<Row extends { timestamp: number }>(rows: readonly Row[]): DaySection<Row>[] {
  const sections: DaySection<Row>[] = [];
  for (const row of rows) {
    const dateLabel = formatTradeDayLabel(row.timestamp);
    const last = sections.at(-1);
    if (last?.dateLabel === dateLabel) last.data.push(row);
    else sections.push({ dateLabel, data: [row] });
  }
  return sections;
}

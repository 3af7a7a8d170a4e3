/*
 * Turns the exchange's order book messages into the best prices that complete a market's price
 * updates, and into a book with running totals for screens. Both message handlers pass the first
 * level of each side to noteTop, which writes to the caller's caches and then notifies. The book
 * for screens is calculated from its arguments and the clock alone, and touches no cache.
 */
import type { BboWsEvent, L2BookWsEvent } from '@nktkas/hyperliquid';
import type { PerpsOrderBook, PerpsOrderBookLevel, PerpsPriceUpdate } from '../types/records';
import { toPlainText } from '../utils/decimals';

/** A market's best bid and ask; a side without orders is missing. */
export type BookTop = { bestBid?: string; bestAsk?: string; spread?: string; lastUpdated: number };

type BookLevel = { px: string; sz: string };
type TopHandlerOptions<Message> = {
  symbol: string;
  data: Message;
  orderBookCache: Map<string, BookTop>;
  cachedPriceData?: Map<string, PerpsPriceUpdate> | null;
  createPriceUpdate(symbol: string, price: string): PerpsPriceUpdate;
  notifySubscribers(): void;
};

export function processBboData({ data, ...options }: TopHandlerOptions<BboWsEvent>): void {
  if (data.coin === options.symbol && data.bbo) noteTop({ ...options, bid: data.bbo[0], ask: data.bbo[1] });
}

export function processL2BookData({ data, ...options }: TopHandlerOptions<L2BookWsEvent>): void {
  if (data.coin !== options.symbol || !data.levels) return;
  noteTop({ ...options, bid: data.levels[0]?.[0], ask: data.levels[1]?.[0] });
}

function noteTop({
  symbol,
  bid,
  ask,
  orderBookCache,
  cachedPriceData,
  createPriceUpdate,
  notifySubscribers,
}: Omit<TopHandlerOptions<never>, 'data'> & { bid?: BookLevel | null; ask?: BookLevel | null }): void {
  // With both sides empty, the earlier entry stays in the cache.
  if (!bid && !ask) return;
  const [bidPrice, askPrice] = [Number(bid?.px ?? 0), Number(ask?.px ?? 0)];
  // Replaces the entry instead of merging into it, so a side that has become empty does not keep
  // its old price.
  orderBookCache.set(symbol, {
    ...(bid && { bestBid: bid.px }),
    ...(ask && { bestAsk: ask.px }),
    ...(bidPrice > 0 && askPrice > 0 && { spread: (askPrice - bidPrice).toFixed(5) }),
    lastUpdated: Date.now(),
  });
  // The best prices only complete a known price; they are not one themselves.
  const known = cachedPriceData?.get(symbol);
  if (!known) return;
  // Must follow the write to orderBookCache, so that createPriceUpdate can already read the new
  // best prices there. The price itself stays the same.
  cachedPriceData?.set(symbol, createPriceUpdate(symbol, known.price));
  notifySubscribers();
}

/** The order book for screens, cut to a number of levels per side. */
export function processAggregatedOrderBook(
  book: Partial<Pick<L2BookWsEvent, 'levels'>> | null | undefined,
  levels?: number,
): PerpsOrderBook {
  // Without a number of levels, slice keeps them all; a missing book or side gives an empty list.
  const [bids, asks] = [0, 1].map((side) => accumulate((book?.levels?.[side] ?? []).slice(0, levels))) as [Side, Side];
  // Relies on each side arriving with its best level first; an empty side counts as 0.
  const [bid, ask] = [bids, asks].map(({ levels: [best] }) => Number(best?.price ?? 0)) as [number, number];
  const hasBoth = bid > 0 && ask > 0;
  const spread = hasBoth ? ask - bid : 0;
  const mid = hasBoth ? (ask + bid) / 2 : 0;
  return {
    bids: bids.levels,
    asks: asks.levels,
    spread: spread.toFixed(5),
    spreadPercentage: mid > 0 ? ((spread / mid) * 100).toFixed(4) : '0',
    midPrice: mid.toFixed(5),
    lastUpdated: Date.now(),
    maxTotal: toPlainText(Math.max(bids.size, asks.size)),
  };
}

type Side = { levels: PerpsOrderBookLevel[]; size: number };

function accumulate(levels: readonly BookLevel[]): Side {
  let [size, worth] = [0, 0];
  // The sums run from the best level outwards: 1 at 100 and then 2 at 99 give a total of 3 and a
  // totalNotional of 298.00.
  const accumulated = levels.map(({ px, sz }) => {
    const notional = Number(px) * Number(sz);
    size += Number(sz);
    worth += notional;
    return {
      price: px,
      size: sz,
      total: toPlainText(size),
      notional: notional.toFixed(2),
      totalNotional: worth.toFixed(2),
    };
  });
  return { levels: accumulated, size };
}

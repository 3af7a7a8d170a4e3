/*
 * Replays a list of trades into positions and derives all figures from them on request, so
 * profiles, the leaderboard and the feed cannot disagree. `add` is the only way in, for the seeds
 * in the constructor as well as for later trades, and it needs trades in order of time because an
 * exit is measured against what is held at that moment. Nothing derived is stored: each query
 * prices the positions anew at the world's current time. Internal times are in milliseconds and
 * are converted only on output.
 */
import type { Surroundings } from '../backend';
import { DAY_MS } from '../prices/markets';
import { type Asset, type AssetName, assets, createPriceOf } from './market';
import { type SeedTrade, seedTrades, traders } from './traders';

/**
 * `amount` counts tokens, and `price` is the dollar price at the time of the trade, so their
 * product is the trade's value in dollars.
 */
type Trade = SeedTrade & { id: string; time: number; amount: number; price: number };
/**
 * The trades are in the order in which they were added. The first is always an entry, which lets
 * the code below read `trades[0]` and divide by the amount bought.
 */
type Position = { id: string; profileId: string; asset: Asset; trades: Trade[] };

const DAYS: Record<string, number> = { '7d': 7, '30d': 30 };

/** Statistics, positions and the feed, all computed from one list of trades. */
export class Books {
  readonly #world: Surroundings;
  readonly #priceOf: (asset: Asset, time: number) => number;
  readonly #positions: Position[] = [];

  constructor(world: Surroundings) {
    this.#world = world;
    this.#priceOf = createPriceOf(world);
    const now = world.now();
    // The oldest trade comes first, since an exit replayed before its entry would find no open
    // position and be dropped. The copy keeps the shared seed list in its own order.
    const inOrder = [...seedTrades].sort((left, right) => right.ageMs - left.ageMs);
    for (const trade of inOrder) this.add(trade, now - trade.ageMs);
  }

  /** Adds a trade and returns its position. */
  add(trade: SeedTrade, time = this.#world.now()) {
    const asset = assets[trade.asset];
    const price = this.#priceOf(asset, time);
    // Only a position that still holds something is continued. An entry after a complete exit
    // therefore opens a new position, and the closed one keeps its result.
    const known = this.#positions.findLast(
      (position) => position.profileId === trade.profileId && position.asset === asset && heldOf(position) > 0,
    );
    // An exit with nothing to sell records nothing; the caller gets undefined.
    if (!known && !trade.isEntry) return undefined;
    const position: Position = known ?? {
      id: `position-${this.#positions.length + 1}`,
      profileId: trade.profileId,
      asset,
      trades: [],
    };
    if (!known) this.#positions.push(position);
    const held = heldOf(position);
    // An entry of $100 at a price of 4 adds 25 tokens. An exit with a share of 0.5 then removes
    // 12.5, and one without a share removes all that is left.
    const amount = trade.isEntry ? trade.usd / price : held * (trade.share ?? 1);
    const made = { ...trade, id: `${position.id}-${position.trades.length + 1}`, time, price, amount };
    position.trades.push(made);
    return { position, trade: made, isNew: !known };
  }

  leaderboard({ sort = 'pnl7d', chains, limit = 50 }: { sort?: string; chains: string[]; limit?: number }) {
    // `roi30d` is split into `roi` and `30d`. A sort key of any other form falls back to the
    // profit of seven days.
    const [, metric = 'pnl', period = '7d'] = /^(pnl|roi|winRate)(7d|30d)$/.exec(sort) ?? [];
    const rows = traders
      .filter(({ profileId }) => this.#positionsOf(profileId).some(({ asset }) => isOn(asset, chains)))
      .map((trader) => {
        // A silent trader's figures are left out of the row but still decide its rank. Someone
        // without a closed position has no win rate and scores -1, below a trader who has lost
        // every time.
        const { pnl, roiPercent, winRate } = this.#results(trader.profileId, DAYS[period] ?? 7, chains);
        const figures = trader.isSilent ? {} : { pnl, roiPercent, winRate };
        return {
          ...describe(trader),
          ...figures,
          score: { pnl, roi: roiPercent, winRate: winRate ?? -1 }[metric] ?? 0,
        };
      });
    return rows
      .sort((left, right) => right.score - left.score)
      .slice(0, limit)
      .map(({ score, ...row }) => row);
  }

  profile(profileId: string) {
    // Accepts the profile id or the address. `positions` goes through this method too, so it takes
    // either as well.
    const trader = traders.find((one) => one.profileId === profileId || one.address === profileId);
    if (!trader) return undefined;
    const { pnl, winRate, tradeCount } = this.#results(trader.profileId, 7, []);
    return {
      ...describe(trader),
      ...(!trader.isSilent && { pnl7d: pnl, winRate7d: winRate }),
      tradeCount7d: tradeCount,
      twitterUrl: trader.twitterUrl,
    };
  }

  positions(profileId: string, isOpen: boolean) {
    const trader = this.profile(profileId);
    return this.#positionsOf(trader?.profileId ?? '')
      .filter((position) => heldOf(position) > 0 === isOpen)
      .map((position) => this.describePosition(position));
  }

  position(id: string) {
    const position = this.#positions.find((one) => one.id === id);
    return position && this.describePosition(position);
  }

  /**
   * Without `profileIds` the feed covers everyone, whereas an empty set gives an empty feed.
   * Trades of the same moment are ordered by id, so that repeated calls return the same order.
   */
  feed({ profileIds, chains }: { profileIds?: ReadonlySet<string>; chains: string[] }) {
    return this.#positions
      .filter(({ profileId, asset }) => (profileIds?.has(profileId) ?? true) && isOn(asset, chains))
      .flatMap((position) => position.trades.map((trade, index) => ({ position, trade, isNew: index === 0 })))
      .sort((left, right) => right.trade.time - left.trade.time || (left.trade.id < right.trade.id ? -1 : 1))
      .map(({ position, trade, isNew }) => ({
        id: trade.id,
        positionId: position.id,
        trader: describe(traders.find(({ profileId }) => profileId === position.profileId)!),
        ...withoutId(position.asset),
        isNewPosition: isNew,
        trade: this.#describeTrade(trade, position.asset),
      }));
  }

  /**
   * Works with the average entry price. Buying 10 at $2 and 10 at $4 costs $60, an average of 3.
   * Selling 5 at $6 realizes 5 × 3 = 15. At a current price of 5, the remaining 15 are up 15 × 2 =
   * 30, so `pnlPercent` is 45 / 60, or 75.
   */
  describePosition(position: Position) {
    const { asset, trades } = position;
    const held = heldOf(position);
    const isPerp = asset.chain === 'hyperliquid';
    const price = this.#priceOf(asset, this.#world.now());
    // Turns the sign of every gain for a short position, which earns when the price falls below
    // the average.
    const side = trades[0]!.isShort ? -1 : 1;
    const bought = sum(
      trades.filter(({ isEntry }) => isEntry),
      ({ amount, price: paid }) => amount * paid,
    );
    const boughtAmount = sum(
      trades.filter(({ isEntry }) => isEntry),
      ({ amount }) => amount,
    );
    const average = bought / boughtAmount;
    const exits = trades.filter(({ isEntry }) => !isEntry);
    const sold = sum(exits, ({ amount, price: got }) => amount * got);
    const realized = sum(exits, ({ amount, price: got }) => side * amount * (got - average));
    const open = side * held * (price - average);
    const leverage = trades[0]!.leverage ?? 1;
    // The trader's own stake in what is still held: 15 tokens at an average of 3 with a leverage
    // of 3 give 15. A perpetual position is worth this stake plus its open gain, not the full
    // value of the tokens.
    const margin = (held * average) / leverage;
    const last = trades.at(-1)!;
    return {
      positionId: position.id,
      trader: describe(traders.find(({ profileId }) => profileId === position.profileId)!),
      ...withoutId(asset),
      positionAmount: held,
      boughtUsd: bought,
      soldUsd: sold,
      realizedPnl: realized,
      currentValueUSD: isPerp ? margin + open : held * price,
      ...(isPerp && { marginUsd: margin, perpPositionType: side === 1 ? 'long' : 'short', perpLeverage: leverage }),
      pnlPercent: ((realized + open) / bought) * 100,
      ...(asset.assetId && { marketCap: price * Math.round(6e9 / Math.sqrt(price)) }),
      lastTradeAt: this.#timeOf(last),
      trades: trades.map((trade) => this.#describeTrade(trade, asset)).reverse(),
    };
  }

  /**
   * Entering a long position or leaving a short one is a buy; leaving a long or entering a short
   * is a sell. The transaction hash is built from the trade's id, so it stays the same between
   * calls.
   */
  #describeTrade(trade: Trade, { chain }: Asset) {
    const isPerp = chain === 'hyperliquid';
    return {
      direction: trade.isEntry !== Boolean(trade.isShort) ? 'buy' : 'sell',
      intent: trade.isEntry ? 'enter' : 'exit',
      classification: isPerp ? 'perp' : 'spot',
      ...(isPerp && { perpPositionType: trade.isShort ? 'short' : 'long', perpLeverage: trade.leverage }),
      tokenAmount: trade.amount,
      usdCost: trade.amount * trade.price,
      marketCap: null,
      timestamp: this.#timeOf(trade),
      transactionHash: `0x${Buffer.from(trade.id).toString('hex').padStart(64, '0')}`,
    };
  }

  /**
   * Some traders report in whole seconds, rounded down, so 1,999 ms becomes 1. Sorting and time
   * windows must use `time` itself, or the two units would be mixed.
   */
  #timeOf({ profileId, time }: Trade): number {
    const usesSeconds = traders.find((trader) => trader.profileId === profileId)?.usesSeconds;
    return usesSeconds ? Math.floor(time / 1000) : time;
  }

  #positionsOf = (profileId: string) => this.#positions.filter((position) => position.profileId === profileId);

  /**
   * A position belongs to the period if its last trade does, and it then counts as a whole. One
   * opened 20 days ago and last traded 3 days ago brings its entire result and all its trades into
   * the seven days.
   */
  #results(profileId: string, days: number, chains: string[]) {
    const from = this.#world.now() - days * DAY_MS;
    const positions = this.#positionsOf(profileId)
      .filter(({ asset, trades }) => isOn(asset, chains) && trades.at(-1)!.time >= from)
      .map((position) => ({ position, ...this.describePosition(position) }));
    // Gets the gain in dollars back from the percentage: 75 percent of $60 is $45.
    const pnlOf = ({ pnlPercent, boughtUsd }: { pnlPercent: number; boughtUsd: number }) =>
      (pnlPercent * boughtUsd) / 100;
    const pnl = sum(positions, pnlOf);
    const closed = positions.filter(({ positionAmount }) => positionAmount === 0);
    // The return is weighted by money spent: gains of 45 on $60 and -15 on $40 give 30 / 100, or
    // 30 percent. Without positions it is 0, which avoids a division by zero. `winRate` is a
    // fraction from 0 to 1 and covers closed positions only.
    return {
      pnl,
      roiPercent: positions.length > 0 ? (pnl / sum(positions, ({ boughtUsd }) => boughtUsd)) * 100 : 0,
      winRate: closed.length > 0 ? closed.filter((one) => pnlOf(one) > 0).length / closed.length : undefined,
      tradeCount: sum(positions, ({ trades }) => trades.length),
    };
  }
}

/**
 * Repeated partial exits can leave a tiny remainder from rounding. Anything below 1e-9 counts as
 * zero, or a sold position would still pass for open in `add` and never enter the win rate.
 */
function heldOf({ trades }: Position): number {
  const held = sum(trades, ({ isEntry, amount }) => (isEntry ? amount : -amount));
  return held < 1e-9 ? 0 : held;
}

const sum = <Item>(items: readonly Item[], read: (item: Item) => number) =>
  items.reduce((total, item) => total + read(item), 0);
/**
 * An empty list of chains means no filter, not no match.
 */
const isOn = ({ chain }: Asset, chains: string[]) => chains.length === 0 || chains.includes(chain);
const withoutId = ({ assetId, ...asset }: Asset) => asset;
/**
 * Picks the public fields by name, so that `isSilent` and `usesSeconds` stay out of the answers. A
 * missing picture becomes null.
 */
const describe = ({ profileId, address, username, imageUrl }: (typeof traders)[number]) => ({
  profileId,
  address,
  username,
  imageUrl: imageUrl ?? null,
});

export type { AssetName };

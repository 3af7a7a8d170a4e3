/*
 * Books trades on accounts: positions, realised profit, cash and fees. A position's size is
 * signed, its entry is the total value paid or received rather than a price, and its own cash
 * matters only when it is isolated. Both applyTrade and charge change the account's position map
 * entries and cash, while feesOf and directionOf only compute.
 */
import type { Hex } from 'viem';
import type { Account } from './Account';
import { abs, divideUp, least, most } from './amounts';
import type { Market } from './Market';
import type { Order } from './Order';
import type { Twap } from './TwapDesk';

/** In hundred thousandths of the traded value. */
const FEES = { taker: 45n, maker: 15n };

export type Trade = { size: bigint; price: bigint; hash: Hex; id: number; isTaker: boolean; twap?: Twap };

/** Applies a trade to the account's position and returns the realised profit. */
export function applyTrade(account: Account, { market, isBuy, tif }: Order, { size, price }: Trade): bigint {
  let position = account.positions.get(market);
  let profit = 0n;
  let added = size;
  // The trade opposes the position. Selling 8 against a long of 5 closes 5 here and leaves 3 to
  // open a short below.
  if (position && position.size > 0n !== isBuy) {
    const held = abs(position.size);
    const closed = least(held, size);
    // A full close takes the whole entry, so no rounding remainder stays behind.
    const entry = closed === held ? position.entry : (position.entry * closed) / held;
    profit = isBuy ? entry - closed * price : closed * price - entry;
    added = size - closed;
    const received = isBuy ? -closed * price : closed * price;
    if (position.isCross) account.addCash(market.dex, received);
    else {
      // The position's value before it shrinks: its cash plus its coins at this price.
      const equity = position.cash + position.size * price;
      const share = closed === held ? equity : (equity * closed) / held;
      // An isolated position can't lose more than its margin.
      const released = tif === 'LiquidationMarket' ? most(0n, share) : share;
      // A long of 10 bought at 100 with leverage 5 holds cash of -800. Selling 5 at 110 receives
      // 550 and releases half the equity of 300, which leaves -400.
      position.cash += received - released;
      account.addCash(market.dex, released);
    }
    position.entry -= entry;
    position.size += isBuy ? closed : -closed;
    position.funding.sinceChange = 0n;
    if (position.size === 0n) {
      account.positions.delete(market);
      // Makes any surplus open a fresh position with the account's current leverage setting; a
      // position that persists keeps its own.
      position = undefined;
    }
  }
  if (added === 0n) return profit;

  const { isCross, value: leverage } = account.leverageOf(market);
  position ??= {
    market,
    size: 0n,
    entry: 0n,
    leverage,
    isCross,
    cash: 0n,
    funding: { allTime: 0n, sinceOpen: 0n, sinceChange: 0n },
  };
  account.positions.set(market, position);
  const spent = isBuy ? -added * price : added * price;
  if (position.isCross) account.addCash(market.dex, spent);
  else {
    const margin = divideUp(added * price, position.leverage);
    position.cash += spent + margin;
    account.addCash(market.dex, -margin);
  }
  position.entry += added * price;
  position.size += isBuy ? added : -added;
  position.funding.sinceChange = 0n;
  return profit;
}

/** Takes a fee from the free cash, or else from the position. */
export function charge(account: Account, market: Market, fee: bigint): void {
  const position = account.positions.get(market);
  // The position pays only what free cash can't cover: with a fee of 10 and 4 free, it pays 6.
  // Cross positions pay nothing themselves.
  const own = position && !position.isCross ? least(fee, most(0n, fee - most(0n, account.free(market.dex)))) : 0n;
  if (position && own > 0n) position.cash -= own;
  account.addCash(market.dex, own - fee);
}

export function feesOf(
  { market, builder }: Order,
  { size, price, isTaker }: Trade,
): { fee: bigint; builderFee: bigint } {
  const worth = size * price;
  const base = worth * (isTaker ? FEES.taker : FEES.maker);
  const builderFee = builder ? divideUp(worth * builder.tenthsBps, 100_000n) : 0n;
  // The returned fee already includes the builder's part, which the market's scale doesn't affect.
  return { fee: divideUp(base * scaleOf(market), 100_000n * 100n) + builderFee, builderFee };
}

/** The fee scale in percent: the operators of other DEXs add a share of their own. */
function scaleOf({ dex, seed }: Market): bigint {
  if (!dex.name) return 100n;
  const share = BigInt(Math.round(Number(dex.deployerFeeScale) * 100));
  // A share of 50 gives 150 percent and one of 300 gives 600; both formulas meet at 200.
  const scale = share < 100n ? 100n + share : share * 2n;
  return seed.hasGrowthMode ? scale / 10n : scale;
}

export function directionOf({ before, after, order }: { before: bigint; after: bigint; order: Order }): string {
  const nameOf = (size: bigint) => (size > 0n ? 'Long' : 'Short');
  if (order.tif === 'LiquidationMarket') return `Liquidated ${nameOf(before)}`;
  // A flip must be caught before sizes are compared, or going from 5 to -3 would read as a plain
  // close.
  if (before !== 0n && after !== 0n && before > 0n !== after > 0n) return `${nameOf(before)} > ${nameOf(after)}`;
  return abs(after) > abs(before) ? `Open ${nameOf(after)}` : `Close ${nameOf(before)}`;
}

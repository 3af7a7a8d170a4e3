import type { PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';

type Holding = {
  /** In coins, below zero for a short. */
  size: number;
  /** Its money, less what the coins cost. */
  cash: number;
};

/** Where the exchange would take a position on a margin of its own; nothing where no price does it. */
export function calculateLiquidation({ size, cash }: Holding, maxLeverage: number): number | undefined {
  if (!size || !(maxLeverage > 0)) return undefined;
  // It goes when what it is worth falls to half of the least margin that the market asks.
  const price = -cash / (size - Math.abs(size) / (2 * maxLeverage));
  return price > 0 && Number.isFinite(price) ? price : undefined;
}

export function toHolding({ size, leverage, marginUsed, positionValue }: PerpsPosition): Holding {
  const coins = Number(size);
  // Without the exchange's own figure: the margin, less what the coins are worth now.
  const cash = leverage.rawUsd ?? Number(marginUsed) - Math.sign(coins) * Number(positionValue);
  return { size: coins, cash: Number(cash) };
}

/** What an order makes of the position that stands in its market. */
export type PositionOutcome = {
  change: 'opens' | 'grows' | 'shrinks' | 'closes' | 'turns';
  /** In coins, below zero for a short. */
  size: number;
  /** The coins of the order that are left once it has closed what stood on the other side. */
  opened: number;
  /** What of the held margin becomes free. */
  freedMargin: number;
  /** What stands behind the position then. */
  margin: number;
  liquidationPrice?: number;
};

/** Reckons with an order that is filled at `price`. Gives nothing while a figure of it is missing. */
export function foretellPosition({
  position,
  isBuy,
  size,
  price,
  leverage,
  maxLeverage,
  reduceOnly = false,
}: {
  position?: PerpsPosition;
  isBuy: boolean;
  size: BigNumber.Value;
  price: number;
  leverage: number;
  maxLeverage: number;
  reduceOnly?: boolean;
}): PositionOutcome | undefined {
  const side = isBuy ? 1 : -1;
  const before = new BigNumber(position?.size ?? 0);
  const isAgainst = before.times(side).lt(0);
  const closed = isAgainst ? BigNumber.min(before.abs(), size) : new BigNumber(0);
  const coins = reduceOnly ? closed : new BigNumber(size);
  if (!coins.gt(0) || !(price > 0) || !(leverage > 0)) return undefined;
  const opened = coins.minus(closed).toNumber();
  const after = before.plus(coins.times(side)).toNumber();
  const held = position ? toHolding(position) : { size: 0, cash: 0 };
  const kept = before.isZero() ? 0 : 1 - closed.div(before.abs()).toNumber();
  const cash = held.cash * kept + opened * price * (1 / leverage - side);
  // All that the account has stands behind a cross position, which only the exchange can reckon with.
  const isCross = position?.leverage.type === 'cross';
  return {
    change: nameChange({ before: before.toNumber(), after, isAgainst }),
    size: after,
    opened,
    freedMargin: Math.max(0, (held.cash + held.size * price) * (1 - kept)) || 0,
    margin: cash + after * price,
    liquidationPrice: isCross ? undefined : calculateLiquidation({ size: after, cash }, maxLeverage),
  };
}

function nameChange({ before, after, isAgainst }: { before: number; after: number; isAgainst: boolean }) {
  if (before === 0) return 'opens';
  if (!isAgainst) return 'grows';
  if (after === 0) return 'closes';
  return after > 0 === before > 0 ? 'shrinks' : 'turns';
}

import type { PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';

type Holding = {
  /** In coins, negative for a short. */
  size: number;
  /** Margin minus the cost of the coins, in dollars. */
  cash: number;
};

/** The liquidation price of a position with isolated margin. Undefined if no price would liquidate it. */
export function calculateLiquidation({ size, cash }: Holding, maxLeverage: number): number | undefined {
  if (!size || !(maxLeverage > 0)) return undefined;
  // A position is liquidated when its value falls to half of the minimum margin at the market's maximum leverage.
  const price = -cash / (size - Math.abs(size) / (2 * maxLeverage));
  return price > 0 && Number.isFinite(price) ? price : undefined;
}

export function toHolding({ size, leverage, marginUsed, positionValue }: PerpsPosition): Holding {
  const coins = Number(size);
  // If the exchange sends no figure: the margin minus the current value of the coins.
  const cash = leverage.rawUsd ?? Number(marginUsed) - Math.sign(coins) * Number(positionValue);
  return { size: coins, cash: Number(cash) };
}

/**
 * The margin that the exchange moves into a position when its leverage is changed: the new leverage then applies to the
 * position's present value, so a loss is made up for.
 */
export function getRefilledMargin(position: PerpsPosition | undefined, leverage: number): number {
  if (position?.leverage.type !== 'isolated' || position.leverage.value === leverage) return 0;
  return Math.max(0, Number(position.positionValue) / leverage - Number(position.marginUsed));
}

/** The effect of an order on the position in its market. */
export type PositionOutcome = {
  change: 'opens' | 'grows' | 'shrinks' | 'closes' | 'turns';
  /** In coins, negative for a short. */
  size: number;
  /** The part of the order that opens a position, after closing one on the other side. In coins. */
  opened: number;
  /** The margin that the position gets because the order changes its leverage. */
  refilledMargin: number;
  /** The part of the position's margin that the order frees. */
  freedMargin: number;
  /** The position's margin after the order. */
  margin: number;
  liquidationPrice?: number;
};

/** Predicts the position after an order filled at `price`. Undefined if a figure is missing. */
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
  // An order that only closes leaves the leverage as it is.
  const refilledMargin = opened > 0 ? getRefilledMargin(position, leverage) : 0;
  const held = position ? toHolding(position) : { size: 0, cash: 0 };
  held.cash += refilledMargin;
  const kept = before.isZero() ? 0 : 1 - closed.div(before.abs()).toNumber();
  const cash = held.cash * kept + opened * price * (1 / leverage - side);
  // A cross position's margin is the whole account balance, so only the exchange can calculate its liquidation price.
  const isCross = position?.leverage.type === 'cross';
  return {
    change: nameChange({ before: before.toNumber(), after, isAgainst }),
    size: after,
    opened,
    refilledMargin,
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

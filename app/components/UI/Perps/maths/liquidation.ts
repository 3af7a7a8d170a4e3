import type { PerpsPosition } from '@nembra/perps-controller';

type Holding = {
  /** In coins, below zero for a short. */ size: number /** Its money, less what the coins cost. */;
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

/** Where a position would be taken after an order that is filled at `price`. */
export function estimateLiquidationPrice({
  position,
  isBuy,
  size,
  price,
  leverage,
  maxLeverage,
}: {
  position?: PerpsPosition;
  isBuy: boolean;
  size: number;
  price: number;
  leverage: number;
  maxLeverage: number;
}): number | undefined {
  if (!(size > 0) || !(price > 0) || !(leverage > 0)) return undefined;
  // All that the account has stands behind a cross position, which only the exchange can reckon with.
  if (position?.leverage.type === 'cross') return undefined;
  const side = isBuy ? 1 : -1;
  const held = position ? toHolding(position) : { size: 0, cash: 0 };
  const isAgainst = held.size * side < 0;
  const closed = isAgainst ? Math.min(Math.abs(held.size), size) : 0;
  const left = held.size === 0 ? 0 : 1 - closed / Math.abs(held.size);
  const added = size - closed;
  return calculateLiquidation(
    {
      size: held.size * left + added * side,
      cash: held.cash * left + added * price * (1 / leverage - side),
    },
    maxLeverage,
  );
}

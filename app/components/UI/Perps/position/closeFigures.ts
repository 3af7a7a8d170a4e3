import type { PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';

/** The figures for closing a share of a position, before fees. */
export function getCloseFigures({
  position,
  percent,
  price,
  szDecimals,
}: {
  position: PerpsPosition;
  /** The share of the position to close, up to 100. */
  percent: number;
  price: number;
  szDecimals: number;
}) {
  const held = new BigNumber(position.size).abs();
  const isWhole = percent >= 100;
  const closed = isWhole ? held : held.times(percent).div(100).decimalPlaces(szDecimals, BigNumber.ROUND_DOWN);
  const share = held.isZero() ? 0 : closed.div(held).toNumber();
  const side = position.size.startsWith('-') ? -1 : 1;
  const pnl = (price - Number(position.entryPrice)) * closed.toNumber() * side;
  // The original margin, since `marginUsed` already includes the profit or loss.
  const marginIn = Number(position.marginUsed) - Number(position.unrealizedPnl);
  return {
    isWhole,
    /** In coins. */
    size: closed.toFixed(),
    worth: closed.times(String(price)).toNumber(),
    pnl,
    /** The payout after fees. Never negative, as no more than the margin can be lost. */
    receives: (fee: number) => Math.max(0, marginIn * share + pnl - fee),
  };
}

/** The share of a position to close for an amount in dollars, in percent. */
export function getPercentToClose(dollars: number, worthOfPosition: number): number {
  const percent = (dollars * 100) / worthOfPosition;
  // The price moves while the user types what the whole position is worth, and a tiny rest would stay open.
  return percent > 99.9 ? 100 : percent;
}

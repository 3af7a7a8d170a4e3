import type { PredictPositionRecord } from '@nembra/predict-controller';

export type PositionsPnl = { amount: number; percent?: number };

/** The profit or loss of positions, in dollars rounded to cents, and in percent of their cost. */
export function getPositionsPnl(positions: readonly PredictPositionRecord[]): PositionsPnl {
  const sum = (read: (position: PredictPositionRecord) => number) =>
    positions.reduce((total, position) => total + read(position), 0);
  const invested = sum(({ initialValue }) => initialValue);
  const amount = sum(({ currentValue }) => currentValue) - invested;
  // Less than half a cent counts as zero.
  return { amount: Math.round(amount * 100) / 100 || 0, ...(invested > 0 && { percent: (amount / invested) * 100 }) };
}

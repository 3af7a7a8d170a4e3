import type { PerpsOrderFill, PerpsPosition } from '@nembra/perps-controller';

/**
 * When a position was opened, or flipped to its current side. If that trade is not among the given ones, returns the
 * time of the oldest known trade.
 */
export function getOpeningTime(
  { symbol, size }: Pick<PerpsPosition, 'symbol' | 'size'>,
  newestFirst: readonly PerpsOrderFill[],
): number | undefined {
  const side = Math.sign(Number(size));
  const opening = newestFirst.find(
    (fill) => fill.symbol === symbol && Math.sign(Number(fill.startPosition ?? 0)) !== side,
  );
  return (opening ?? newestFirst.at(-1))?.timestamp;
}

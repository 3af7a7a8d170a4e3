import type { PerpsOrderFill, PerpsPosition } from '@nembra/perps-controller';

/**
 * When a position was opened or turned to its present side. One that none of the last trades has opened is older than all
 * of them.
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

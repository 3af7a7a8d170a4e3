import type { PerpsPosition } from '@nembra/perps-controller';

/** At least a tenth of a position's value has to stay as its margin, whatever its leverage. */
const MOST_LEVERAGE_LEFT = 10;

/** The dollars that can be taken out of a position, with half a percent left for a price that moves meanwhile. */
export function getSpareMargin({ marginUsed, positionValue, leverage }: PerpsPosition): number {
  const kept = (Number(positionValue) / Math.min(leverage.value, MOST_LEVERAGE_LEFT)) * 1.005;
  return Math.max(0, Number(marginUsed) - kept);
}

import type { PerpsPosition } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { getPositionDirection } from '../orders/orderRules';

export type ReduceOnlyErrorCode = 'no_position' | 'wrong_side' | 'too_large';
type Input = { reduceOnly: boolean; direction: 'long' | 'short'; position: Pick<PerpsPosition, 'size'> | undefined };

/** The largest floating-point error when comparing sizes. */
const SIZE_TOLERANCE = 1e-10;

/** Whether a reduce-only order fits the position. The exchange would otherwise refuse or shorten it. */
export function validateReduceOnlyOrder({
  reduceOnly,
  direction,
  orderSize,
  position,
}: Input & { orderSize: string }): { isValid: boolean; isFullClose: boolean; errorCode?: ReduceOnlyErrorCode } {
  if (!reduceOnly) return { isValid: true, isFullClose: false };
  const refuse = (errorCode: ReduceOnlyErrorCode) => ({ isValid: false, isFullClose: false, errorCode });
  const held = getPositionDirection(position?.size);
  if (!position || held === 'unknown') return refuse('no_position');
  if (held === direction) return refuse('wrong_side');
  const typed = new BigNumber(orderSize || 0);
  const size = typed.gt(0) && typed.isFinite() ? typed : new BigNumber(0);
  const rest = new BigNumber(position.size).abs().minus(size);
  if (rest.lt(-SIZE_TOLERANCE)) return refuse('too_large');
  return { isValid: true, isFullClose: rest.abs().lte(SIZE_TOLERANCE) };
}

/** The error that can be shown before a size is typed. */
export function getReduceOnlyPositionError(input: Input): 'no_position' | 'wrong_side' | undefined {
  const { errorCode } = validateReduceOnlyOrder({ ...input, orderSize: '0' });
  return errorCode === 'too_large' ? undefined : errorCode;
}

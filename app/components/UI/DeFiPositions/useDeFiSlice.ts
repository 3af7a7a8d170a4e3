/*
 * Reduces the positions to one slice of the balance breakdown, with a visibility, a status and a
 * value. The value is 0 unless the feature is enabled and the positions are ready.
 */
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import type { BalanceBreakdownSlice } from '~/components/UI/Homepage';
import { selectIsHeldAsToken } from '~/selectors/assets/heldAsToken';
import { useDeFiPositions } from './useDeFiPositions';

/** Hidden when the account has no positions. A position that is also in the token list is counted only there. */
export function useDeFiSlice(): BalanceBreakdownSlice {
  const { isEnabled, status, protocols, total } = useDeFiPositions();
  const isHeldAsToken = useSelector(selectIsHeldAsToken);
  return useMemo(() => {
    const isUnavailable = status === 'unavailable';
    // With a total of 100 and a supply of 30 that is also held as a token, the slice is worth 70.
    // Borrows and rewards are not taken off, and an unpriced position counts as 0.
    const countedTwice = protocols
      .flatMap(({ positions }) => positions)
      .filter(({ positionType, ...pool }) => ['supply', 'stake'].includes(positionType) && isHeldAsToken(pool))
      .reduce((sum, { marketValue = 0 }) => sum + marketValue, 0);
    return {
      key: 'defi',
      isVisible: isEnabled && (protocols.length > 0 || isUnavailable),
      status: !isEnabled ? 'ineligible' : status === 'loading' ? 'loading' : isUnavailable ? 'error' : 'ready',
      valueFiat: isEnabled && status === 'ready' ? total - countedTwice : 0,
    };
  }, [isEnabled, status, protocols, total, isHeldAsToken]);
}

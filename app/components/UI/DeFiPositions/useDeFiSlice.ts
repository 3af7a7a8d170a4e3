import { useMemo } from 'react';
import type { BalanceBreakdownSlice } from '~/components/UI/Homepage';
import { useDeFiPositions } from './useDeFiPositions';

/** Nothing is shown where nobody has ever had a position. */
export function useDeFiSlice(): BalanceBreakdownSlice {
  const { isEnabled, status, protocols, total } = useDeFiPositions();
  return useMemo(() => {
    const isUnavailable = status === 'unavailable';
    return {
      key: 'defi',
      isVisible: isEnabled && (protocols.length > 0 || isUnavailable),
      status: !isEnabled ? 'ineligible' : status === 'loading' ? 'loading' : isUnavailable ? 'error' : 'ready',
      valueFiat: isEnabled && status === 'ready' ? total : 0,
    };
  }, [isEnabled, status, protocols, total]);
}

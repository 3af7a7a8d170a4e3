import { usePredictBalance } from '../queries/usePredictBalance';
import { getPositionsPnl } from './getPositionsPnl';
import { isOpenPosition, usePredictPositions } from './usePredictPositions';

/** All that the selected account has at the venue, in dollars: what it can bet with, and what its shares are worth. */
export function usePredictPortfolio(options: { enabled?: boolean; livePriceUpdates?: boolean } = {}) {
  const balance = usePredictBalance(options);
  const { positions, isKnown, isLoading, error, refetch } = usePredictPositions(options);
  const open = positions.filter(isOpenPosition);
  const claimable = positions.filter((position) => position.claimable);
  const claimableAmount = claimable.reduce((sum, { currentValue }) => sum + currentValue, 0);
  const inPositions = open.reduce((sum, { currentValue }) => sum + currentValue, claimableAmount);
  return {
    positions,
    availableBalance: balance.data,
    /** Absent until all of it is known: a part would be taken for the whole. */
    portfolioValue: balance.data === undefined || !isKnown ? undefined : balance.data + inPositions,
    pnl: getPositionsPnl(open),
    openPositionCount: open.length,
    claimablePositionCount: claimable.length,
    claimableAmount,
    // What was lost can be cleared away, but there is nothing in it.
    hasClaimableWinnings: claimableAmount > 0,
    isLoading: balance.isLoading || isLoading,
    error: balance.error ?? error,
    refetch: () => Promise.all([balance.refetch(), refetch()]),
  };
}

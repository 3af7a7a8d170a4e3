import { usePredictBalance } from '../queries/usePredictBalance';
import { getPositionsPnl } from './getPositionsPnl';
import { isOpenPosition, usePredictPositions } from './usePredictPositions';

/** The selected account's money at the venue, in dollars: its balance and the value of its shares. */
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
    /** Undefined until both parts are known, since one part alone would look like the total. */
    portfolioValue: balance.data === undefined || !isKnown ? undefined : balance.data + inPositions,
    pnl: getPositionsPnl(open),
    openPositionCount: open.length,
    claimablePositionCount: claimable.length,
    claimableAmount,
    // Lost positions can be claimed too, but pay nothing.
    hasClaimableWinnings: claimableAmount > 0,
    isLoading: balance.isLoading || isLoading,
    error: balance.error ?? error,
    refetch: () => Promise.all([balance.refetch(), refetch()]),
  };
}

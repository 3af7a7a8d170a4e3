import { useRef } from 'react';
import { roundFunds } from '../parts/formatFunds';
import { usePredictAddress } from '../queries/selectedAccount';
import { usePredictBalance } from '../queries/usePredictBalance';
import { getPositionsPnl } from './getPositionsPnl';
import { isOpenPosition, usePredictPositions } from './usePredictPositions';

/** The selected account's money at the venue, in dollars: its balance and the value of its shares. */
export function usePredictPortfolio(options: { enabled?: boolean; livePriceUpdates?: boolean } = {}) {
  const balance = usePredictBalance(options);
  const { positions, isKnown, isFetching, isLoading, error, refetch } = usePredictPositions(options);
  const open = positions.filter(isOpenPosition);
  // What a sale has left over can win less than a cent, which is only claimed together with other winnings.
  const claimable = positions.filter(
    (position) => position.claimable && (position.currentValue === 0 || roundFunds(position.currentValue) > 0),
  );
  const claimableAmount = claimable.reduce((sum, { currentValue }) => sum + currentValue, 0);
  const inPositions = open.reduce((sum, { currentValue }) => sum + currentValue, claimableAmount);
  // Undefined until both parts are known, since one part alone would look like the total.
  const sum = balance.data === undefined || !isKnown ? undefined : balance.data + inPositions;
  return {
    positions,
    availableBalance: balance.data,
    portfolioValue: useSettledTotal(sum, balance.isFetching || isFetching),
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

/**
 * Keeps the total while its parts are read again. After a bet, the new shares and the old balance would count the stake
 * twice.
 */
function useSettledTotal(sum: number | undefined, isReading: boolean): number | undefined {
  const address = usePredictAddress();
  const settled = useRef({ address, sum });
  const isKept = isReading && sum !== undefined && settled.current.sum !== undefined;
  if (!isKept || settled.current.address !== address) settled.current = { address, sum };
  return settled.current.sum;
}

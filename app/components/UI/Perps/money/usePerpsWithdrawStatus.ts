import { formatPerpsFiat, type PerpsControllerState, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { PerpsToastOptions, showPerpsToast } from '../trading/perpsToasts';

type Requests = PerpsControllerState['withdrawalRequests'];

const NONE: Requests = [];
const selectRequests = (state: RootState) => selectPerpsControllerState(state)?.withdrawalRequests ?? NONE;
const selectArrivals = (state: RootState) =>
  selectPerpsControllerState(state)?.lastCompletedWithdrawalTxHashes.length ?? 0;

/** Tells once that a withdrawal has arrived, wherever the user is by then. */
export function usePerpsWithdrawStatus(): void {
  const requests = useSelector(selectRequests);
  const arrivals = useSelector(selectArrivals);
  const seen = useRef({ requests, arrivals });
  useEffect(() => {
    const before = seen.current;
    seen.current = { requests, arrivals };
    // One that has failed leaves the list too.
    if (arrivals <= before.arrivals) return;
    const ended = before.requests.filter(({ id }) => !requests.some((request) => request.id === id));
    for (const { amount } of ended) {
      const received = Math.max(0, Number(amount) - Number(WITHDRAWAL_CONSTANTS.DefaultFeeAmount));
      showPerpsToast(PerpsToastOptions.accountManagement.withdrawal.withdrawalArrived(formatPerpsFiat(received)));
    }
  }, [requests, arrivals]);
}

import { formatPerpsFiat, PERPS_ERROR_CODES, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { useTransactionToasts } from '~/hooks/useTransactionToasts';
import { strings } from '~/locales/i18n';
import { selectAllWithdrawalRequests, selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { describePayFailure } from '~/util/pay';
import { handlePerpsError } from '~/util/perps';
import { PerpsToastOptions, showPerpsToast } from '../trading/perpsToasts';

const selectArrivals = (state: RootState) =>
  selectPerpsControllerState(state)?.lastCompletedWithdrawalTxHashes.length ?? 0;
const selectLastResult = (state: RootState) => selectPerpsControllerState(state)?.lastWithdrawResult;
const { withdrawalArrived, withdrawalFailed, withdrawalLeft } = PerpsToastOptions.accountManagement.withdrawal;

const FEE = Number(WITHDRAWAL_CONSTANTS.DefaultFeeAmount);

/** A withdrawal as another token. A failure before a service has the money is shown by its confirmation. */
const isCarried = ({ relay, type }: TransactionMeta) =>
  type === TransactionType.perpsWithdraw && relay?.isHandedOver === true;

/** Shows the result of a withdrawal once, on whichever screen the user is. */
export function usePerpsWithdrawStatus(): void {
  const requests = useSelector(selectAllWithdrawalRequests);
  const arrivals = useSelector(selectArrivals);
  const seen = useRef({ requests, arrivals });
  useEffect(() => {
    const before = seen.current;
    seen.current = { requests, arrivals };
    // A failed withdrawal leaves the list too, but is not an arrival.
    if (arrivals <= before.arrivals) return;
    const ended = before.requests.filter(({ id }) => !requests.some((request) => request.id === id));
    // One toast for all of them, because each toast replaces the one before.
    const received = ended.reduce((sum, { amount }) => sum + Math.max(0, Number(amount) - FEE), 0);
    const describe = ended.every(({ note }) => note) ? withdrawalArrived : withdrawalLeft;
    if (ended.length > 0) showPerpsToast(describe(formatPerpsFiat(received)));
  }, [requests, arrivals]);

  useTransactionToasts(isCarried, {
    failed: ({ error }) => ({
      severity: 'danger',
      title: strings('perps.withdrawal.failed'),
      description: describePayFailure(error),
    }),
  });

  // A refused withdrawal is reported by its caller. This handles one that never got an answer.
  const result = useSelector(selectLastResult);
  const told = useRef(result);
  useEffect(() => {
    if (result === told.current) return;
    told.current = result;
    const error = result?.error;
    if (error === PERPS_ERROR_CODES.WITHDRAW_LOST) showPerpsToast(withdrawalFailed(handlePerpsError({ error })));
  }, [result]);
}

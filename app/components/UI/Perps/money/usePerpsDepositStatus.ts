import { formatPerpsFiat } from '@nembra/perps-controller';
import { TransactionStatus } from '@nembra/transaction-controller';
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { describePayFailure } from '~/util/pay';
import { handlePerpsError } from '~/util/perps';
import { PerpsToastOptions, showPerpsToast } from '../trading/perpsToasts';

const selectLastResult = (state: RootState) => selectPerpsControllerState(state)?.lastDepositResult;

/** Shows the result of a deposit once, on whichever screen the user is. */
export function usePerpsDepositStatus(): void {
  const result = useSelector(selectLastResult);
  const told = useRef(result);
  useEffect(() => {
    if (!result || result === told.current) return;
    told.current = result;
    const { accountManagement, orderManagement } = PerpsToastOptions;
    const { deposit, oneClickTrade } = accountManagement;
    const { success, amount = '0', order, error, transactionError, warning, filledInPart } = result;
    const dollars = formatPerpsFiat(amount);
    if (!success) {
      // A user who rejected the transaction needs no message.
      if (error === TransactionStatus.rejected) return;
      const reason = describePayFailure(transactionError) ?? strings('perps.deposit.failed_text');
      showPerpsToast(deposit.failed(reason));
    } else if (warning) showPerpsToast(orderManagement.orderPlacedWithWarning(handlePerpsError({ error: warning })));
    else if (filledInPart) showPerpsToast(orderManagement.orderFilled({ direction: '', ...filledInPart }));
    else if (order === 'placed') showPerpsToast(oneClickTrade.orderPlaced(dollars));
    else if (order === 'dropped') {
      const fallbackMessage = strings('perps.deposit.order_dropped_text');
      showPerpsToast(oneClickTrade.orderDropped(dollars, handlePerpsError({ error, fallbackMessage })));
    } else showPerpsToast(deposit.success(amount));
  }, [result]);
}

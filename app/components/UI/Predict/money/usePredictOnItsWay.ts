import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { COLLATERAL_TOKEN_DECIMALS } from '@nembra/predict-controller';
import { isSameAddress } from '@nembra/primitives';
import { hasTransactionType, isOnItsWay, TransactionType } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { readTransferUnits } from '../order/transferUnits';
import { usePredictActiveOrder } from '../order/usePredictActiveOrder';
import { formatFunds } from '../parts/formatFunds';
import { usePredictAddress } from '../queries/selectedAccount';

const { predictDeposit, predictDepositAndOrder } = TransactionType;

type OnItsWay = {
  /** A payment whose bet is no longer known, because the app was closed, only adds to the balance. */
  kind: 'bet' | 'payment_without_bet' | 'deposit';
  text: string;
};

/** The bet or the payment of the selected account that is on its way. */
export function usePredictOnItsWay(): OnItsWay | undefined {
  const address = usePredictAddress() ?? '';
  const isHidden = useSelector(selectPrivacyMode);
  const { activeOrder, isPlacingOrder } = usePredictActiveOrder();
  const payment = useSelector((state: RootState) =>
    selectTransactions(state).findLast(
      (transaction) =>
        isOnItsWay(transaction.status) &&
        hasTransactionType(transaction, [predictDeposit, predictDepositAndOrder]) &&
        isSameAddress(transaction.txParams.from, address),
    ),
  );
  if (isPlacingOrder) {
    return { kind: 'bet', text: strings('predict.order.bet_on_its_way', { bet: activeOrder?.title ?? '' }) };
  }
  if (!payment) return undefined;
  const dollars = Number(readTransferUnits(payment) ?? 0n) / 10 ** COLLATERAL_TOKEN_DECIMALS;
  const amount = isHidden ? maskOf(SensitiveTextLength.Short) : formatFunds(dollars);
  const text = strings('predict.portfolio.on_its_way', { amount });
  return hasTransactionType(payment, [predictDepositAndOrder])
    ? { kind: 'payment_without_bet', text: `${text} ${strings('predict.portfolio.closed_meanwhile')}` }
    : { kind: 'deposit', text };
}

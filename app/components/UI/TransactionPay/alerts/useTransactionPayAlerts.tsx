import { Text, TextButton } from '@nembra/design-system';
import { useContext } from 'react';
import { useSelector } from 'react-redux';
import { SPEEDUP_CANCEL_TRANSACTION_URL } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import {
  type Alert,
  AlertKeys,
  RowAlertKey,
  Severity,
  useAccountNativeBalance,
  useNativeCurrencySymbol,
  useTransactionMetadataRequest,
  useTransactionPayingAccount,
} from '~/screens/Confirmations';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectTransactions } from '~/selectors/transactionController';
import { selectTransactionPayDataById } from '~/selectors/transactionPayController';
import type { RootState } from '~/store/types';
import { formatUsd } from '~/util/amounts';
import { openHelpLink } from '~/util/openHelpLink';
import { getPayTransactionType } from '~/util/pay';
import { CustomAmountContext } from '../amount/CustomAmountContext';
import { findEarlierPayment } from './findEarlierPayment';
import { getPayObstacle, type PayObstacle } from './getPayObstacle';

export const PendingTransactionAlertTestIds = {
  LEARN_MORE_BUTTON: 'pending-transaction-alert-learn-more-button',
} as const;

const PLACES = {
  too_little: { key: AlertKeys.InsufficientPayTokenBalance, field: RowAlertKey.PayWith },
  too_little_for_fee: { key: AlertKeys.InsufficientPayTokenFees, field: RowAlertKey.PayWithFee },
  no_price: { key: AlertKeys.NoPayTokenQuotes, field: RowAlertKey.PayWith },
  no_quote: { key: AlertKeys.NoPayTokenQuotes, field: RowAlertKey.PayWith },
} as const satisfies Record<PayObstacle, Pick<Alert, 'key' | 'field'>>;

/** The reasons why a transaction cannot be paid. Only the first one is shown. */
export function useTransactionPayAlerts(): Alert[] {
  const transaction = useTransactionMetadataRequest();
  const data = useSelector((state: RootState) => selectTransactionPayDataById(state, transaction?.id));
  const payer = useTransactionPayingAccount();
  const chainId = data?.paymentToken?.chainId;
  const coins = useAccountNativeBalance(data && chainId, data && payer);
  const { nativeCurrencySymbol: coin } = useNativeCurrencySymbol(chainId);
  const isOffline = useSelector(selectIsOffline);
  const transactions = useSelector(selectTransactions);
  const minimumUsd = useContext(CustomAmountContext)?.area.minimumUsd;
  if (!transaction || !data || !getPayTransactionType(transaction)) return [];

  const blocking = { severity: Severity.Danger, isBlocking: true };
  const alerts: Alert[] = [];
  const obstacle = getPayObstacle(data, coins.isKnown ? BigInt(coins.balanceWeiInHex) : undefined);
  if (obstacle) {
    const reason = obstacle === 'no_quote' ? findReason(data.isRefused, isOffline) : 'message';
    const symbol = obstacle === 'too_little_for_fee' ? coin : (data.paymentToken?.symbol ?? '');
    alerts.push({
      ...blocking,
      ...PLACES[obstacle],
      title: strings(`alert_system.pay_${obstacle}.title`, { symbol }),
      message:
        reason === 'message'
          ? strings(`alert_system.pay_${obstacle}.message`, { symbol })
          : strings(`alert_system.pay_no_quote.${reason}`),
    });
  }
  const needed = data.tokens.find(({ skipIfBalance }) => !skipIfBalance);
  if (minimumUsd && needed && needed.amountRaw !== '0' && Number(needed.amountUsd) < minimumUsd) {
    alerts.push({
      ...blocking,
      key: AlertKeys.PayMinimum,
      field: RowAlertKey.Amount,
      title: strings('alert_system.pay_minimum.title'),
      message: strings('alert_system.pay_minimum.message', { minimum: formatUsd(minimumUsd) }),
    });
  }
  if (findEarlierPayment(transactions, { transactionId: transaction.id, payer })) {
    alerts.push({
      ...blocking,
      key: AlertKeys.PendingTransaction,
      field: RowAlertKey.PendingTransaction,
      title: strings('alert_system.pending_transaction.title'),
      message: strings('alert_system.pending_transaction.message'),
      content: <PendingTransactionExplanation />,
    });
  }
  return alerts;
}

function findReason(isRefused: boolean | undefined, isOffline: boolean): 'message' | 'offline' | 'refused' {
  if (isOffline) return 'offline';
  return isRefused ? 'refused' : 'message';
}

function PendingTransactionExplanation() {
  return (
    <>
      <Text>{strings('alert_system.pending_transaction.message')}</Text>
      <TextButton
        twClassName="self-start"
        onPress={() => openHelpLink(SPEEDUP_CANCEL_TRANSACTION_URL)}
        testID={PendingTransactionAlertTestIds.LEARN_MORE_BUTTON}
      >
        {strings('alert_system.pending_transaction.learn_more')}
      </TextButton>
    </>
  );
}

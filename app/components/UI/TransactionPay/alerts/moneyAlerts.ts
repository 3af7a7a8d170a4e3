import { TransactionType } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import {
  type Alert,
  AlertKeys,
  Severity,
  useConfirmationContext,
  useTransactionMetadataRequest,
} from '~/screens/Confirmations';
import { getPayTransactionType } from '~/util/pay';
import { useIsFiatPaymentAvailable } from '../fiat/availability';
import { useIsTransactionPayLoading } from '../state/payData';
import { usePayTokensStatus } from '../tokens/usePayTokensStatus';
import { useTransactionPayAvailableTokens } from '../tokens/useTransactionPayAvailableTokens';

/** An alert for a deposit into the money account from an account without funds. */
export function useAccountNoFundsAlert(): Alert[] {
  const isDeposit = getPayTransactionType(useTransactionMetadataRequest()) === TransactionType.moneyAccountDeposit;
  const { hasTokens } = useTransactionPayAvailableTokens();
  const canPayWithMoney = useIsFiatPaymentAvailable();
  const isReading = usePayTokensStatus() === 'reading';
  const isLoading = useIsTransactionPayLoading();
  if (!isDeposit || hasTokens || canPayWithMoney || isReading || isLoading) return [];
  return [
    {
      key: AlertKeys.AccountNoFunds,
      severity: Severity.Danger,
      isBlocking: true,
      title: strings('alert_system.account_no_funds.title'),
      message: strings('alert_system.account_no_funds.message'),
    },
  ];
}

/** An alert that the purchase of the coin meant for this payment has failed. */
export function useHeadlessBuyErrorAlert(): Alert[] {
  const { headlessBuyError } = useConfirmationContext();
  if (!headlessBuyError) return [];
  return [
    {
      key: AlertKeys.HeadlessBuyError,
      severity: Severity.Danger,
      title: strings('alert_system.headless_buy_error.title'),
      message: headlessBuyError,
    },
  ];
}

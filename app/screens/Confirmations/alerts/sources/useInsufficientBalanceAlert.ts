/*
 * Raises a blocking alert when the user cannot cover the fee, or the amount and the fee together.
 * A selected fee token is checked first, and a shortage of it is reported in that token; otherwise
 * the native coins are checked. A second hook reduces the same check to a yes or no, as if no fee
 * token were selected.
 */
import { locale, strings } from '~/locales/i18n';
import { formatAmount } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { useHasInsufficientBalance } from '../../amounts/useHasInsufficientBalance';
import { useNativeCurrency } from '../../amounts/useNativeCurrency';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useIsGaslessLoading } from '../../fees/gasless';
import { getMissingFeeTokenUnits } from '../../fees/getMissingFeeTokenUnits';
import { useSelectedGasFeeToken } from '../../fees/useGasFeeToken';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { useIsPaidByProvider } from '../../request/useIsPaidByProvider';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Whether the coins would be too few if the fee were paid in them. */
export function useIsInsufficientBalance(): boolean {
  // Shares the early returns of the alert, so this is also false while the request is being
  // answered, while its value is updating, or when a provider pays.
  return useInsufficientBalanceAlert({ ignoreGasFeeToken: true }).length > 0;
}

/**
 * With `ignoreGasFeeToken`, the fee token is left out and the check on coins does not wait for the
 * gasless lookup to finish.
 */
export function useInsufficientBalanceAlert({ ignoreGasFeeToken }: { ignoreGasFeeToken?: boolean } = {}): Alert[] {
  const { hasInsufficientBalance, missingWei, valueWei } = useHasInsufficientBalance({ ignoreGasFeeToken });
  const transaction = useTransactionMetadataRequest();
  const isPaidByProvider = useIsPaidByProvider();
  const feeToken = useSelectedGasFeeToken();
  const { isGaslessLoading } = useIsGaslessLoading();
  const { isAnswering, isTransactionValueUpdating } = useConfirmationContext();
  const { symbol, toShortText } = useNativeCurrency(useConfirmationRequest().chainId);
  // Once the payment is sent, a balance too low for it is normal.
  if (isAnswering || isTransactionValueUpdating || isPaidByProvider) return [];
  // Falsy when there is no transaction, no fee token, or nothing missing. The check on coins below
  // then still applies, since a fee token may cover the fee but not the amount sent.
  const missingUnits = transaction && feeToken && !ignoreGasFeeToken && getMissingFeeTokenUnits(transaction, feeToken);
  if (missingUnits) {
    // This `symbol` is the fee token's and hides the native currency's within the block, so title
    // and message both name the token.
    const { decimals, symbol } = feeToken;
    const missing = `${formatAmount(locale, calcTokenAmount(missingUnits, decimals))} ${symbol}`;
    return [
      {
        key: AlertKeys.InsufficientBalance,
        field: RowAlertKey.EstimatedFee,
        severity: Severity.Danger,
        isBlocking: true,
        title: strings('alert_system.insufficient_balance.title', { symbol }),
        message: strings('alert_system.insufficient_balance.for_fee_token', { missing }),
      },
    ];
  }
  // A token may still be found that can pay the fee.
  if (!hasInsufficientBalance || (isGaslessLoading && !ignoreGasFeeToken)) return [];
  // From here on the shortage is in native coins. The message mentions an amount only if the
  // transaction sends some: with a value of 0, the fee alone is too much.
  const missing = toShortText(missingWei);
  return [
    {
      key: AlertKeys.InsufficientBalance,
      field: RowAlertKey.EstimatedFee,
      severity: Severity.Danger,
      isBlocking: true,
      title: strings('alert_system.insufficient_balance.title', { symbol }),
      message: strings(
        valueWei > 0n
          ? 'alert_system.insufficient_balance.for_amount_and_fee'
          : 'alert_system.insufficient_balance.for_fee',
        { missing },
      ),
    },
  ];
}

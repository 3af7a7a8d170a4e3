import { strings } from '~/locales/i18n';
import { useHasInsufficientBalance } from '../../amounts/useHasInsufficientBalance';
import { useNativeCurrency } from '../../amounts/useNativeCurrency';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

export function useInsufficientBalanceAlert(): Alert[] {
  const { hasInsufficientBalance, missingWei, valueWei } = useHasInsufficientBalance();
  const { isAnswering, isTransactionValueUpdating } = useConfirmationContext();
  const { symbol, toShortText } = useNativeCurrency(useConfirmationRequest().chainId);
  // Once the payment has left, the balance is rightly too low for it.
  if (!hasInsufficientBalance || isAnswering || isTransactionValueUpdating) return [];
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

import { findLostDeposit } from '~/core/Perps';
import { strings } from '~/locales/i18n';
import { type Alert, AlertKeys, RowAlertKey, Severity, useTransactionMetadataRequest } from '~/screens/Confirmations';

/** Blocks deposits below the exchange's minimum, which its bridge would lose. */
export function usePerpsDepositAlert(): Alert[] {
  const transaction = useTransactionMetadataRequest();
  const minimum = transaction && findLostDeposit(transaction);
  if (!minimum) return [];
  return [
    {
      key: AlertKeys.PerpsDepositMinimum,
      field: RowAlertKey.Amount,
      severity: Severity.Danger,
      isBlocking: true,
      title: strings('perps.deposit_minimum.title'),
      message: strings('perps.deposit_minimum.message', { minimum }),
    },
  ];
}

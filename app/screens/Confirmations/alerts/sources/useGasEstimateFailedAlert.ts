import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useIsGasSponsored } from '../../fees/gasless';
import { useIsPaidByProvider } from '../../request/useIsPaidByProvider';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

export function useGasEstimateFailedAlert(): Alert[] {
  const hasFailed = useEstimationFailed();
  const isSponsored = useIsGasSponsored();
  const isPaidByProvider = useIsPaidByProvider();
  const { isAmountOpen } = useConfirmationContext();
  if (!hasFailed || isAmountOpen || isSponsored || isPaidByProvider) return [];
  return [
    {
      key: AlertKeys.GasEstimateFailed,
      field: RowAlertKey.EstimatedFee,
      severity: Severity.Warning,
      isBlocking: false,
      title: strings('alert_system.gas_estimate_failed.title'),
      message: strings('alert_system.gas_estimate_failed.message'),
    },
  ];
}

/** A gas limit typed for this transaction needs no estimate. A saved gas price does not replace one. */
function useEstimationFailed(): boolean {
  const transaction = useTransactionMetadataRequest();
  return Boolean(transaction?.simulationFails) && !transaction?.userEditedGasLimit;
}

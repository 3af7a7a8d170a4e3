import { UserFeeLevel } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { useIsGasSponsored } from '../../fees/gasless';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

export function useGasEstimateFailedAlert(): Alert[] {
  const hasFailed = useEstimationFailed();
  const isSponsored = useIsGasSponsored();
  if (!hasFailed || isSponsored) return [];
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

/** A fee that the user has set by hand needs no estimate. */
function useEstimationFailed(): boolean {
  const transaction = useTransactionMetadataRequest();
  return Boolean(transaction?.simulationFails) && transaction?.userFeeLevel !== UserFeeLevel.CUSTOM;
}

/*
 * Warns on the fee row, without blocking, when gas estimation failed or the gas limit is below the
 * estimate. A helper decides the reason, which also forms the end of the message's translation
 * key. The exported hook then drops the alert where the user does not pay the fee or is still
 * editing the amount.
 */
import { strings } from '~/locales/i18n';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useIsGasSponsored } from '../../fees/gasless';
import { useIsPaidByProvider } from '../../request/useIsPaidByProvider';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

export function useGasEstimateFailedAlert(): Alert[] {
  const reason = useReason();
  const isSponsored = useIsGasSponsored();
  const isPaidByProvider = useIsPaidByProvider();
  const { isAmountOpen } = useConfirmationContext();
  if (!reason || isAmountOpen || isSponsored || isPaidByProvider) return [];
  return [
    {
      key: AlertKeys.GasEstimateFailed,
      field: RowAlertKey.EstimatedFee,
      severity: Severity.Warning,
      isBlocking: false,
      title: strings('alert_system.gas_estimate_failed.title'),
      message: strings(`alert_system.gas_estimate_failed.${reason}`),
    },
  ];
}

/**
 * The returned names must match entries under `alert_system.gas_estimate_failed`.
 */
function useReason(): 'low_limit' | 'message' | undefined {
  const { gasLimitNoBuffer = 0, simulationFails, txParams, userEditedGasLimit } = useTransactionMetadataRequest() ?? {};
  // A gas limit typed for this transaction needs no estimate. A saved gas price does not replace one.
  if (simulationFails) return userEditedGasLimit ? undefined : 'message';
  // A limit of 21000 against an estimate of 30000 is low, while an equal one passes. A missing
  // estimate counts as 0, which no limit is below.
  return txParams?.gas && BigInt(txParams.gas) < BigInt(gasLimitNoBuffer) ? 'low_limit' : undefined;
}

/*
 * Collects the alerts of a confirmation request and hands them to a context for the screen below.
 * A table maps each kind of alert to the hook that finds it. On every render of the provider
 * component, the hooks run one after another and their results are joined into one list. They run
 * above the context provider, so a source cannot read the context that this component supplies.
 */
import type { ReactNode } from 'react';
import { openTable } from '~/util/tables';
import { AlertsContextProvider } from './AlertsContext';
import { useSecurityVerdictAlerts } from './security/useSecurityVerdictAlerts';
import { useAccountTypeUpgrade } from './sources/useAccountTypeUpgrade';
import { useAddressTrustSignalAlerts } from './sources/useAddressTrustSignalAlerts';
import { useBatchedApprovalsAlert } from './sources/useBatchedApprovalsAlert';
import { useDomainMismatchAlerts } from './sources/useDomainMismatchAlerts';
import { useExcessiveFeeAlert } from './sources/useExcessiveFeeAlert';
import { useGasEstimateFailedAlert } from './sources/useGasEstimateFailedAlert';
import { useHiddenLossAlerts } from './sources/useHiddenLossAlerts';
import { useInsufficientBalanceAlert } from './sources/useInsufficientBalanceAlert';
import { useOriginTrustSignalAlerts } from './sources/useOriginTrustSignalAlerts';
import { useSignedHashAlert } from './sources/useSignedHashAlert';
import { useTradingRightsAlert } from './sources/useTradingRightsAlert';
import { useTransferAlerts } from './sources/useTransferAlerts';
import type { Alert } from './types';

const sources = openTable('confirm', 'alerts', {
  securityVerdict: () => useSecurityVerdictAlerts,
  domainMismatch: () => useDomainMismatchAlerts,
  tradingRights: () => useTradingRightsAlert,
  signedHash: () => useSignedHashAlert,
  hiddenLoss: () => useHiddenLossAlerts,
  transfer: () => useTransferAlerts,
  insufficientBalance: () => useInsufficientBalanceAlert,
  excessiveFee: () => useExcessiveFeeAlert,
  gasEstimateFailed: () => useGasEstimateFailedAlert,
  batchedApprovals: () => useBatchedApprovalsAlert,
  accountTypeUpgrade: () => useAccountTypeUpgrade,
  originTrust: () => useOriginTrustSignalAlerts,
  addressTrust: () => useAddressTrustSignalAlerts,
});

export function ConfirmationAlerts({ children }: { children: ReactNode }) {
  return <AlertsContextProvider alerts={useConfirmationAlerts()}>{children}</AlertsContextProvider>;
}

/** All alerts of the request, in display order. */
function useConfirmationAlerts(): Alert[] {
  // These are hooks called in a loop, so the table must yield the same entries in the same order
  // on every render. A source that finds nothing returns an empty array and adds nothing.
  return sources.lines().flatMap(([, readAlerts]) => readAlerts());
}

import { useEnsureKusdTokenRegistered } from './useEnsureKusdTokenRegistered';
import { useKusdConversionStaleApprovalCleanup } from './useKusdConversionStaleApprovalCleanup';
import { useKusdConversionStatus } from './useKusdConversionStatus';

/** Watches kUSD transactions, whichever screen is open. */
export function EarnTransactionMonitor(): null {
  useEnsureKusdTokenRegistered();
  useKusdConversionStaleApprovalCleanup();
  useKusdConversionStatus();
  return null;
}

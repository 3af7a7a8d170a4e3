import { useEnsureKusdTokenRegistered } from './useEnsureKusdTokenRegistered';
import { useKusdConversionStaleApprovalCleanup } from './useKusdConversionStaleApprovalCleanup';
import { useKusdConversionStatus } from './useKusdConversionStatus';

/** Follows kUSD whatever screen is open. */
export function EarnTransactionMonitor(): null {
  useEnsureKusdTokenRegistered();
  useKusdConversionStaleApprovalCleanup();
  useKusdConversionStatus();
  return null;
}

import { ConnectionStatus } from '@nembra/hardware-wallet-sdk';
import { useEffect, useEffectEvent } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { type HardwareWalletContextValue, isQRHardwareScanError } from '~/core/HardwareWallets';
import { selectPendingApprovals } from '~/selectors/approvalController';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { trackHardwareEvent } from '../trackHardwareEvent';
import {
  getAnalyticsDeviceType,
  getAnalyticsFlowFromApproval,
  getErrorDetails,
  getErrorTypeFromConnectionState,
  type HardwareWalletAnalyticsFlow,
} from './values';

/** Why the pending approval needs the device. */
export function useAnalyticsFlowFromApproval(): HardwareWalletAnalyticsFlow {
  const approval = useSelector((state: RootState) => Object.values(selectPendingApprovals(state) ?? {})[0]);
  const transaction = useSelector((state: RootState) => selectTransactionMetadataById(state, approval?.id ?? ''));
  return getAnalyticsFlowFromApproval(approval?.type, transaction?.type);
}

/** Reports each error that the sheet shows, once. */
export function useHardwareWalletAnalytics({
  connectionState,
  walletType,
}: Pick<HardwareWalletContextValue, 'connectionState' | 'walletType'>): void {
  const flow = useAnalyticsFlowFromApproval();
  const error = connectionState.status === ConnectionStatus.ErrorState ? connectionState.error : undefined;
  const report = useEffectEvent(() => {
    // The QR scanner reports its own scan errors.
    if (!error || !walletType || isQRHardwareScanError(error)) return;
    trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ERROR, {
      device_type: getAnalyticsDeviceType(walletType),
      error_type: getErrorTypeFromConnectionState(connectionState) ?? null,
      flow,
      ...getErrorDetails(error),
    });
  });
  useEffect(() => {
    if (error) report();
  }, [error]);
}

import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import type { ComponentType } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';

const selectPendingScanRequest = (state: RootState) => state.qrKeyringScanner.pendingScanRequest;

/** The scan that the QR keyring is waiting for. */
export function useQRHardwareAwareness() {
  const pendingScanRequest = useSelector(selectPendingScanRequest);
  return {
    isSigningQRObject: pendingScanRequest?.type === QrScanRequestType.SIGN,
    isSyncingQRHardware: pendingScanRequest?.type === QrScanRequestType.PAIR,
    pendingScanRequest,
  };
}

export type QRHardwareAwareness = ReturnType<typeof useQRHardwareAwareness>;

export function withQRHardwareAwareness<Props extends object>(Component: ComponentType<Props & QRHardwareAwareness>) {
  return function WithQRHardwareAwareness(props: Props) {
    return <Component {...props} {...useQRHardwareAwareness()} />;
  };
}

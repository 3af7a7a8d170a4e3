import { useRef } from 'react';
import { type QRHardwareScanError, useHardwareWallet } from '~/core/HardwareWallets';

/** Closes the scanner before the sheet shows its error, so that they never overlap. */
export function useQrScanErrorForwarding({ hideScanner }: { hideScanner(): void }) {
  const { showHardwareWalletError } = useHardwareWallet();
  const waiting = useRef<QRHardwareScanError>(undefined);
  return {
    onQRHardwareScanError(error: QRHardwareScanError): void {
      waiting.current = error;
      hideScanner();
    },
    handleScannerModalHide(): void {
      const error = waiting.current;
      waiting.current = undefined;
      if (error) showHardwareWalletError(error);
    },
  };
}

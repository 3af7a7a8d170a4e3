import { useRef } from 'react';
import { type QRHardwareScanError, useHardwareWallet } from '~/core/HardwareWallets';

/** Lets the scanner close before the sheet tells what was wrong with the code: one never covers the other. */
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

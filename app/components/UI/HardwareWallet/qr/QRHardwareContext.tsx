import type { QrScanRequest } from '@nembra/qr-keyring';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useQRHardwareAwareness } from './useQRHardwareAwareness';

type QRHardwareContextValue = {
  pendingScanRequest: QrScanRequest | undefined;
  isScannerVisible: boolean;
  setScannerVisible(isVisible: boolean): void;
  /** The device has answered, and the wallet is processing the answer. */
  isRequestCompleted: boolean;
  setRequestCompleted(): void;
};

const QRHardwareContext = createContext<QRHardwareContextValue | undefined>(undefined);
QRHardwareContext.displayName = 'QRHardwareContext';

/** Shared state of one signing by a QR device: the displayed code, and the scanner for the answer. */
export function QRHardwareContextProvider({
  children,
  opensScanner = false,
}: {
  children: ReactNode;
  opensScanner?: boolean;
}) {
  const { pendingScanRequest } = useQRHardwareAwareness();
  const [isScannerVisible, setScannerVisible] = useState(opensScanner);
  const [completed, setCompleted] = useState<QrScanRequest>();
  // The next step of a trade may request a signature before the sheet of the previous one has closed.
  const isRequestCompleted = completed !== undefined && (pendingScanRequest ?? completed) === completed;
  const value = useMemo(
    () => ({
      pendingScanRequest,
      isScannerVisible,
      setScannerVisible,
      isRequestCompleted,
      setRequestCompleted: () => setCompleted(pendingScanRequest),
    }),
    [pendingScanRequest, isScannerVisible, isRequestCompleted],
  );
  return <QRHardwareContext value={value}>{children}</QRHardwareContext>;
}

export function useQRHardwareContext(): QRHardwareContextValue {
  const value = useContext(QRHardwareContext);
  if (!value) throw new Error('useQRHardwareContext must be used within a QRHardwareContextProvider');
  return value;
}

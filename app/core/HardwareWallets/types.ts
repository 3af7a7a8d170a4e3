import type { ConnectionStatus, HardwareWalletError, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import type { HardwareWalletDevice } from './adapters/types';

export type HardwareWalletConnectionState =
  | { status: typeof ConnectionStatus.Disconnected }
  | { status: typeof ConnectionStatus.Scanning }
  | { status: typeof ConnectionStatus.Connecting }
  | { status: typeof ConnectionStatus.Connected }
  | { status: typeof ConnectionStatus.Ready }
  | { status: typeof ConnectionStatus.AwaitingApp; appName: string }
  | { status: typeof ConnectionStatus.AwaitingConfirmation; operationType: string }
  | { status: typeof ConnectionStatus.ErrorState; error: HardwareWalletError };

/** The operations for code that needs a signature from a device. */
export type HardwareWalletOperations = {
  /**
   * Shows the sheet until the device with this id can sign. Without an id the user picks one from a scan. Resolves
   * with false if the user gave up. `walletType` is needed only if there is no account yet, for example when the first
   * one is added.
   */
  ensureDeviceReady(deviceId?: string, options?: { walletType?: HardwareWalletType }): Promise<boolean>;
  /** Sets the account whose device is needed. */
  setPendingOperationAddress(address: string | null): void;
  showAwaitingConfirmation(operationType: string, onReject?: () => void): void;
  hideAwaitingConfirmation(): void;
  /**
   * Accepts any thrown value. `onContinue` replaces the default action of "try again", for example to reopen the
   * camera.
   */
  showHardwareWalletError(error: unknown, onContinue?: () => void): void;
};

export type HardwareWalletContextValue = HardwareWalletOperations & {
  walletType: HardwareWalletType | undefined;
  connectionState: HardwareWalletConnectionState;
  /** The device that was made ready last, which the user may have picked. */
  readyDeviceId: string | undefined;
  devices: readonly HardwareWalletDevice[];
  selectedDevice: HardwareWalletDevice | undefined;
  isScanning: boolean;
  /** True after a scanned code that was not the device's signature: the camera then reopens by itself. */
  opensQrScanner: boolean;
  noteQrScannerOpened(): void;
  selectDevice(device: HardwareWalletDevice): void;
  confirmDevice(): void;
  rescan(): void;
  /** Repeats the whole check. */
  retry(): Promise<void>;
  /** Closes the sheet, and answers the callers that wait for it. */
  cancel(): void;
};

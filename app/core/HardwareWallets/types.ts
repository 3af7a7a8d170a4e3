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

/** What the provider offers to those who need a signature of a device. */
export type HardwareWalletOperations = {
  /**
   * Shows the sheet until the device with this id can sign. Without an id the person picks one from a scan. False when
   * the person gave up. `walletType` is needed only where no account is involved yet, as when the first one is added.
   */
  ensureDeviceReady(deviceId?: string, options?: { walletType?: HardwareWalletType }): Promise<boolean>;
  /** The account whose device is meant. */
  setPendingOperationAddress(address: string | null): void;
  showAwaitingConfirmation(operationType: string, onReject?: () => void): void;
  hideAwaitingConfirmation(): void;
  /** Takes anything that was thrown. With `onContinue` that is what "try again" does, as opening the camera once more. */
  showHardwareWalletError(error: unknown, onContinue?: () => void): void;
};

export type HardwareWalletContextValue = HardwareWalletOperations & {
  walletType: HardwareWalletType | undefined;
  connectionState: HardwareWalletConnectionState;
  /** The device that was made ready last, which is the one that the person picked. */
  readyDeviceId: string | undefined;
  devices: readonly HardwareWalletDevice[];
  selectedDevice: HardwareWalletDevice | undefined;
  isScanning: boolean;
  /** Set after a code that was not the device's signature: the camera opens again by itself. */
  opensQrScanner: boolean;
  noteQrScannerOpened(): void;
  selectDevice(device: HardwareWalletDevice): void;
  confirmDevice(): void;
  rescan(): void;
  /** Runs the whole check again. */
  retry(): Promise<void>;
  /** Ends whatever the sheet shows. Whoever waits for it hears so. */
  cancel(): void;
};

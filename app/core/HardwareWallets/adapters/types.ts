import type { DeviceEventPayload, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';

export type HardwareWalletDevice = {
  /** For a Ledger, its Bluetooth id. */
  id: string;
  name: string;
  metadata?: { rssi?: number; [field: string]: unknown };
};

export type HardwareWalletAdapterOptions = { onDeviceEvent(event: DeviceEventPayload): void };

/** The interface to one kind of device. */
export type HardwareWalletAdapter = {
  readonly walletType: HardwareWalletType | undefined;
  /** Whether the user has to pick the device from a scan before it can be connected. */
  readonly requiresDeviceDiscovery: boolean;
  connect(deviceId: string): Promise<void>;
  disconnect(): Promise<void>;
  getConnectedDeviceId(): string | undefined;
  /**
   * Connects if necessary. Resolves with false while the device cannot sign yet; the event `AppNotOpen` or
   * `DeviceLocked` says why.
   */
  ensureDeviceReady(deviceId: string): Promise<boolean>;
  isConnected(): boolean;
  reset(): void;
  /** From now on, a disconnect of the device is not reported. */
  markFlowComplete(): void;
  isFlowComplete(): boolean;
  resetFlowState(): void;
  startDeviceDiscovery(
    onDeviceFound: (device: HardwareWalletDevice) => void,
    onError: (error: Error) => void,
  ): () => void;
  stopDeviceDiscovery(): void;
  ensurePermissions(): Promise<boolean>;
  isTransportAvailable(): Promise<boolean>;
  onTransportStateChange(callback: (isAvailable: boolean) => void): () => void;
  getRequiredAppName(): string | undefined;
  getTransportDisabledErrorCode(): ErrorCode | undefined;
  /** Ends the adapter. It cannot be used again. */
  destroy(): void;
};

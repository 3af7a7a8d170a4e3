import type { DeviceEventPayload, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';

export type HardwareWalletDevice = {
  /** Of a Ledger its id on Bluetooth. */
  id: string;
  name: string;
  metadata?: { rssi?: number; [field: string]: unknown };
};

export type HardwareWalletAdapterOptions = { onDeviceEvent(event: DeviceEventPayload): void };

/** One kind of device, as the provider speaks to it. */
export type HardwareWalletAdapter = {
  readonly walletType: HardwareWalletType | undefined;
  /** Whether a person has to pick the device from a scan before it can be connected. */
  readonly requiresDeviceDiscovery: boolean;
  connect(deviceId: string): Promise<void>;
  disconnect(): Promise<void>;
  getConnectedDeviceId(): string | undefined;
  /** Connects if need be. False while the device cannot sign yet; `AppNotOpen` or `DeviceLocked` then tells why. */
  ensureDeviceReady(deviceId: string): Promise<boolean>;
  isConnected(): boolean;
  reset(): void;
  /** From now on the device may leave unheard. */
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
  /** Ends it for good. */
  destroy(): void;
};

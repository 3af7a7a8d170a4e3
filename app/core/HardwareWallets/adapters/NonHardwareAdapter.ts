import type { HardwareWalletAdapter } from './types';

const nothing = () => undefined;

/** For accounts whose key the wallet holds: always ready. */
export class NonHardwareAdapter implements HardwareWalletAdapter {
  readonly walletType = undefined;
  readonly requiresDeviceDiscovery = false;

  async connect(): Promise<void> {}
  async disconnect(): Promise<void> {}
  getConnectedDeviceId(): undefined {}
  async ensureDeviceReady(): Promise<boolean> {
    return true;
  }
  isConnected(): boolean {
    return true;
  }
  reset(): void {}
  markFlowComplete(): void {}
  isFlowComplete(): boolean {
    return true;
  }
  resetFlowState(): void {}
  startDeviceDiscovery(): () => void {
    return nothing;
  }
  stopDeviceDiscovery(): void {}
  async ensurePermissions(): Promise<boolean> {
    return true;
  }
  async isTransportAvailable(): Promise<boolean> {
    return true;
  }
  onTransportStateChange(callback: (isAvailable: boolean) => void): () => void {
    callback(true);
    return nothing;
  }
  getRequiredAppName(): undefined {}
  getTransportDisabledErrorCode(): undefined {}
  destroy(): void {}
}

import { DeviceEvent, type DeviceEventPayload, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { camera } from '~/platform/camera';
import { AppLogger } from '~/util/logger';
import type { HardwareWalletAdapter, HardwareWalletAdapterOptions } from './types';

const nothing = () => undefined;

/** QR wallets are never connected: they only need the camera that reads their codes. */
export class QRWalletAdapter implements HardwareWalletAdapter {
  readonly walletType = HardwareWalletType.Qr;
  readonly requiresDeviceDiscovery = false;
  readonly #options: HardwareWalletAdapterOptions;
  #deviceId: string | undefined;
  #isConnected = false;
  #flowComplete = false;
  #isDestroyed = false;

  constructor(options: HardwareWalletAdapterOptions) {
    this.#options = options;
  }

  async connect(deviceId: string): Promise<void> {
    this.#deviceId = deviceId;
    this.#isConnected = true;
  }

  async disconnect(): Promise<void> {
    this.#clearConnectionState();
  }

  getConnectedDeviceId(): string | undefined {
    return this.#deviceId;
  }

  async ensureDeviceReady(deviceId: string): Promise<boolean> {
    if (!(await this.#checkCameraPermission())) return false;
    await this.connect(deviceId);
    return true;
  }

  isConnected(): boolean {
    return this.#isConnected;
  }

  reset(): void {
    this.#clearConnectionState();
    this.#flowComplete = false;
  }

  markFlowComplete(): void {
    this.#flowComplete = true;
  }

  isFlowComplete(): boolean {
    return this.#flowComplete;
  }

  resetFlowState(): void {
    this.#flowComplete = false;
  }

  startDeviceDiscovery(): () => void {
    return nothing;
  }

  stopDeviceDiscovery(): void {}

  ensurePermissions(): Promise<boolean> {
    return this.#checkCameraPermission();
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

  destroy(): void {
    this.#isDestroyed = true;
    this.#clearConnectionState();
  }

  async #checkCameraPermission(): Promise<boolean> {
    try {
      const status = await camera.getAccess();
      AppLogger.log('[QRWalletAdapter] Camera permission status:', status);
      if (isUsable(status)) return true;
      const answer = await camera.requestAccess();
      AppLogger.log('[QRWalletAdapter] Camera permission after request:', answer);
      if (isUsable(answer)) return true;
      AppLogger.log('[QRWalletAdapter] Camera permission denied, emitting error');
      this.#emitCameraPermissionDenied('Camera permission is required to scan QR codes');
    } catch (error) {
      AppLogger.log('[QRWalletAdapter] Error checking camera permission:', error);
      this.#emitCameraPermissionDenied(error instanceof Error ? error.message : 'Failed to check camera permission');
    }
    return false;
  }

  #emitCameraPermissionDenied(message: string): void {
    const error = Object.assign(new Error(message), { name: 'CameraPermissionDenied' });
    this.#emitEvent({ event: DeviceEvent.ConnectionFailed, error });
  }

  #emitEvent(event: DeviceEventPayload): void {
    if (!this.#isDestroyed) this.#options.onDeviceEvent(event);
  }

  #clearConnectionState(): void {
    this.#isConnected = false;
    this.#deviceId = undefined;
  }
}

/** On phones without a camera, the user pastes the text of the codes. */
function isUsable(access: Awaited<ReturnType<typeof camera.getAccess>>): boolean {
  return access === 'granted' || access === 'absent';
}

import { wait, withTimeLimit } from '@nembra/controller-host';
import { DeviceEvent, type DeviceEventPayload, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { cleanLabel } from '@nembra/primitives';
import { bluetooth } from '~/platform/bluetooth';
import { DevLogger } from '~/util/logger';
import type { HardwareWalletAdapter, HardwareWalletAdapterOptions, HardwareWalletDevice } from '../adapters/types';
import {
  DEFAULT_SCAN_TIMEOUT_MS,
  isDeviceLockedError,
  isTransientBleError,
  LEDGER_OPERATION_TIMEOUT_MS,
  MAX_DISCONNECT_RETRIES,
  REQUIRED_APP_NAME,
  RETRY_DELAY_MS,
  withLedgerTimeout,
} from '../errors/ledger';
import { parseErrorByType } from '../errors/parseErrorByType';
import { BluetoothStateMonitor } from './BluetoothStateMonitor';
import { handleWrongLedgerApp } from './handleWrongLedgerApp';

/** A phone may never confirm that a device is disconnected. */
const LONGEST_CLOSE_MS = 2000;
const NOTHING_FOUND =
  'Scan timeout: No Ledger devices found. Make sure your Ledger is unlocked and Bluetooth is enabled on the device.';

type FoundDevice = { id: string; name?: string; rssi?: number | null };

/** The common part of both transports to a Ledger: from the first scan to an open Ethereum app. */
export abstract class LedgerAdapter implements HardwareWalletAdapter {
  readonly walletType = HardwareWalletType.Ledger;
  readonly requiresDeviceDiscovery = true;
  protected deviceId: string | undefined;
  protected isDestroyed = false;
  readonly #options: HardwareWalletAdapterOptions;
  readonly #bluetoothState = new BluetoothStateMonitor();
  #isFlowComplete = false;
  #pendingConnect: Promise<void> | undefined;
  /** Increases with each check, which ends the watch that the previous one has started. */
  #checks = 0;
  #stopScan = () => {};

  constructor(options: HardwareWalletAdapterOptions) {
    this.#options = options;
  }

  abstract isConnected(): boolean;
  /** Opens the connection, stores it and reports `Connected`, unless the adapter was destroyed meanwhile. */
  protected abstract open(deviceId: string): Promise<void>;
  /** Closes the connection, which is then no longer the current one. */
  protected abstract close(): Promise<void>;
  protected abstract findAppName(deviceId: string, signal: AbortSignal): Promise<string>;
  /** Throws unless the Ethereum app can use the device's keys now. */
  protected abstract readVerificationKey(): Promise<unknown>;
  protected abstract scan(observer: { onDevice(device: FoundDevice): void; onError(error: Error): void }): () => void;

  async connect(deviceId: string): Promise<void> {
    this.refuseWhenDestroyed();
    if (this.#pendingConnect) await this.#pendingConnect;
    this.refuseWhenDestroyed();
    if (this.#isConnectedTo(deviceId)) return;
    if (this.isConnected()) await this.disconnect();
    const connecting = this.open(deviceId).catch((error) => {
      this.report({ event: DeviceEvent.ConnectionFailed, error });
      throw error;
    });
    this.#pendingConnect = connecting;
    try {
      await connecting;
    } finally {
      this.#pendingConnect = undefined;
    }
  }

  async disconnect(): Promise<void> {
    const { deviceId } = this;
    await this.closeInTime();
    this.forget(deviceId);
  }

  getConnectedDeviceId(): string | undefined {
    return this.isConnected() ? this.deviceId : undefined;
  }

  async ensureDeviceReady(deviceId: string): Promise<boolean> {
    this.#checks += 1;
    for (let attempt = 1; ; attempt++) {
      this.refuseWhenDestroyed();
      try {
        return await this.#checkDevice(deviceId);
      } catch (error) {
        const mayPass = [error, (error as Error | undefined)?.cause].some(isTransientBleError);
        if (!mayPass || attempt >= MAX_DISCONNECT_RETRIES) throw error;
        this.log(`Transient BLE error during check (attempt ${attempt}/${MAX_DISCONNECT_RETRIES}), retrying...`);
        await this.closeInTime();
        await wait(RETRY_DELAY_MS);
      }
    }
  }

  reset(): void {
    void this.closeInTime();
    this.deviceId = undefined;
  }

  markFlowComplete(): void {
    this.#isFlowComplete = true;
  }

  isFlowComplete(): boolean {
    return this.#isFlowComplete;
  }

  resetFlowState(): void {
    this.#isFlowComplete = false;
  }

  startDeviceDiscovery(
    onDeviceFound: (device: HardwareWalletDevice) => void,
    onError: (error: Error) => void,
  ): () => void {
    this.refuseWhenDestroyed();
    this.stopDeviceDiscovery();
    const seen = new Set<string>();
    const fail = (error: Error) => {
      this.stopDeviceDiscovery();
      onError(error);
    };
    const stop = this.scan({
      onDevice: ({ id, name, rssi }) => {
        if (seen.has(id)) return;
        seen.add(id);
        // Anyone nearby can advertise a device with any name, so the name is cleaned.
        const metadata = typeof rssi === 'number' ? { rssi } : undefined;
        onDeviceFound({ id, name: cleanLabel(name ?? '') || 'Unknown Device', ...(metadata && { metadata }) });
      },
      onError: fail,
    });
    const timer = setTimeout(() => {
      this.stopDeviceDiscovery();
      if (seen.size === 0) onError(new Error(NOTHING_FOUND));
    }, DEFAULT_SCAN_TIMEOUT_MS);
    this.#stopScan = () => {
      clearTimeout(timer);
      stop();
    };
    return () => this.stopDeviceDiscovery();
  }

  stopDeviceDiscovery(): void {
    const stop = this.#stopScan;
    this.#stopScan = () => {};
    stop();
  }

  ensurePermissions(): Promise<boolean> {
    return bluetooth.ensurePermissions();
  }

  async isTransportAvailable(): Promise<boolean> {
    await this.#bluetoothState.waitForInitialState();
    return this.#bluetoothState.isOn;
  }

  onTransportStateChange(callback: (isAvailable: boolean) => void): () => void {
    return this.#bluetoothState.subscribe(callback);
  }

  getRequiredAppName(): string {
    return REQUIRED_APP_NAME;
  }

  getTransportDisabledErrorCode(): ErrorCode {
    return ErrorCode.BluetoothDisabled;
  }

  destroy(): void {
    this.isDestroyed = true;
    this.stopDeviceDiscovery();
    this.#bluetoothState.destroy();
    void this.closeInTime();
    this.deviceId = undefined;
  }

  /** Called when the connection is gone: the next check opens another one. */
  protected forget(deviceId: string | undefined): void {
    this.deviceId = undefined;
    if (deviceId && !this.#isFlowComplete) this.report({ event: DeviceEvent.Disconnected, deviceId });
  }

  protected report(event: DeviceEventPayload): void {
    if (!this.isDestroyed) this.#options.onDeviceEvent(event);
  }

  protected refuseWhenDestroyed(): void {
    if (this.isDestroyed) throw new Error('This connection to a Ledger has been ended');
  }

  protected log(...parts: unknown[]): void {
    DevLogger.log('[LedgerBluetoothAdapter]', ...parts);
  }

  protected closeInTime(): Promise<void> {
    return withTimeLimit(
      this.close().catch(() => undefined),
      LONGEST_CLOSE_MS,
      () => undefined,
    );
  }

  #isConnectedTo(deviceId: string): boolean {
    return this.isConnected() && this.deviceId === deviceId;
  }

  async #checkDevice(deviceId: string): Promise<boolean> {
    if (!this.#isConnectedTo(deviceId)) await this.connect(deviceId);
    if (!this.isConnected()) return false;
    try {
      const appName = await this.#readAppName(deviceId);
      if (appName === REQUIRED_APP_NAME) return await this.#verifyEthereumAppUnlocked();
      await handleWrongLedgerApp({
        appName,
        cleanup: () => this.closeInTime(),
        emitAppNotOpen: () => this.report({ event: DeviceEvent.AppNotOpen, currentAppName: REQUIRED_APP_NAME }),
        log: (...parts) => this.log(...parts),
      });
      void this.#watchForApp(deviceId);
      return false;
    } catch (error) {
      const isLocked =
        isDeviceLockedError(error) ||
        parseErrorByType(error, this.walletType).code === ErrorCode.AuthenticationDeviceLocked;
      if (isLocked) this.report({ event: DeviceEvent.DeviceLocked, error: error as Error });
      throw error;
    }
  }

  async #readAppName(deviceId: string): Promise<string> {
    const abort = new AbortController();
    return withLedgerTimeout(
      this.findAppName(deviceId, abort.signal),
      LEDGER_OPERATION_TIMEOUT_MS,
      'Device unresponsive',
      () => {
        abort.abort();
        return this.closeInTime();
      },
    );
  }

  /** Reports when the user has opened the app, so that the wallet goes on by itself. */
  async #watchForApp(deviceId: string): Promise<void> {
    const check = this.#checks;
    const isWanted = () => check === this.#checks && !this.#isFlowComplete && !this.isDestroyed;
    let appName: string | undefined;
    while (appName !== REQUIRED_APP_NAME) {
      await wait(RETRY_DELAY_MS);
      if (!isWanted()) return;
      // A Ledger disconnects while it changes apps.
      appName = await this.connect(deviceId)
        .then(() => this.#readAppName(deviceId))
        .catch(() => undefined);
    }
    if (isWanted()) this.report({ event: DeviceEvent.AppOpened, currentAppName: REQUIRED_APP_NAME });
  }

  async #verifyEthereumAppUnlocked(): Promise<boolean> {
    await withLedgerTimeout(
      this.readVerificationKey(),
      LEDGER_OPERATION_TIMEOUT_MS,
      'Device unresponsive during verification',
      () => this.closeInTime(),
    );
    this.report({ event: DeviceEvent.AppOpened, currentAppName: REQUIRED_APP_NAME });
    return true;
  }
}

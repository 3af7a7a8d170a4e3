import {
  ConnectionStatus,
  DATA_REFUSED_STATUS,
  DeviceEvent,
  type DeviceEventPayload,
  ErrorCode,
  type HardwareWalletError,
  HardwareWalletType,
} from '@nembra/hardware-wallet-sdk';
import { isSameAddress } from '@nembra/primitives';
import { AppLogger } from '~/util/logger';
import type { HardwareWalletAdapter, HardwareWalletAdapterOptions, HardwareWalletDevice } from './adapters/types';
import { createHardwareWalletError } from './errors/createHardwareWalletError';
import { REQUIRED_APP_NAME } from './errors/ledger';
import { parseErrorByType } from './errors/parseErrorByType';
import { isQRHardwareScanError } from './errors/qrScanErrors';
import type { HardwareWalletConnectionState, HardwareWalletContextValue, HardwareWalletOperations } from './types';

export type HardwareWalletSessionState = Pick<
  HardwareWalletContextValue,
  'walletType' | 'connectionState' | 'readyDeviceId' | 'devices' | 'selectedDevice' | 'isScanning' | 'opensQrScanner'
>;

/** The request itself may report a more exact error within this time. */
const LOST_GRACE_MS = 1000;

/** A call of `ensureDeviceReady` that is still waiting. */
type Wait = { walletType: HardwareWalletType; answer(isReady: boolean): void };
type Confirmation = { operationType: string; onReject?: () => void };

const INITIAL: HardwareWalletSessionState = {
  walletType: undefined,
  connectionState: { status: ConnectionStatus.Disconnected },
  readyDeviceId: undefined,
  devices: [],
  selectedDevice: undefined,
  isScanning: false,
  opensQrScanner: false,
};

/** After these errors the device may be a different one, or have a new id. */
const UNREACHABLE: readonly ErrorCode[] = [
  ErrorCode.DeviceDisconnected,
  ErrorCode.DeviceNotFound,
  ErrorCode.DeviceUnresponsive,
  ErrorCode.BluetoothConnectionFailed,
];

export type HardwareWalletSessionOptions = {
  createAdapter(walletType: HardwareWalletType, options: HardwareWalletAdapterOptions): HardwareWalletAdapter;
  findWalletType(address: string): HardwareWalletType | undefined;
};

/** The only connection to a device: makes it ready to sign, and holds what the sheet shows meanwhile. */
export class HardwareWalletSession implements HardwareWalletOperations {
  readonly #options: HardwareWalletSessionOptions;
  readonly #listeners = new Set<() => void>();
  #state = INITIAL;
  #adapter: HardwareWalletAdapter | undefined;
  #address: string | null = null;
  #wait: Wait | undefined;
  /** The device to check again when the user retries. It may have been picked from the list. */
  #last: { walletType: HardwareWalletType; deviceId: string | undefined } | undefined;
  #confirmation: Confirmation | undefined;
  #onContinue: (() => void) | undefined;
  /** Increases with each attempt, so that late results of earlier ones are ignored. */
  #attempt = 0;
  #lastEvent: DeviceEventPayload | undefined;
  #ends = 0;
  #onLost: (() => void) | undefined;

  constructor(options: HardwareWalletSessionOptions) {
    this.#options = options;
  }

  getState = (): HardwareWalletSessionState => this.#state;

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** Whether the sheet is mounted. */
  get isWatched(): boolean {
    return this.#listeners.size > 0;
  }

  /** Returns an object that tells whether the session has been ended since this call. */
  watchEnd(): { isCurrent(): boolean } {
    const ends = this.#ends;
    return { isCurrent: () => ends === this.#ends };
  }

  /** Rejects when the device disconnects during a confirmation, in case the request itself does not notice. */
  untilLost(): Promise<never> {
    return new Promise((_resolve, reject) => {
      this.#onLost = () => reject(this.#createError(ErrorCode.DeviceDisconnected));
    });
  }

  setPendingOperationAddress = (address: string | null): void => {
    this.#address = address;
  };

  ensureDeviceReady: HardwareWalletOperations['ensureDeviceReady'] = async (deviceId, options = {}) => {
    const walletType = options.walletType ?? (this.#address ? this.#options.findWalletType(this.#address) : undefined);
    if (!walletType) return true;
    this.cancel();
    return new Promise<boolean>((answer) => {
      this.#wait = { walletType, answer };
      void this.#makeReady(deviceId);
    });
  };

  showAwaitingConfirmation = (operationType: string, onReject?: () => void): void => {
    this.#confirmation = { operationType, onReject };
    this.#show({ status: ConnectionStatus.AwaitingConfirmation, operationType });
  };

  hideAwaitingConfirmation = (): void => {
    if (!this.#confirmation) return;
    this.#confirmation = undefined;
    this.#adapter?.markFlowComplete();
    this.#show({ status: ConnectionStatus.Disconnected });
  };

  showHardwareWalletError = (error: unknown, onContinue?: () => void): void => {
    this.#onContinue = onContinue;
    const known = parseErrorByType(error, this.#state.walletType);
    // The Ethereum app answers contract data with this status while blind signing is off, as it is on a new device.
    if (known.metadata?.hexCode === DATA_REFUSED_STATUS) {
      this.#showError(this.#createError(ErrorCode.DeviceStateBlindSignNotSupported));
      return;
    }
    // The keyring wraps errors that it does not know, such as a lost connection.
    const isWrapped = known.code === ErrorCode.Unknown && known.cause !== undefined;
    this.#showError(isWrapped ? parseErrorByType(known.cause, this.#state.walletType) : known);
  };

  selectDevice = (selectedDevice: HardwareWalletDevice): void => {
    if (this.#state.connectionState.status === ConnectionStatus.Scanning) this.#set({ selectedDevice });
  };

  confirmDevice = (): void => {
    const { connectionState, selectedDevice } = this.#state;
    if (connectionState.status !== ConnectionStatus.Scanning || !selectedDevice) return;
    void this.#makeReady(selectedDevice.id, { wasPicked: true });
  };

  rescan = (): void => {
    if (this.#state.connectionState.status === ConnectionStatus.Scanning) this.#scan();
  };

  retry = async (): Promise<void> => {
    const { connectionState } = this.#state;
    const error = connectionState.status === ConnectionStatus.ErrorState ? connectionState.error : undefined;
    const onContinue = this.#onContinue;
    this.#onContinue = undefined;
    if (onContinue) {
      this.cancel();
      onContinue();
    } else if (this.#confirmation) {
      // The device still shows its answer: only the scanned code was wrong.
      const { operationType } = this.#confirmation;
      this.#set({ opensQrScanner: isQRHardwareScanError(error) });
      this.#show({ status: ConnectionStatus.AwaitingConfirmation, operationType });
    } else {
      await this.#makeReady(error?.code === ErrorCode.DeviceMismatch ? undefined : this.#last?.deviceId);
    }
  };

  noteQrScannerOpened = (): void => this.#set({ opensQrScanner: false });

  /** Ends the current operation, and answers the callers that wait for it. */
  cancel = (): void => {
    this.#attempt += 1;
    this.#adapter?.stopDeviceDiscovery();
    this.#adapter?.markFlowComplete();
    const [wait, confirmation] = [this.#wait, this.#confirmation];
    this.#wait = undefined;
    this.#confirmation = undefined;
    this.#onContinue = undefined;
    this.#show({ status: ConnectionStatus.Disconnected });
    wait?.answer(false);
    confirmation?.onReject?.();
  };

  /** Cancels the operation of this account only. */
  cancelFor(address: string): void {
    if (this.#address && isSameAddress(this.#address, address)) this.cancel();
  }

  /** Cancels the operation and releases the device, for example when the wallet locks. */
  end = (): void => {
    this.#ends += 1;
    this.cancel();
    this.#adapter?.destroy();
    this.#adapter = undefined;
    this.#last = undefined;
    this.#set(INITIAL);
  };

  async #makeReady(deviceId: string | undefined, { wasPicked = false } = {}): Promise<void> {
    const walletType = (this.#wait ?? this.#last)?.walletType;
    if (!walletType) return this.cancel();
    this.#last = { walletType, deviceId };
    const attempt = ++this.#attempt;
    const isCurrent = () => attempt === this.#attempt;
    this.#lastEvent = undefined;
    this.#set({ walletType });
    this.#show({ status: ConnectionStatus.Connecting });
    try {
      const adapter = this.#getAdapter(walletType);
      adapter.stopDeviceDiscovery();
      adapter.resetFlowState();
      if (!(await adapter.ensurePermissions())) {
        if (isCurrent()) this.#showError(this.#explainRefusal(PERMISSION_ERRORS[walletType]));
        return;
      }
      if (!isCurrent()) return;
      if (!(await adapter.isTransportAvailable())) {
        if (isCurrent()) this.#showError(this.#createError(adapter.getTransportDisabledErrorCode()));
        return;
      }
      if (!isCurrent()) return;
      if (adapter.requiresDeviceDiscovery && !deviceId) return this.#scan();
      const isReady = await adapter.ensureDeviceReady(deviceId ?? '');
      if (!isCurrent()) return;
      if (isReady) this.#finish(deviceId);
      else this.#explainUnreadiness();
    } catch (thrown) {
      if (!isCurrent()) return;
      const error = parseErrorByType(thrown, walletType);
      AppLogger.log('[HardwareWallet] The device is not ready', error.code, error.message);
      // A device that was reset has a new id, so the user picks it from a scan.
      const isLost = UNREACHABLE.includes(error.code) && !wasPicked && deviceId !== undefined;
      if (isLost && this.#adapter?.requiresDeviceDiscovery) this.#scan();
      else this.#showError(error);
    }
  }

  #scan(): void {
    const adapter = this.#adapter;
    if (!adapter) return;
    const attempt = ++this.#attempt;
    adapter.stopDeviceDiscovery();
    this.#set({ devices: [], selectedDevice: undefined, isScanning: true });
    this.#show({ status: ConnectionStatus.Scanning });
    adapter.startDeviceDiscovery(
      (device) => {
        if (attempt !== this.#attempt) return;
        const devices = [...this.#state.devices.filter(({ id }) => id !== device.id), device];
        this.#set({ devices, selectedDevice: this.#state.selectedDevice ?? device });
      },
      (thrown) => {
        if (attempt !== this.#attempt) return;
        this.#set({ isScanning: false });
        const error = parseErrorByType(thrown, this.#state.walletType);
        // The empty list itself explains that nothing was found, and what to do.
        if (!UNREACHABLE.includes(error.code) && error.code !== ErrorCode.Unknown) this.#showError(error);
      },
    );
  }

  #finish(deviceId: string | undefined): void {
    const wait = this.#wait;
    this.#wait = undefined;
    this.#set({ readyDeviceId: deviceId });
    // If a failure has already ended the operation, the sheet says that the next one will work.
    this.#show({ status: wait ? ConnectionStatus.Connected : ConnectionStatus.Ready });
    wait?.answer(true);
    // Most operations go on to the signature at once, and the sheet stays open for it.
    const attempt = this.#attempt;
    setTimeout(() => {
      const isIdle = this.#state.connectionState.status === ConnectionStatus.Connected && attempt === this.#attempt;
      if (isIdle) this.#show({ status: ConnectionStatus.Disconnected });
    });
  }

  #explainUnreadiness(): void {
    const { event, error } = this.#lastEvent ?? {};
    if (error) this.#showError(parseErrorByType(error, this.#state.walletType));
    else if (event === DeviceEvent.DeviceLocked) {
      this.#showError(this.#createError(ErrorCode.AuthenticationDeviceLocked));
    } else {
      const appName = this.#adapter?.getRequiredAppName() ?? REQUIRED_APP_NAME;
      this.#show({ status: ConnectionStatus.AwaitingApp, appName });
    }
  }

  #explainRefusal(code: ErrorCode = ErrorCode.PermissionBluetoothDenied): HardwareWalletError {
    const { error } = this.#lastEvent ?? {};
    return error ? parseErrorByType(error, this.#state.walletType) : this.#createError(code);
  }

  #createError(code: ErrorCode = ErrorCode.Unknown): HardwareWalletError {
    return createHardwareWalletError(code, this.#state.walletType);
  }

  #getAdapter(walletType: HardwareWalletType): HardwareWalletAdapter {
    if (this.#adapter && this.#adapter.walletType !== walletType) {
      this.#adapter.destroy();
      this.#adapter = undefined;
    }
    this.#adapter ??= this.#options.createAdapter(walletType, { onDeviceEvent: (event) => this.#hear(event) });
    return this.#adapter;
  }

  #hear(event: DeviceEventPayload): void {
    this.#lastEvent = event;
    const { status } = this.#state.connectionState;
    // The user has opened the app on the device, so the check continues without a press here.
    if (event.event === DeviceEvent.AppOpened && status === ConnectionStatus.AwaitingApp) void this.retry();
    const onLost = this.#onLost;
    if (event.event === DeviceEvent.Disconnected && this.#confirmation && onLost) setTimeout(onLost, LOST_GRACE_MS);
  }

  #showError(error: HardwareWalletError): void {
    this.#show({ status: ConnectionStatus.ErrorState, error });
  }

  #show(connectionState: HardwareWalletConnectionState): void {
    if (connectionState.status !== ConnectionStatus.Scanning && this.#state.isScanning) {
      this.#adapter?.stopDeviceDiscovery();
      this.#set({ isScanning: false });
    }
    this.#set({ connectionState });
  }

  #set(change: Partial<HardwareWalletSessionState>): void {
    this.#state = { ...this.#state, ...change };
    for (const listener of this.#listeners) listener();
  }
}

const PERMISSION_ERRORS: Partial<Record<HardwareWalletType, ErrorCode>> = {
  [HardwareWalletType.Ledger]: ErrorCode.PermissionBluetoothDenied,
  [HardwareWalletType.Qr]: ErrorCode.PermissionCameraDenied,
};

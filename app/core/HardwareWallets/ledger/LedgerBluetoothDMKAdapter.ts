import { wait, withTimeLimit } from '@nembra/controller-host';
import { DeviceEvent, ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { toError } from '@nembra/primitives';
import { createHardwareWalletError } from '../errors/createHardwareWalletError';
import { RETRY_DELAY_MS } from '../errors/ledger';
import { LedgerAdapter } from './LedgerAdapter';
import {
  connectLedgerDmkDevice,
  connectLedgerDmkHardware,
  getLedgerDmkBridge,
  getLedgerDmkPublicKey,
  type KitDevice,
} from './ledgerDmkService';

const MOST_ATTEMPTS = 2;
/** A session that comes back within this time counts as never lost. */
const SETTLED_MS = 3000;
const RECONNECT_TIMEOUT_MS = 10_000;

/** Connects to a Ledger through its maker's device-management kit. */
export class LedgerBluetoothDMKAdapter extends LedgerAdapter {
  readonly #discovered = new Map<string, KitDevice>();
  #sessionId: string | undefined;
  #stopWatching = () => {};
  #pendingReconnect: Promise<unknown> | undefined;

  isConnected(): boolean {
    return this.#sessionId !== undefined;
  }

  /** Reconnects to a known device without asking the user. */
  async backgroundReconnect(deviceId: string, timeoutMs = RECONNECT_TIMEOUT_MS): Promise<boolean> {
    if (this.isDestroyed) return false;
    this.#pendingReconnect ??= this.#findAndConnect(deviceId, timeoutMs).finally(() => {
      this.#pendingReconnect = undefined;
    });
    await this.#pendingReconnect;
    // The awaited reconnect may have been for another device.
    return this.getConnectedDeviceId() === deviceId;
  }

  protected async open(deviceId: string): Promise<void> {
    const device = this.#discovered.get(deviceId) ?? (await this.#find(deviceId, RECONNECT_TIMEOUT_MS));
    if (!device) {
      const message = `No cached DiscoveredDevice for deviceId: ${deviceId}`;
      throw createHardwareWalletError(ErrorCode.DeviceNotFound, HardwareWalletType.Ledger, message);
    }
    for (let attempt = 1; ; attempt++) {
      try {
        const sessionId = await connectLedgerDmkDevice(device);
        if (this.isDestroyed) return closeSession(sessionId);
        this.#sessionId = sessionId;
        this.deviceId = deviceId;
        this.report({ event: DeviceEvent.Connected, deviceId });
        return;
      } catch (error) {
        if (attempt >= MOST_ATTEMPTS) throw toError(error);
        await wait(RETRY_DELAY_MS);
      }
    }
  }

  protected async close(): Promise<void> {
    const sessionId = this.#sessionId;
    this.#sessionId = undefined;
    this.#stopWatching();
    if (sessionId) await closeSession(sessionId);
  }

  protected async findAppName(deviceId: string, signal: AbortSignal): Promise<string> {
    const sessionId = this.#sessionId;
    if (!sessionId) throw new Error('Transport not available');
    const name = await connectLedgerDmkHardware(sessionId, deviceId, signal);
    await this.#watch(sessionId, deviceId);
    return name;
  }

  protected readVerificationKey(): Promise<unknown> {
    return getLedgerDmkPublicKey();
  }

  protected scan({ onDevice, onError }: Parameters<LedgerAdapter['scan']>[0]): () => void {
    let stop = () => {};
    let isStopped = false;
    getLedgerDmkBridge().then((bridge) => {
      if (isStopped) return;
      const scan = bridge.listenToAvailableDevices().subscribe({
        next: (devices) => {
          for (const device of devices) {
            this.#discovered.set(device.id, device);
            onDevice(device);
          }
        },
        error: (error) => onError(toError(error)),
        complete: () => undefined,
      });
      stop = () => scan.unsubscribe();
    }, onError);
    return () => {
      isStopped = true;
      stop();
    };
  }

  async #findAndConnect(deviceId: string, timeoutMs: number): Promise<void> {
    if (this.getConnectedDeviceId() === deviceId) return;
    if (!this.#discovered.has(deviceId) && !(await this.#find(deviceId, timeoutMs))) return;
    await this.connect(deviceId).catch(() => undefined);
  }

  async #find(deviceId: string, timeoutMs: number): Promise<KitDevice | undefined> {
    let stop = () => {};
    const found = new Promise<void>((resolve) => {
      stop = this.scan({ onDevice: ({ id }) => id === deviceId && resolve(), onError: () => resolve() });
    });
    await withTimeLimit(found, timeoutMs, () => undefined);
    stop();
    return this.#discovered.get(deviceId);
  }

  async #watch(sessionId: string, deviceId: string): Promise<void> {
    this.#stopWatching();
    const bridge = await getLedgerDmkBridge();
    let last = true;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = bridge.onSessionState(({ connected }) => {
      if (connected === last) return;
      last = connected;
      clearTimeout(timer);
      if (connected) return;
      timer = setTimeout(() => {
        if (sessionId !== this.#sessionId) return;
        this.#sessionId = undefined;
        this.forget(deviceId);
      }, SETTLED_MS);
    });
    this.#stopWatching = () => {
      clearTimeout(timer);
      stop();
    };
  }
}

async function closeSession(sessionId: string): Promise<void> {
  await (await getLedgerDmkBridge()).closeSession(sessionId);
}

import { DeviceEvent } from '@nembra/hardware-wallet-sdk';
import { type BluetoothLine, bluetooth } from '~/platform/bluetooth';
import { VERIFICATION_DERIVATION_PATH } from '../errors/ledger';
import { getLedgerBridge } from './bridge';
import { LedgerAdapter } from './LedgerAdapter';
import { connectLedgerHardware } from './ledgerService';

/** Connects to a Ledger over plain Bluetooth. */
export class LedgerBluetoothAdapter extends LedgerAdapter {
  #line: BluetoothLine | undefined;

  isConnected(): boolean {
    return this.#line !== undefined;
  }

  protected async open(deviceId: string): Promise<void> {
    const line = await bluetooth.openLedger(deviceId);
    if (this.isDestroyed) {
      void line.close().catch(() => undefined);
      return;
    }
    this.#line = line;
    this.deviceId = deviceId;
    line.onEnd((error) => {
      // A closed connection may report its end late, which must not end the next one.
      if (line !== this.#line) return;
      this.log('Transport error:', error?.message);
      this.#line = undefined;
      this.forget(deviceId);
    });
    this.report({ event: DeviceEvent.Connected, deviceId });
  }

  protected async close(): Promise<void> {
    const line = this.#line;
    this.#line = undefined;
    await line?.close();
  }

  protected findAppName(deviceId: string, signal: AbortSignal): Promise<string> {
    if (!this.#line) throw new Error('Transport not available');
    return connectLedgerHardware(this.#line, deviceId, signal);
  }

  protected readVerificationKey(): Promise<unknown> {
    return getLedgerBridge().getPublicKey({ hdPath: VERIFICATION_DERIVATION_PATH });
  }

  protected scan = bluetooth.scanForLedgers;
}

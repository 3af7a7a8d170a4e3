import type { TransportFactory } from '@ledgerhq/device-management-kit';
import type { LedgerTransport } from '@nembra/ledger-keyring';

/** `rssi` is the signal strength in dBm. */
export type NearbyDevice = { id: string; name: string; rssi?: number };

/** A connection to a device. `onEnd` is called when either side closes it. */
export type BluetoothLine = LedgerTransport & { onEnd(listener: (error?: Error) => void): () => void };

export type Bluetooth = {
  /** Asks for permissions if necessary. If the user refuses, it opens the phone's settings and resolves to false. */
  ensurePermissions(): Promise<boolean>;
  /** Reports whether Bluetooth is on, as soon as this is known and at each change. */
  watchState(listener: (isOn: boolean) => void): () => void;
  /** Reports each Ledger in range, possibly more than once, until the returned function is called. */
  scanForLedgers(observer: { onDevice(device: NearbyDevice): void; onError(error: Error): void }): () => void;
  openLedger(deviceId: string): Promise<BluetoothLine>;
  /** The transport for Ledger's device management kit. */
  createKitTransport(): Promise<TransportFactory>;
};

import type { TransportFactory } from '@ledgerhq/device-management-kit';
import type { LedgerTransport } from '@nembra/ledger-keyring';

/** `rssi` is the strength of its signal, in dBm. */
export type NearbyDevice = { id: string; name: string; rssi?: number };

/** A line to a device that tells when it has ended, whoever ended it. */
export type BluetoothLine = LedgerTransport & { onEnd(listener: (error?: Error) => void): () => void };

export type Bluetooth = {
  /** Asks the person where the phone wants it. After a refusal its settings have been opened. */
  ensurePermissions(): Promise<boolean>;
  /** Tells whether Bluetooth is on: first as soon as it is known, then with each change. */
  watchState(listener: (isOn: boolean) => void): () => void;
  /** Tells of each Ledger in reach, perhaps more than once, until it is stopped. */
  scanForLedgers(observer: { onDevice(device: NearbyDevice): void; onError(error: Error): void }): () => void;
  openLedger(deviceId: string): Promise<BluetoothLine>;
  /** What carries the bytes of the maker's device-management kit. */
  createKitTransport(): Promise<TransportFactory>;
};

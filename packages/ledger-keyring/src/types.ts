import type { Hex } from '@nembra/primitives';

/** A connection to one device. It takes one command at a time. */
export type LedgerTransport = {
  exchange(apdu: Uint8Array): Promise<Uint8Array>;
  /** Closes the connection at once, so that the device drops the open request. */
  close(): Promise<void>;
};

export type LedgerPublicKey = { publicKey: string; address: string; chainCode?: string };

/** `r` and `s` are 64 hex digits. `v` is the device's number or a hex string. */
export type LedgerSignature = { v: number | string; r: string; s: string };

export type LedgerTypedData = {
  domain: Record<string, unknown>;
  types: Record<string, { name: string; type: string }[]>;
  primaryType: string;
  message: Record<string, unknown>;
};

/** The keyring's connection to its device. Paths begin with "m/"; other hex strings have no "0x". */
export type LedgerBridge = {
  getPublicKey(request: { hdPath: string }): Promise<LedgerPublicKey>;
  deviceSignTransaction(request: { tx: string; hdPath: string }): Promise<LedgerSignature>;
  deviceSignMessage(request: { hdPath: string; message: string }): Promise<LedgerSignature>;
  deviceSignTypedData(request: { hdPath: string; message: LedgerTypedData }): Promise<LedgerSignature>;
  deviceSignDelegationAuthorization(request: {
    hdPath: string;
    chainId: number;
    contractAddress: string;
    nonce: number;
  }): Promise<LedgerSignature>;
  getAppNameAndVersion(): Promise<{ appName: string; version: string }>;
  openEthApp(): Promise<void>;
  closeApps(): Promise<void>;
  /** Rejects the open requests and disconnects from the device. Does nothing without an open request. */
  interrupt(): void;
};

export type LedgerAccountDetail = {
  /** Whether the account's index is the third level of its path. */
  bip44: boolean;
  hdPath: string;
};

export type LedgerPageEntry = { address: Hex; balance: null; index: number };

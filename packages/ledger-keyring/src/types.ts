import type { Hex } from '@nembra/primitives';

/** A line to one device. It takes one command at a time. */
export type LedgerTransport = {
  exchange(apdu: Uint8Array): Promise<Uint8Array>;
  /** Ends the line at once, so that the device forgets what it was asked. */
  close(): Promise<void>;
};

export type LedgerPublicKey = { publicKey: string; address: string; chainCode?: string };

/** `r` and `s` are 64 hexadecimal digits. `v` is as the device gave it, or hexadecimal digits. */
export type LedgerSignature = { v: number | string; r: string; s: string };

export type LedgerTypedData = {
  domain: Record<string, unknown>;
  types: Record<string, { name: string; type: string }[]>;
  primaryType: string;
  message: Record<string, unknown>;
};

/** How the keyring speaks to its device. Paths begin with "m/"; other hexadecimal digits have no "0x". */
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
  /** Fails what waits for the device, which is let go. Does nothing while nobody waits. */
  interrupt(): void;
};

export type LedgerAccountDetail = {
  /** Whether the account's number stands at the third level of its path. */
  bip44: boolean;
  hdPath: string;
};

export type LedgerPageEntry = { address: Hex; balance: null; index: number };

import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { CaipChainId, Hex, Json, KeyringAccount, KeyringAccountType } from '@nembra/primitives';
import type { TransactionSerializable } from 'viem';

/** The type names that keyrings are stored and listed with. */
export const KeyringTypes = {
  hd: 'HD Key Tree',
  simple: 'Simple Key Pair',
  qr: 'QR Hardware Wallet Device',
  ledger: 'Ledger Hardware',
  oneKey: 'OneKey Hardware',
  trezor: 'Trezor Hardware',
  lattice: 'Lattice Hardware',
  money: 'Money Keyring',
  moxel: 'Moxel Keyring',
} as const;

/** The kinds of the account-based keyring interface. */
export const KeyringType = {
  Hd: 'hd',
  PrivateKey: 'private-key',
  Qr: 'qr',
  Moxel: 'moxel',
  Ledger: 'ledger',
  Lattice: 'lattice',
  Trezor: 'trezor',
  OneKey: 'onekey',
  Money: 'money',
} as const;
export type KeyringType = (typeof KeyringType)[keyof typeof KeyringType];

/** A recovery phrase as word indices: two bytes for each word, little-endian, in the order of the phrase. */
export type MnemonicBytes = Uint8Array;

export type KeyringMetadata = {
  /** Unique and permanent. The id of an HD keyring identifies its recovery phrase throughout the wallet. */
  id: string;
  name: string;
};

export type KeyringEntry = {
  type: string;
  accounts: string[];
  metadata: KeyringMetadata;
  /** Only for an HD keyring: the derivation index of each account. Removed accounts leave gaps. */
  groupIndices?: number[];
};

export type KeyringControllerState = {
  /** The encrypted keyrings. Absent or empty if there is no wallet. */
  vault?: string;
  isUnlocked: boolean;
  /** In the order of the vault, with the primary keyring first. Empty while locked. */
  keyrings: KeyringEntry[];
};

export type VaultCredentials = { password: string } | { encryptionKey: string };

export type TypedMessageVersion = 'V1' | 'V3' | 'V4';

export type MessageToSign = { from: string; data: string };
export type TypedMessageToSign = { from: string; data: string | Record<string, unknown> | Record<string, unknown>[] };

export type Eip7702AuthorizationToSign = { chainId: number; contractAddress: Hex; from: Hex; nonce: number };

/** A transaction with its signature. `serializeTransaction` of viem converts it into the raw transaction. */
export type SignedTransaction = TransactionSerializable & { r: Hex; s: Hex; v: bigint; yParity: number };

/** The address-based interface of a keyring. Each keyring has only the signing methods that it supports. */
export type Keyring = {
  type: string;
  serialize(): Promise<Json>;
  /** Accepts the result of `serialize`, or the options of a new keyring. */
  deserialize(data: unknown): Promise<void>;
  getAccounts(): Promise<string[]>;
  /** Wipes the keyring's secrets for good, when the wallet is locked or the keyring is removed. */
  wipe?(): void;
  /** Makes everything that waits for a device or its owner fail at once, so that the wallet can lock. */
  interrupt?(): void;
  addAccounts?(count: number): Promise<string[]>;
  removeAccount?(address: string): void | Promise<void>;
  /** The private key in hexadecimal, without "0x". */
  exportAccount?(address: string): Promise<string>;
  signTransaction?(
    address: string,
    transaction: TransactionSerializable,
    options?: Record<string, unknown>,
  ): Promise<SignedTransaction>;
  signMessage?(address: string, data: string): Promise<string>;
  signPersonalMessage?(address: string, data: string): Promise<string>;
  signTypedData?(
    address: string,
    data: TypedMessageToSign['data'],
    options: { version: TypedMessageVersion },
  ): Promise<string>;
  signEip7702Authorization?(
    address: string,
    authorization: [chainId: number, contractAddress: Hex, nonce: number],
  ): Promise<string>;
};

/** The methods of EVM keyrings in addition to `EthMethod`. */
export const EthKeyringMethod = { SignEip7702Authorization: 'eth_signEip7702Authorization' } as const;

export type KeyringCapabilities = {
  scopes: CaipChainId[];
  bip44?: { derivePath?: boolean; deriveIndex?: boolean; deriveIndexRange?: boolean; discover?: boolean };
  privateKey?: {
    importFormats?: { encoding: PrivateKeyEncoding; type?: KeyringAccountType }[];
    exportFormats?: { encoding: PrivateKeyEncoding }[];
  };
  custom?: { createAccounts?: boolean };
  moxel?: {
    assets?: { metadata?: boolean; balances?: boolean };
    transactions?: boolean;
    selectedAccounts?: boolean;
    resolveAccountAddress?: boolean;
  };
};

export const PrivateKeyEncoding = { Hexadecimal: 'hexadecimal', Base58: 'base58', Base32: 'base32' } as const;
export type PrivateKeyEncoding = (typeof PrivateKeyEncoding)[keyof typeof PrivateKeyEncoding];

export const AccountCreationType = {
  Bip44DerivePath: 'bip44:derive-path',
  Bip44DeriveIndex: 'bip44:derive-index',
  Bip44DeriveIndexRange: 'bip44:derive-index-range',
  Bip44Discover: 'bip44:discover',
  Custom: 'custom',
  PrivateKeyImport: 'private-key:import',
} as const;

export type CreateAccountOptions =
  | { type: typeof AccountCreationType.Bip44DerivePath; entropySource: string; derivationPath: string }
  | { type: typeof AccountCreationType.Bip44DeriveIndex; entropySource: string; groupIndex: number }
  | {
      type: typeof AccountCreationType.Bip44DeriveIndexRange;
      entropySource: string;
      /** Both ends are included. */
      range: { from: number; to: number };
    }
  | { type: typeof AccountCreationType.Bip44Discover; entropySource: string; groupIndex: number }
  | { type: typeof AccountCreationType.Custom; [field: string]: Json }
  | {
      type: typeof AccountCreationType.PrivateKeyImport;
      privateKey: string;
      encoding: PrivateKeyEncoding;
      accountType?: KeyringAccountType;
    };

export type KeyringRequest = {
  id: string;
  /** A CAIP-2 chain id, or an empty string. */
  scope: string;
  account: string;
  origin: string;
  originMetadata?: { transport: string; selfReportedOrigin: string } | null;
  request: { method: string; params?: Json[] | Record<string, Json> };
};

export type KeyringResponse =
  { pending: true; redirect?: { message?: string; url?: string } } | { pending: false; result: Json };

/** The account-based interface of a keyring. */
export type KeyringV2 = {
  type: KeyringType;
  capabilities: KeyringCapabilities;
  entropySource?: string;
  getAccounts(): Promise<KeyringAccount[]>;
  createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]>;
  deleteAccount(id: string): Promise<void>;
  exportAccount?(
    id: string,
    options?: { type: 'private-key'; encoding: PrivateKeyEncoding },
  ): Promise<{ type: 'private-key'; privateKey: string; encoding: PrivateKeyEncoding }>;
  submitRequest(request: KeyringRequest): Promise<KeyringResponse | Json>;
};

/** A signature that is about to be made by a keyring, whose keys may be on a device. */
export type DeviceSignature = {
  address: string;
  keyringType: string;
  kind: 'transaction' | 'message' | 'typed-data' | 'authorization';
  /** Stops waiting for the device. */
  interrupt(): void;
};

/** Wraps every signature. It can ask the user to prepare the device first, or refuse to sign. */
export type SigningGate = <Result>(signature: DeviceSignature, sign: () => Promise<Result>) => Promise<Result>;

/** Creates an empty keyring of one type. */
export type KeyringBuilder = { type: string; (): Keyring };

/** Creates the account-based interface of a keyring of one type. */
export type KeyringV2Builder = { type: string; (keyring: Keyring, metadata: KeyringMetadata): KeyringV2 };

/** The platform's cryptography that the keyrings use. */
export type KeyringCrypto = {
  randomBytes(length: number): Uint8Array;
  randomUuid(): string;
  deriveKeyPbkdf2(input: {
    password: string;
    salt: Uint8Array;
    iterations: number;
    hash: 'SHA-512';
    lengthBytes: number;
  }): Promise<Uint8Array>;
};

/** Selects one keyring: by id, by its index among those of its type, or as the first that matches a filter. */
export type KeyringSelector<Instance = Keyring> =
  | { id: string }
  | { type: string; index?: number }
  | { filter: (keyring: Instance, metadata: KeyringMetadata) => boolean };

export type SelectedKeyring<Instance = Keyring> = { keyring: Instance; metadata: KeyringMetadata };

export type KeyringControllerAccess = {
  keyrings: readonly SelectedKeyring[];
  addNewKeyring(type: string, options?: unknown): Promise<KeyringMetadata>;
};

export type AddKeyringRules = {
  /** Accept a phrase even if one of its keys was imported before. The account then belongs to the phrase. */
  mayCoverImportedKeys?: boolean;
};

export const AccountImportStrategy = { privateKey: 'privateKey' } as const;
export type AccountImportStrategy = (typeof AccountImportStrategy)[keyof typeof AccountImportStrategy];

/**
 * The operations for other parts of the app. Through the messenger, the `with` methods return `unknown`: name the
 * result's type in the call, or use the instance.
 */
export type KeyringControllerMethods = {
  isUnlocked(): boolean;
  submitPassword(password: string): Promise<void>;
  submitEncryptionKey(encryptionKey: string): Promise<void>;
  setLocked(): Promise<void>;
  verifyPassword(password: string): Promise<void>;
  changePassword(newPassword: string): Promise<void>;
  exportEncryptionKey(): Promise<string>;
  createNewVaultAndKeychain(password: string): Promise<void>;
  createNewVaultAndRestore(password: string, mnemonic: MnemonicBytes): Promise<void>;
  exportSeedPhrase(credentials: VaultCredentials, keyringId?: string): Promise<MnemonicBytes>;
  exportAccount(credentials: VaultCredentials, address: string): Promise<string>;
  getAccounts(): Promise<string[]>;
  persistAllKeyrings(): Promise<void>;
  withKeyring<Result>(
    selector: KeyringSelector,
    operation: (selected: SelectedKeyring) => Promise<Result>,
  ): Promise<Result>;
  withKeyringV2<Result>(
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<Result>,
  ): Promise<Result>;
  withKeyringUnsafe<Result>(
    selector: KeyringSelector,
    operation: (selected: SelectedKeyring) => Promise<Result>,
  ): Promise<Result>;
  withKeyringV2Unsafe<Result>(
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<Result>,
  ): Promise<Result>;
  withController<Result>(operation: (access: KeyringControllerAccess) => Promise<Result>): Promise<Result>;
  getKeyringsByType(type: string): Keyring[];
  getKeyringForAccount(address: string): Promise<Keyring>;
  addNewKeyring(type: string, options?: unknown, rules?: AddKeyringRules): Promise<KeyringMetadata>;
  importAccountWithStrategy(strategy: AccountImportStrategy, args: [privateKey: string]): Promise<string>;
  removeAccount(address: string): Promise<void>;
  signTransaction(
    transaction: TransactionSerializable,
    from: string,
    options?: Record<string, unknown>,
  ): Promise<SignedTransaction>;
  signEip7702Authorization(authorization: Eip7702AuthorizationToSign): Promise<string>;
  signMessage(message: MessageToSign): Promise<string>;
  signPersonalMessage(message: MessageToSign): Promise<string>;
  signTypedMessage(message: TypedMessageToSign, version: TypedMessageVersion): Promise<string>;
};

export type KeyringControllerActions =
  | ControllerGetStateAction<'KeyringController', KeyringControllerState>
  | ActionsOf<'KeyringController', KeyringControllerMethods>;

export type KeyringControllerEvents =
  | ControllerStateChangeEvent<'KeyringController', KeyringControllerState>
  | EventsOf<'KeyringController', { unlock: []; lock: []; accountRemoved: [address: string] }>;

export type KeyringControllerMessenger = Messenger<
  'KeyringController',
  KeyringControllerActions,
  KeyringControllerEvents
>;

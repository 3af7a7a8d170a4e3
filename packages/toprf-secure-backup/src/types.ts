/** Whose keys and secrets they are. Two connections of one group, such as a provider's phone and web clients, share them. */
export type KeyNetworkUser = { authConnectionId: string; groupedAuthConnectionId?: string; userId: string };

/** One for each node that answered, until its time in milliseconds. */
export type NodeAuthToken = { node: number; token: string; expiresAt: number };
export type NodeAuthTokens = NodeAuthToken[];

export type KeyNetworkSession = KeyNetworkUser & { nodeAuthTokens: NodeAuthTokens };

/** On secp256k1. `pk` is compressed, in hex. */
export type AuthKeyPair = { sk: Uint8Array; pk: string };

/** What follows from a password together with the key network. */
export type PasswordKeys = {
  /** Encrypts the secrets. */
  encKey: Uint8Array;
  /** Seals what leads back to the password before. */
  pwEncKey: Uint8Array;
  /** Signs for the secrets. Its public key names the password. */
  authKeyPair: AuthKeyPair;
};

/** A secret as it is told to be stored. */
export type SecretDataInput = { data: Uint8Array; dataType?: string; version?: string };
export type SecretDataItem = SecretDataInput & { itemId: string; createdAt: string; version: string };

export type KeyNetworkCrypto = {
  randomBytes(length: number): Uint8Array;
  encryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
  decryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
};
type AesGcmInput = { key: Uint8Array; iv: Uint8Array; data: Uint8Array; additionalData?: Uint8Array };

/** Makes guessing slow also for whoever has all key shares: 32 bytes from 32 bytes. */
export type KeyDeriver = (seed: Uint8Array, salt: Uint8Array) => Promise<Uint8Array>;

export type KeyNetworkEndpoints = {
  /** The address of each node, in the order of their numbers. */
  nodes: readonly string[];
  store: string;
};

/** Keys made for one network are nothing to another. */
export const Web3AuthNetwork = { Mainnet: 'mainnet', Testnet: 'testnet' } as const;
export type Web3AuthNetwork = (typeof Web3AuthNetwork)[keyof typeof Web3AuthNetwork];

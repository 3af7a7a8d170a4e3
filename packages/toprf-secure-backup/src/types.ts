/** The owner of keys and secrets. Connections of one group, such as a provider's phone and web clients, share them. */
export type KeyNetworkUser = { authConnectionId: string; groupedAuthConnectionId?: string; userId: string };

/** One token for each node that answered. `expiresAt` is in milliseconds. */
export type NodeAuthToken = { node: number; token: string; expiresAt: number };
export type NodeAuthTokens = NodeAuthToken[];

export type KeyNetworkSession = KeyNetworkUser & { nodeAuthTokens: NodeAuthTokens };

/** A key pair on secp256k1. `pk` is compressed, in hex. */
export type AuthKeyPair = { sk: Uint8Array; pk: string };

/** The keys that are derived from a password with the key network. */
export type PasswordKeys = {
  /** Encrypts the secrets. */
  encKey: Uint8Array;
  /** Encrypts the link to the previous password's key. */
  pwEncKey: Uint8Array;
  /** Signs requests about the secrets. Its public key identifies the password. */
  authKeyPair: AuthKeyPair;
};

/** A secret to store. */
export type SecretDataInput = { data: Uint8Array; dataType?: string; version?: string };
export type SecretDataItem = SecretDataInput & { itemId: string; createdAt: string; version: string };

export type KeyNetworkCrypto = {
  randomBytes(length: number): Uint8Array;
  encryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
  decryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
};
type AesGcmInput = { key: Uint8Array; iv: Uint8Array; data: Uint8Array; additionalData?: Uint8Array };

/** Derives 32 bytes from 32 bytes. It is slow, so that guessing the password stays hard even with all key shares. */
export type KeyDeriver = (seed: Uint8Array, salt: Uint8Array) => Promise<Uint8Array>;

export type KeyNetworkEndpoints = {
  /** The URL of each node, in the order of their numbers. */
  nodes: readonly string[];
  store: string;
};

/** The networks have separate keys: those of one do not work on the other. */
export const Web3AuthNetwork = { Mainnet: 'mainnet', Testnet: 'testnet' } as const;
export type Web3AuthNetwork = (typeof Web3AuthNetwork)[keyof typeof Web3AuthNetwork];

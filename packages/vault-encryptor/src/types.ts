/** How a password becomes a key. */
export type DerivationOptions = { algorithm: 'PBKDF2'; params: { iterations: number } };

/** What the encryptor needs of the platform's cryptography. */
export type EncryptorCrypto = {
  randomBytes(length: number): Uint8Array;
  deriveKeyPbkdf2(input: {
    password: string;
    salt: Uint8Array;
    iterations: number;
    hash: 'SHA-256';
    lengthBytes: number;
  }): Promise<Uint8Array>;
  encryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
  /** Throws an error named "DecryptionError" when the key is wrong or the data has been changed. */
  decryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
};

export type EncryptionKey = {
  readonly bytes: Uint8Array;
  readonly isExportable: boolean;
  /** How the key was derived. Every record written with it says so, or its password could not open it. */
  readonly derivationOptions: DerivationOptions;
};

/** Encrypted data. Binary members are base64. */
export type EncryptedRecord = {
  cipher: string;
  iv: string;
  /** The scheme that wrote the record. */
  lib: string;
  keyMetadata: DerivationOptions;
};

/** Encrypted data that a password opens. A vault text is its JSON. */
export type EncryptedVault = EncryptedRecord & { salt: string };

/** Turns a password into a key, and data into a text that only the password or the key opens. */
export type Encryptor = {
  encrypt(password: string, data: unknown): Promise<string>;
  /** Encrypts with a key at hand. The caller adds the salt from which the key was derived before it stores the record. */
  encryptWithKey(key: EncryptionKey, data: unknown): Promise<EncryptedRecord>;
  encryptWithDetail(password: string, data: unknown): Promise<{ vault: string; exportedKeyString: string }>;
  decrypt(password: string, vault: string): Promise<unknown>;
  decryptWithKey(key: EncryptionKey, record: EncryptedRecord): Promise<unknown>;
  decryptWithDetail(
    password: string,
    vault: string,
  ): Promise<{ vault: unknown; exportedKeyString: string; salt: string }>;
  keyFromPassword(
    password: string,
    salt: string,
    isExportable?: boolean,
    derivationOptions?: DerivationOptions,
  ): Promise<EncryptionKey>;
  /** Tells whether the vault was written with this encryptor's derivation options. */
  isVaultUpdated(vault: string): boolean;
  importKey(exportedKeyString: string): Promise<EncryptionKey>;
  exportKey(key: EncryptionKey): Promise<string>;
  generateSalt(): string;
};

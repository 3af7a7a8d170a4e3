export type DerivationOptions = { algorithm: 'PBKDF2'; params: { iterations: number } };

/** The cryptographic functions of the platform that the encryptor needs. */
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
  /**
   * How the key was derived. Every record that is encrypted with it stores these options, since the password alone
   * could not decrypt it.
   */
  readonly derivationOptions: DerivationOptions;
};

/** Encrypted data. Binary fields are base64. */
export type EncryptedRecord = {
  cipher: string;
  iv: string;
  /** The scheme that encrypted the record. */
  lib: string;
  keyMetadata: DerivationOptions;
};

/** Encrypted data that can be decrypted with a password. A vault string is its JSON. */
export type EncryptedVault = EncryptedRecord & { salt: string; checksum?: string };

/** Derives keys from passwords, and encrypts data that only the password or the key can decrypt. */
export type Encryptor = {
  encrypt(password: string, data: unknown): Promise<string>;
  /** Encrypts with an existing key. The caller must add the key's salt before it stores the record. */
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
  /** Whether the vault was encrypted with this encryptor's derivation options. */
  isVaultUpdated(vault: string): boolean;
  importKey(exportedKeyString: string): Promise<EncryptionKey>;
  exportKey(key: EncryptionKey): Promise<string>;
  generateSalt(): string;
};

import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';

export const SecretType = { Mnemonic: 'mnemonic', PrivateKey: 'privateKey' } as const;
export type SecretType = (typeof SecretType)[keyof typeof SecretType];

/** The kind of a backup item. The oldest items do not have one. */
export const EncAccountDataType = {
  PrimarySrp: 'primarySrp',
  ImportedSrp: 'importedSrp',
  ImportedPrivateKey: 'importedPrivateKey',
} as const;
export type EncAccountDataType = (typeof EncAccountDataType)[keyof typeof EncAccountDataType];

export const SeedlessOnboardingMigrationVersion = { V1: 1 } as const;

/** A secret that is known to be in the backup, identified by its hash. */
export type SocialBackupMetadata = { keyringId?: string; hash: string; type: string };

/** A secret that is both in the wallet and in the backup. */
export type BackedUpSecret = { keyringId?: string; data: Uint8Array; type: SecretType };

export type SeedlessOnboardingControllerState = {
  /** The encrypted keys of the backup. Set exactly while the wallet belongs to a social login. */
  vault?: string;
  socialBackupsMetadata: SocialBackupMetadata[];
  isSeedlessOnboardingUserAuthenticated: boolean;
  migrationVersion: number;
  authConnection?: string;
  authConnectionId?: string;
  groupedAuthConnectionId?: string;
  userId?: string;
  socialLoginEmail?: string;
  /** The vault's key, encrypted with a key that is derived from the password and the key network. */
  encryptedSeedlessEncryptionKey?: string;
  /** The key of the keyrings' vault, encrypted with a key in this vault. */
  encryptedKeyringEncryptionKey?: string;
  /** The result of the last check whether another device has changed the password. */
  passwordOutdatedCache?: { isExpiredPwd: boolean; timestamp: number };
  /** The public key for the password that this device knows. */
  authPubKey?: string;
};

/** The result of a social login. Its tokens must be stored encrypted, never in the state. */
export type AuthenticateParams = {
  idTokens: string[];
  /** The login provider. */
  authConnection: string;
  authConnectionId: string;
  groupedAuthConnectionId?: string;
  userId: string;
  socialLoginEmail?: string;
  refreshToken: string;
  revokeToken?: string;
  accessToken: string;
  metadataAccessToken: string;
  skipLock?: boolean;
};

/** Requests to the server that signs the tokens of the social login. */
export type SocialLoginCallbacks = {
  /** Throws an error named "RefreshTokenHttpError" with a `statusCode` if the server refuses. */
  refreshJWTToken(params: {
    connection: string;
    refreshToken: string;
  }): Promise<{ idTokens: string[]; accessToken: string; metadataAccessToken: string }>;
  renewRefreshToken(params: {
    connection: string;
    revokeToken: string;
  }): Promise<{ newRevokeToken?: string; newRefreshToken?: string }>;
  revokeRefreshToken(params: { connection: string; revokeToken: string }): Promise<void>;
};

/** A secret from the backup. */
export type FetchedSecret = {
  /** A phrase in the keyrings' byte format, or the bytes of a private key. */
  data: Uint8Array;
  type: SecretType;
  dataType?: EncAccountDataType;
  itemId?: string;
  createdAt?: string;
  storageVersion?: string;
};

export type SeedlessOnboardingControllerMethods = {
  /** Opens the session of a social login. `isNewUser`: there is no backup for it yet. */
  authenticate(params: AuthenticateParams): Promise<{ isNewUser: boolean }>;
  fetchMetadataAccessCreds(): Promise<{ metadataAccessToken: string }>;
  /** Also true if the expiry is unknown. `checkAccessTokenExpired` does the same. */
  checkMetadataAccessTokenExpired(): boolean;
  checkAccessTokenExpired(): boolean;
  /** The token for the social login's own server; undefined while the wallet is locked. */
  getAccessToken(): Promise<string | undefined>;
  refreshAuthTokens(): Promise<void>;
  rotateRefreshToken(): Promise<void>;
  revokePendingRefreshTokens(): Promise<void>;

  submitPassword(password: string): Promise<void>;
  verifyVaultPassword(password: string, options?: { skipLock?: boolean }): Promise<void>;
  setLocked(): Promise<void>;
  /** The key that decrypts the keyrings' vault without the password. */
  loadKeyringEncryptionKey(): Promise<string>;
  storeKeyringEncryptionKey(keyringEncryptionKey: string): Promise<void>;
  /**
   * Disconnects the wallet from the social login at once, and resolves when its tokens are deleted. The backup stays.
   */
  clearState(): Promise<void>;

  /** Backs up the phrase of a new wallet, and creates the vault. The controller is unlocked afterwards. */
  createToprfKeyAndBackupSeedPhrase(password: string, seedPhrase: Uint8Array, keyringId: string): Promise<void>;
  addNewSecretData(data: Uint8Array, dataType: EncAccountDataType, options?: { keyringId?: string }): Promise<void>;
  /** With a password, restores the wallet on a new device. The primary phrase comes first. */
  fetchAllSecretData(password?: string): Promise<FetchedSecret[]>;
  runMigrations(): Promise<boolean>;
  changePassword(newPassword: string, oldPassword: string): Promise<void>;
  /** Whether another device has changed the password. */
  checkIsPasswordOutdated(options?: {
    skipCache?: boolean;
    skipLock?: boolean;
    globalAuthPubKey?: string;
  }): Promise<boolean>;
  submitGlobalPassword(params: { globalPassword: string; maxKeyChainLength?: number }): Promise<void>;
  syncLatestGlobalPassword(params: { globalPassword: string }): Promise<void>;
  getSecretDataBackupState(data: Uint8Array, type: SecretType): SocialBackupMetadata | undefined;
  updateBackupMetadataState(secrets: BackedUpSecret | BackedUpSecret[]): void;
};

export type SeedlessOnboardingControllerActions =
  | ControllerGetStateAction<'SeedlessOnboardingController', SeedlessOnboardingControllerState>
  | ActionsOf<'SeedlessOnboardingController', SeedlessOnboardingControllerMethods>;
export type SeedlessOnboardingControllerEvents = ControllerStateChangeEvent<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerState
>;
export type SeedlessOnboardingControllerMessenger = Messenger<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerActions,
  SeedlessOnboardingControllerEvents
>;

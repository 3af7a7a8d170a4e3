import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';

export const SecretType = { Mnemonic: 'mnemonic', PrivateKey: 'privateKey' } as const;
export type SecretType = (typeof SecretType)[keyof typeof SecretType];

/** What an item of the backup is. The oldest items do not say. */
export const EncAccountDataType = {
  PrimarySrp: 'primarySrp',
  ImportedSrp: 'importedSrp',
  ImportedPrivateKey: 'importedPrivateKey',
} as const;
export type EncAccountDataType = (typeof EncAccountDataType)[keyof typeof EncAccountDataType];

export const SeedlessOnboardingMigrationVersion = { V1: 1 } as const;

/** A secret that is known to be in the social-login backup, told by its digest. */
export type SocialBackupMetadata = { keyringId?: string; hash: string; type: string };

/** A secret that lies both in the wallet and in the backup. */
export type BackedUpSecret = { keyringId?: string; data: Uint8Array; type: SecretType };

export type SeedlessOnboardingControllerState = {
  /** The encrypted keys of the backup. It is there exactly when the wallet belongs to a social login. */
  vault?: string;
  socialBackupsMetadata: SocialBackupMetadata[];
  isSeedlessOnboardingUserAuthenticated: boolean;
  migrationVersion: number;
  authConnection?: string;
  authConnectionId?: string;
  groupedAuthConnectionId?: string;
  userId?: string;
  socialLoginEmail?: string;
  /** The vault's key, sealed under one that follows from the password and the key network. */
  encryptedSeedlessEncryptionKey?: string;
  /** The key of the keyrings' vault, sealed under one of this vault. */
  encryptedKeyringEncryptionKey?: string;
  /** What the last look for a password changed on another device has found. */
  passwordOutdatedCache?: { isExpiredPwd: boolean; timestamp: number };
  /** Belongs to the password that this device holds. */
  authPubKey?: string;
};

/** What a login brings. The tokens go into encrypted storage, never into the state. */
export type AuthenticateParams = {
  idTokens: string[];
  /** The provider. */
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

/** Calls to the server that has signed the tokens of the social login. */
export type SocialLoginCallbacks = {
  /** Fails with an error named "RefreshTokenHttpError" that has a `statusCode` when the server refuses. */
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

/** A secret out of the backup. */
export type FetchedSecret = {
  /** A phrase in the keyrings' byte form, or a private key's own bytes. */
  data: Uint8Array;
  type: SecretType;
  dataType?: EncAccountDataType;
  itemId?: string;
  createdAt?: string;
  storageVersion?: string;
};

export type SeedlessOnboardingControllerMethods = {
  /** Opens the session of a social login. `isNewUser`: nothing is backed up for it yet. */
  authenticate(params: AuthenticateParams): Promise<{ isNewUser: boolean }>;
  fetchMetadataAccessCreds(): Promise<{ metadataAccessToken: string }>;
  /** True also when it cannot be told. The same holds for the next. */
  checkMetadataAccessTokenExpired(): boolean;
  checkAccessTokenExpired(): boolean;
  /** The token for the social login's own server; there is none while the wallet is locked. */
  getAccessToken(): Promise<string | undefined>;
  refreshAuthTokens(): Promise<void>;
  rotateRefreshToken(): Promise<void>;
  revokePendingRefreshTokens(): Promise<void>;

  submitPassword(password: string): Promise<void>;
  verifyVaultPassword(password: string, options?: { skipLock?: boolean }): Promise<void>;
  setLocked(): Promise<void>;
  /** The key that opens the keyrings' vault without its password. */
  loadKeyringEncryptionKey(): Promise<string>;
  storeKeyringEncryptionKey(keyringEncryptionKey: string): Promise<void>;
  /** Ends the wallet's tie to the social login, at once; resolves when its tokens are erased. The backup stays. */
  clearState(): Promise<void>;

  /** Backs up the phrase of a new wallet. The controller is then unlocked, with a vault. */
  createToprfKeyAndBackupSeedPhrase(password: string, seedPhrase: Uint8Array, keyringId: string): Promise<void>;
  addNewSecretData(data: Uint8Array, dataType: EncAccountDataType, options?: { keyringId?: string }): Promise<void>;
  /** With a password: gets the wallet back on a new device. The primary phrase comes first. */
  fetchAllSecretData(password?: string): Promise<FetchedSecret[]>;
  runMigrations(): Promise<boolean>;
  changePassword(newPassword: string, oldPassword: string): Promise<void>;
  /** Whether another device has changed it. */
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

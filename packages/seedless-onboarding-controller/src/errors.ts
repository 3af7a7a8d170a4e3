import { isToprfError, ToprfError } from '@nembra/toprf-secure-backup';

/** Callers recognise this controller's errors by the name in the message. */
export const SeedlessOnboardingControllerErrorMessage = {
  AuthenticationError: 'SeedlessOnboardingController - Authentication error',
  NotAuthenticated: 'SeedlessOnboardingController - No social login is open',
  InvalidMetadataAccessToken: 'SeedlessOnboardingController - Invalid metadata access token',
  InvalidRefreshToken: 'SeedlessOnboardingController - Invalid refresh token',
  FailedToRefreshJWTTokens: 'SeedlessOnboardingController - Failed to refresh the tokens',
  VaultLocked: 'SeedlessOnboardingController - The vault is locked',
  VaultError: 'SeedlessOnboardingController - There is no vault',
  VaultDataError: 'SeedlessOnboardingController - The vault does not hold what it should',
  ExpiredCredentials: 'SeedlessOnboardingController - The key belongs to an older vault',
  MissingCredentials: 'SeedlessOnboardingController - The key of the vault is missing',
  InvalidAccessToken: 'SeedlessOnboardingController - Invalid access token',
  InvalidRevokeToken: 'SeedlessOnboardingController - Invalid revoke token',
  InvalidEmptyPassword: 'SeedlessOnboardingController - The password is empty',
  MissingKeyringEncryptionKey: 'SeedlessOnboardingController - No key of the keyrings is kept',
  IncorrectPassword: 'SeedlessOnboardingController - Incorrect password',
  TooManyAttempts: 'SeedlessOnboardingController - Too many wrong passwords',
  CouldNotRecoverPassword: 'SeedlessOnboardingController - The keys could not be recovered',
  OutdatedPassword: 'SeedlessOnboardingController - The password was changed on another device',
  FailedToFetchAuthPubKey: 'SeedlessOnboardingController - Failed to fetch the latest key',
  MaxKeyChainLengthExceeded: 'SeedlessOnboardingController - The password was changed too often to follow',
  FailedToSyncPassword: 'SeedlessOnboardingController - The password could not be brought up to date',
  FailedToPersistOprfKey: 'SeedlessOnboardingController - Failed to store the key shares',
  FailedToEncryptAndStoreSecretData: 'SeedlessOnboardingController - Failed to back up a secret',
  FailedToFetchSecretMetadata: 'SeedlessOnboardingController - Failed to fetch the backup',
  NoSecretDataFound: 'SeedlessOnboardingController - The backup is empty',
  InvalidPrimarySecretDataType: 'SeedlessOnboardingController - The backup holds no primary recovery phrase',
  MissingKeyringId: 'SeedlessOnboardingController - A recovery phrase needs the id of its keyring',
  PrimarySrpCannotBeAddedViaAddNewSecretData:
    'SeedlessOnboardingController - The primary recovery phrase is backed up when the wallet is created',
  FailedToChangePassword: 'SeedlessOnboardingController - Failed to change the password',
} as const;
export type SeedlessOnboardingControllerErrorMessage =
  (typeof SeedlessOnboardingControllerErrorMessage)[keyof typeof SeedlessOnboardingControllerErrorMessage];

export class SeedlessOnboardingError extends Error {
  override readonly name: string = 'SeedlessOnboardingError';
}

/** The keys could not be recovered with the password. */
export class RecoveryError extends SeedlessOnboardingError {
  override readonly name = 'RecoveryError';

  constructor(
    message: string,
    /** How long the key network refuses further attempts. */
    readonly waitSeconds: number | undefined,
    options: ErrorOptions,
  ) {
    super(message, options);
  }

  static getInstance(error: unknown): RecoveryError {
    const { IncorrectPassword, TooManyAttempts, CouldNotRecoverPassword } = SeedlessOnboardingControllerErrorMessage;
    const message = (() => {
      if (isToprfError(error, 'wrong-password')) return IncorrectPassword;
      return isToprfError(error, 'too-many-attempts') ? TooManyAttempts : CouldNotRecoverPassword;
    })();
    return new RecoveryError(message, error instanceof ToprfError ? error.waitSeconds : undefined, { cause: error });
  }
}

/** This device could not adopt a password that was changed on another one. */
export class PasswordSyncError extends SeedlessOnboardingError {
  override readonly name = 'PasswordSyncError';

  static getInstance(error: unknown): PasswordSyncError {
    return new PasswordSyncError(SeedlessOnboardingControllerErrorMessage.FailedToSyncPassword, { cause: error });
  }
}

export class InvalidPrimarySecretDataTypeError extends SeedlessOnboardingError {
  override readonly name = 'InvalidPrimarySecretDataTypeError';

  static fromSecretMetadata(
    records: readonly { type: string; dataType?: string }[],
  ): InvalidPrimarySecretDataTypeError {
    const { InvalidPrimarySecretDataType } = SeedlessOnboardingControllerErrorMessage;
    const found = records.map(({ type, dataType = 'none' }) => `${type}/${dataType}`).join(', ');
    return new InvalidPrimarySecretDataTypeError(`${InvalidPrimarySecretDataType}: ${found}`);
  }
}

/** Whether the key network could not be reached. The password may still be right. */
export function isUnreachableError(error: unknown): boolean {
  for (let cause = error; cause instanceof Error; cause = cause.cause) {
    if (isToprfError(cause, 'unreachable') || cause.message.endsWith(UNREACHABLE_SERVER)) return true;
  }
  return false;
}

const UNREACHABLE_SERVER = SeedlessOnboardingControllerErrorMessage.FailedToRefreshJWTTokens;

/** Whether the user has to sign in with the provider again. */
export function isLoginEndedError(error: unknown): boolean {
  const { InvalidRefreshToken, AuthenticationError, NotAuthenticated } = SeedlessOnboardingControllerErrorMessage;
  const texts = [InvalidRefreshToken, AuthenticationError, NotAuthenticated];
  // A network failure is not a refusal.
  if (isUnreachableError(error)) return false;
  for (let cause = error; cause instanceof Error; cause = cause.cause) {
    const { message } = cause;
    if (texts.some((text) => message.endsWith(text))) return true;
  }
  return false;
}

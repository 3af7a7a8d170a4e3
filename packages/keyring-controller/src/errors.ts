export type KeyringControllerErrorCode =
  | 'locked'
  | 'no-vault'
  | 'invalid-vault'
  | 'empty-password'
  | 'keyring-not-found'
  | 'account-not-found'
  | 'duplicate-account'
  | 'unknown-keyring-type'
  | 'unsupported-method'
  | 'invalid-private-key'
  | 'invalid-phrase'
  | 'invalid-request';

/** Texts that screens look for. */
export const KeyringControllerErrorMessage = {
  NoPreviousVault: 'Cannot unlock without a previous vault.',
  DuplicatedAccount: 'KeyringController - The account you are trying to import is a duplicate',
} as const;

/** A refusal of the keyring controller or of one of its keyrings. It never quotes a phrase, a key or a password. */
export class KeyringControllerError extends Error {
  override readonly name = 'KeyringControllerError';

  constructor(
    message: string,
    readonly code: KeyringControllerErrorCode,
  ) {
    super(message);
  }
}

export function walletLocked(): KeyringControllerError {
  return new KeyringControllerError('The wallet is locked', 'locked');
}

/** Tells that no keyring answers to the selector, apart from whatever an operation on a keyring may throw. */
export function isKeyringNotFoundError(error: unknown): boolean {
  return error instanceof KeyringControllerError && error.code === 'keyring-not-found';
}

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

/** Screens compare these texts. */
export const KeyringControllerErrorMessage = {
  NoPreviousVault: 'Cannot unlock without a previous vault.',
  DuplicatedAccount: 'KeyringController - The account you are trying to import is a duplicate',
} as const;

/** Thrown by the keyring controller and its keyrings. It never contains a phrase, a key or a password. */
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

/** Whether no keyring matched the selector, as opposed to an error from the operation itself. */
export function isKeyringNotFoundError(error: unknown): boolean {
  return error instanceof KeyringControllerError && error.code === 'keyring-not-found';
}

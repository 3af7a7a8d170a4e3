/**
 * How the user must authenticate before the device releases a secret. 'biometrics' accepts any enrolled finger or face,
 * even one that was added later.
 */
export type SecretRelease = 'none' | 'biometrics' | 'passcode' | 'biometrics-or-passcode';

export type ReleasePrompt = {
  title: string;
  description?: string;
  cancelLabel?: string;
};

export type SecureStorage = {
  /** Reads a secret, or undefined if none is stored under this key. The device may ask the user first. */
  read(key: string, prompt?: ReleasePrompt): Promise<string | undefined>;
  /**
   * Stores a secret, which must not be empty. The device may ask the user here too, so the prompt must fit both reading
   * and writing.
   */
  write(key: string, secret: string, protection?: { release: SecretRelease; prompt?: ReleasePrompt }): Promise<void>;
  /** Tells whether a secret is stored, without asking the user. */
  has(key: string): Promise<boolean>;
  remove(key: string): Promise<void>;
  /** The kinds of release that this device currently supports. 'none' is always included. */
  getSupportedReleases(): Promise<SecretRelease[]>;
};

/**
 * - cancelled: the user closed the prompt
 * - locked: the device refuses for a while, for example after too many wrong attempts
 * - unsupported: the device cannot enforce the requested release
 * - invalidated: the device has destroyed the key, for example because its screen lock was removed; store the secret
 * again
 * - failed: the storage itself failed; whether the secret exists is unknown
 */
export type SecureStorageErrorCode = 'cancelled' | 'locked' | 'unsupported' | 'invalidated' | 'failed';

export class SecureStorageError extends Error {
  override readonly name = 'SecureStorageError';

  constructor(
    message: string,
    readonly code: SecureStorageErrorCode,
  ) {
    super(message);
  }
}

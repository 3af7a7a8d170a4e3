/**
 * What the device asks of its owner before it hands out a secret. 'biometrics' is any finger or face that the device
 * knows at that moment, also one that was enrolled later.
 */
export type SecretRelease = 'none' | 'biometrics' | 'passcode' | 'biometrics-or-passcode';

export type ReleasePrompt = {
  title: string;
  description?: string;
  cancelLabel?: string;
};

export type SecureStorage = {
  /** The secret, or undefined when nothing is stored under this key. The owner may be asked first. */
  read(key: string, prompt?: ReleasePrompt): Promise<string | undefined>;
  /** Stores a secret that is not empty. The device may ask its owner here too, so the prompt's words belong to both. */
  write(key: string, secret: string, protection?: { release: SecretRelease; prompt?: ReleasePrompt }): Promise<void>;
  /** Tells whether something is stored, without asking the owner. */
  has(key: string): Promise<boolean>;
  remove(key: string): Promise<void>;
  /** The kinds of release that this device can enforce now; 'none' is always among them. */
  getSupportedReleases(): Promise<SecretRelease[]>;
};

/**
 * - cancelled: the owner closed the prompt
 * - locked: the device refuses for now, as after too many wrong attempts
 * - unsupported: the device cannot enforce the asked release
 * - invalidated: the device has destroyed the key, as when its lock is taken away; the secret has to be stored anew
 * - failed: the storage itself did not work; nothing is known about the secret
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

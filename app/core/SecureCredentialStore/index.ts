import { AuthenticationType, UNLOCK_WALLET_ERROR_MESSAGES } from '~/constants/authentication';
import { strings } from '~/locales/i18n';
import { type BiometricKind, biometrics } from '~/platform/biometrics';
import {
  type SecretRelease,
  SecureStorageError,
  type SecureStorageErrorCode,
  secureStorage,
} from '~/platform/secure-storage';

const PASSWORD_KEY = 'wallet-password';
const TYPE_KEY = 'wallet-password-type';

const RELEASES: Record<AuthenticationType, SecretRelease> = {
  [AuthenticationType.BIOMETRIC]: 'biometrics',
  [AuthenticationType.PASSCODE]: 'passcode',
  [AuthenticationType.DEVICE_AUTHENTICATION]: 'biometrics-or-passcode',
  [AuthenticationType.REMEMBER_ME]: 'none',
  [AuthenticationType.PASSWORD]: 'none',
  [AuthenticationType.UNKNOWN]: 'none',
};

/** The phone did not release a secret, or did not take it. The message is one that the login screen knows. */
export class SecureCredentialError extends Error {
  override readonly name = 'SecureCredentialError';

  constructor(
    message: string,
    readonly code: SecureStorageErrorCode,
  ) {
    super(message);
  }
}

/** Keeps the one wallet password in the phone's secure storage. */
export const SecureCredentialStore = {
  /** The kind of biometry that is set up on the phone. */
  async getSupportedBiometryType(): Promise<BiometricKind | undefined> {
    const { kinds, isEnrolled } = await biometrics.getStatus();
    return isEnrolled ? kinds[0] : undefined;
  },

  /** The stored password. The phone asks its owner first where the type says so. */
  async getGenericPassword(): Promise<{ password: string } | undefined> {
    try {
      const password = await attempt(() => secureStorage.read(PASSWORD_KEY, getPrompt()));
      return password === undefined ? undefined : { password };
    } catch (error) {
      // As after a new fingerprint: what the phone has destroyed, nobody can read again.
      if (!(error instanceof SecureCredentialError) || error.code !== 'invalidated') throw error;
      await SecureCredentialStore.resetGenericPassword();
      return undefined;
    }
  },

  /** The type under which a password is stored; nothing when there is none. Asks nobody. */
  async getStoredType(): Promise<AuthenticationType | undefined> {
    if (!(await attempt(() => secureStorage.has(PASSWORD_KEY)))) return undefined;
    const type = await attempt(() => secureStorage.read(TYPE_KEY));
    return Object.values(AuthenticationType).find((known) => known === type) ?? AuthenticationType.PASSWORD;
  },

  async setGenericPassword(password: string, type: AuthenticationType): Promise<void> {
    const previousType = await SecureCredentialStore.getStoredType();
    // Ended half-way, this must not leave a password that is meant to be typed under a type that opens by itself.
    await attempt(() => secureStorage.remove(TYPE_KEY));
    const protection = { release: RELEASES[type], prompt: getPrompt() };
    try {
      await attempt(() => secureStorage.write(PASSWORD_KEY, password, protection));
    } catch (error) {
      // The old password is still there, under its old protection.
      if (previousType) await attempt(() => secureStorage.write(TYPE_KEY, previousType)).catch(() => undefined);
      throw error;
    }
    await attempt(() => secureStorage.write(TYPE_KEY, type));
  },

  async resetGenericPassword(): Promise<void> {
    await attempt(() => secureStorage.remove(PASSWORD_KEY));
    await attempt(() => secureStorage.remove(TYPE_KEY));
  },
};

const MESSAGES: Partial<Record<SecureStorageErrorCode, string>> = {
  cancelled: UNLOCK_WALLET_ERROR_MESSAGES.ANDROID_PIN_DENIED,
  locked: `Too many attempts, ${UNLOCK_WALLET_ERROR_MESSAGES.ANDROID_BIOMETRIC_LOCKOUT}`,
  unsupported: UNLOCK_WALLET_ERROR_MESSAGES.PASSCODE_NOT_SET,
};

async function attempt<Result>(action: () => Promise<Result>): Promise<Result> {
  try {
    return await action();
  } catch (error) {
    if (!(error instanceof SecureStorageError)) throw error;
    throw new SecureCredentialError(MESSAGES[error.code] ?? error.message, error.code);
  }
}

function getPrompt() {
  return { title: strings('login.unlock_prompt_title'), cancelLabel: strings('login.unlock_prompt_cancel') };
}

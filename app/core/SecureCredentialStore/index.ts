import { Mutex } from '@nembra/controller-host';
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

/**
 * A password that the user types at every unlock is not stored: together with the vault file it would open the locked
 * wallet.
 */
const RELEASES: Partial<Record<AuthenticationType, SecretRelease>> = {
  [AuthenticationType.BIOMETRIC]: 'biometrics',
  [AuthenticationType.PASSCODE]: 'passcode',
  [AuthenticationType.DEVICE_AUTHENTICATION]: 'biometrics-or-passcode',
  [AuthenticationType.REMEMBER_ME]: 'none',
};

// A password without a type is erased. Every write removes the type for a moment, so no other call may run then.
const turns = new Mutex();

/** Thrown when the phone did not release or store a secret. The login screen recognises the message. */
class SecureCredentialError extends Error {
  override readonly name = 'SecureCredentialError';

  constructor(
    message: string,
    readonly code: SecureStorageErrorCode,
  ) {
    super(message);
  }
}

/** Stores the wallet's password in the phone's secure storage. */
export const SecureCredentialStore = {
  /** Returns the kind of biometry that is set up on the phone. */
  async getSupportedBiometryType(): Promise<BiometricKind | undefined> {
    const { kinds, isEnrolled } = await biometrics.getStatus();
    return isEnrolled ? kinds[0] : undefined;
  },

  /** Returns the stored password. The phone first authenticates its owner if the type requires it. */
  async getGenericPassword(): Promise<{ password: string } | undefined> {
    if (!(await SecureCredentialStore.getStoredType())) return undefined;
    try {
      const password = await attempt(() => secureStorage.read(PASSWORD_KEY, getPrompt()));
      return password === undefined ? undefined : { password };
    } catch (error) {
      // The phone has destroyed the secret for good, for example after its screen lock was removed.
      if (!(error instanceof SecureCredentialError) || error.code !== 'invalidated') throw error;
      await SecureCredentialStore.resetGenericPassword();
      return undefined;
    }
  },

  /** Returns the type of the stored password, or undefined if there is none. Shows no prompt. */
  getStoredType(): Promise<AuthenticationType | undefined> {
    return turns.run(checkStoredType);
  },

  /** Stores the password. For a type that is never stored, erases the existing one. */
  setGenericPassword(password: string, type: AuthenticationType): Promise<void> {
    const release = RELEASES[type];
    return turns.run(() => (release ? write(password, type, release) : erase()));
  },

  resetGenericPassword(): Promise<void> {
    return turns.run(erase);
  },

  /** Erases a password that opens the wallet without a prompt, but keeps its type for `wasRemembered`. */
  forgetRememberedPassword(): Promise<void> {
    return turns.run(async () => {
      if ((await readType()) === AuthenticationType.REMEMBER_ME)
        await attempt(() => secureStorage.remove(PASSWORD_KEY));
    });
  },

  /** Whether "remember me" was the last choice, even if its password was erased since. */
  async wasRemembered(): Promise<boolean> {
    return (await turns.run(readType)) === AuthenticationType.REMEMBER_ME;
  },
};

async function checkStoredType(): Promise<AuthenticationType | undefined> {
  if (!(await attempt(() => secureStorage.has(PASSWORD_KEY)))) return undefined;
  const type = await readType();
  if (type && RELEASES[type]) return type;
  // An earlier version or a killed write has left this password, which no unlock can use.
  await erase();
  return undefined;
}

async function readType(): Promise<AuthenticationType | undefined> {
  const type = await attempt(() => secureStorage.read(TYPE_KEY));
  return Object.values(AuthenticationType).find((known) => known === type);
}

async function write(password: string, type: AuthenticationType, release: SecretRelease): Promise<void> {
  const previousType = await checkStoredType();
  // The type is removed first: a write that is killed half-way must not leave a password under a type with weaker
  // protection.
  await attempt(() => secureStorage.remove(TYPE_KEY));
  try {
    await attempt(() => secureStorage.write(PASSWORD_KEY, password, { release, prompt: getPrompt() }));
  } catch (error) {
    // The old password is still stored with its old protection, so its type is restored.
    if (previousType) await attempt(() => secureStorage.write(TYPE_KEY, previousType)).catch(() => undefined);
    throw error;
  }
  await attempt(() => secureStorage.write(TYPE_KEY, type));
}

async function erase(): Promise<void> {
  await attempt(() => secureStorage.remove(PASSWORD_KEY));
  await attempt(() => secureStorage.remove(TYPE_KEY));
}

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

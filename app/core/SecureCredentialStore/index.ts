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

/** A password that is typed at every unlock is not stored: with the vault file it would open the locked wallet. */
const RELEASES: Partial<Record<AuthenticationType, SecretRelease>> = {
  [AuthenticationType.BIOMETRIC]: 'biometrics',
  [AuthenticationType.PASSCODE]: 'passcode',
  [AuthenticationType.DEVICE_AUTHENTICATION]: 'biometrics-or-passcode',
  [AuthenticationType.REMEMBER_ME]: 'none',
};

// A password without its type is erased, and for a moment of every write it has none.
const turns = new Mutex();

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
    if (!(await SecureCredentialStore.getStoredType())) return undefined;
    try {
      const password = await attempt(() => secureStorage.read(PASSWORD_KEY, getPrompt()));
      return password === undefined ? undefined : { password };
    } catch (error) {
      // As after the phone's lock was taken away: what the phone has destroyed, nobody can read again.
      if (!(error instanceof SecureCredentialError) || error.code !== 'invalidated') throw error;
      await SecureCredentialStore.resetGenericPassword();
      return undefined;
    }
  },

  /** The type under which a password is stored; nothing when there is none. Asks nobody. */
  getStoredType(): Promise<AuthenticationType | undefined> {
    return turns.run(checkStoredType);
  },

  /** For a type that releases no password, erases the one that is there. */
  setGenericPassword(password: string, type: AuthenticationType): Promise<void> {
    const release = RELEASES[type];
    return turns.run(() => (release ? write(password, type, release) : erase()));
  },

  resetGenericPassword(): Promise<void> {
    return turns.run(erase);
  },

  /** Erases a password that opens the wallet by itself, and keeps only that it was so. */
  forgetRememberedPassword(): Promise<void> {
    return turns.run(async () => {
      if ((await readType()) === AuthenticationType.REMEMBER_ME)
        await attempt(() => secureStorage.remove(PASSWORD_KEY));
    });
  },

  /** Whether "remember me" was the last choice, also when its password has been forgotten since. */
  async wasRemembered(): Promise<boolean> {
    return (await turns.run(readType)) === AuthenticationType.REMEMBER_ME;
  },
};

async function checkStoredType(): Promise<AuthenticationType | undefined> {
  if (!(await attempt(() => secureStorage.has(PASSWORD_KEY)))) return undefined;
  const type = await readType();
  if (type && RELEASES[type]) return type;
  // Left by an earlier version, or by a write that was killed. Nothing unlocks with it.
  await erase();
  return undefined;
}

async function readType(): Promise<AuthenticationType | undefined> {
  const type = await attempt(() => secureStorage.read(TYPE_KEY));
  return Object.values(AuthenticationType).find((known) => known === type);
}

async function write(password: string, type: AuthenticationType, release: SecretRelease): Promise<void> {
  const previousType = await checkStoredType();
  // Ended half-way, this must not leave a password under a type that asks less of the owner than was meant.
  await attempt(() => secureStorage.remove(TYPE_KEY));
  try {
    await attempt(() => secureStorage.write(PASSWORD_KEY, password, { release, prompt: getPrompt() }));
  } catch (error) {
    // The old password is still there, under its old protection.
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

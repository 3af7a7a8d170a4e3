import * as Keychain from 'react-native-keychain';
import { whilePhoneAsks } from '~/platform/phone-question';
import { type ReleasePrompt, type SecretRelease, type SecureStorage, SecureStorageError } from './types';

export {
  type ReleasePrompt,
  type SecretRelease,
  type SecureStorage,
  SecureStorageError,
  type SecureStorageErrorCode,
} from './types';

// On Android the library treats "current set" as "any": its keys remain valid after a new fingerprint is enrolled.
const ACCESS_CONTROL = {
  biometrics: Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  passcode: Keychain.ACCESS_CONTROL.DEVICE_PASSCODE,
  'biometrics-or-passcode': Keychain.ACCESS_CONTROL.BIOMETRY_ANY_OR_DEVICE_PASSCODE,
} as const;

export const secureStorage: SecureStorage = {
  async read(key, prompt) {
    const isGuarded = await hasEntry(guarded(key));
    // An interrupted write may have left an unguarded entry.
    if (isGuarded) await removeEntry(key);
    const options = { service: isGuarded ? guarded(key) : key, authenticationPrompt: toNativePrompt(prompt) };
    const read = () => attempt(() => Keychain.getGenericPassword(options));
    // Up to Android 10, the passcode prompt moves the app to the background.
    const found = await (isGuarded ? whilePhoneAsks(read) : read());
    return found ? found.password : undefined;
  },

  async write(key, secret, { release, prompt } = { release: 'none' }) {
    if (secret === '') throw new SecureStorageError('An empty secret cannot be stored', 'failed');
    if (!(await this.getSupportedReleases()).includes(release)) {
      throw new SecureStorageError(`This device cannot release a secret by ${release}`, 'unsupported');
    }
    const [service, other] = release === 'none' ? [key, guarded(key)] : [guarded(key), key];
    const options = { service, authenticationPrompt: toNativePrompt(prompt), ...protectionFor(release) };
    const set = () => attempt(() => Keychain.setGenericPassword('secret', secret, options));
    const store = () => (release === 'none' ? set() : whilePhoneAsks(set));
    try {
      await store();
    } catch (error) {
      if (!(error instanceof SecureStorageError) || error.code !== 'invalidated') throw error;
      // Remove the entry: its secret is lost, and the invalid key would make every later write fail.
      await removeEntry(service);
      await store();
    }
    await removeEntry(other);
  },

  has: async (key) => (await hasEntry(guarded(key))) || hasEntry(key),

  async remove(key) {
    await removeEntry(key);
    await removeEntry(guarded(key));
  },

  getSupportedReleases: () =>
    attempt(async () => {
      const [biometry, hasPasscode] = await Promise.all([
        Keychain.getSupportedBiometryType(),
        Keychain.isPasscodeAuthAvailable(),
      ]);
      const releases: SecretRelease[] = ['none'];
      if (biometry) releases.push('biometrics');
      if (hasPasscode) releases.push('passcode', 'biometrics-or-passcode');
      return releases;
    }),
};

// Guarded secrets are stored in a separate entry. If an entry's protection changed, the library would destroy its key
// before asking the user, who would lose the old secret by cancelling.
const guarded = (key: string) => `${key}.guarded`;

const hasEntry = (service: string) => attempt(() => Keychain.hasGenericPassword({ service }));
const removeEntry = (service: string) => attempt(() => Keychain.resetGenericPassword({ service }));

// Set the storage explicitly. By default, the library uses an unprotected storage if the phone has no screen lock, and
// may use one that is limited to 245 bytes.
function protectionFor(release: SecretRelease): Keychain.SetOptions {
  return release === 'none'
    ? { storage: Keychain.STORAGE_TYPE.AES_GCM_NO_AUTH }
    : { storage: Keychain.STORAGE_TYPE.AES_GCM, accessControl: ACCESS_CONTROL[release] };
}

function toNativePrompt(prompt: ReleasePrompt | undefined): Keychain.AuthenticationPrompt | undefined {
  return prompt && { title: prompt.title, description: prompt.description, cancel: prompt.cancelLabel };
}

async function attempt<T>(action: () => Promise<T>): Promise<T> {
  try {
    return await action();
  } catch (error) {
    const nativeCode = String((error as { code?: unknown } | null)?.code ?? 'no code');
    throw new SecureStorageError(`Secure storage did not do it: ${nativeCode}`, toErrorCode(nativeCode));
  }
}

function toErrorCode(nativeCode: string): SecureStorageError['code'] {
  switch (nativeCode) {
    case Keychain.ERROR_CODE.AUTH_CANCELED:
    case Keychain.ERROR_CODE.BIOMETRIC_TIMEOUT:
      return 'cancelled';
    case Keychain.ERROR_CODE.BIOMETRIC_LOCKOUT:
    case Keychain.ERROR_CODE.BIOMETRIC_LOCKOUT_PERMANENT:
    case Keychain.ERROR_CODE.BIOMETRIC_TEMPORARILY_UNAVAILABLE:
    case Keychain.ERROR_CODE.AUTH_INTERACTION_NOT_ALLOWED:
      return 'locked';
    case Keychain.ERROR_CODE.PASSCODE_NOT_SET:
    case Keychain.ERROR_CODE.BIOMETRIC_NOT_ENROLLED:
    case Keychain.ERROR_CODE.BIOMETRIC_UNAVAILABLE:
      return 'unsupported';
    case Keychain.ERROR_CODE.AUTH_INVALIDATED:
      return 'invalidated';
    default:
      return 'failed';
  }
}

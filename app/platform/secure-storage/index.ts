import * as Keychain from 'react-native-keychain';
import { type ReleasePrompt, type SecretRelease, type SecureStorage, SecureStorageError } from './types';

export * from './types';

const ACCESS_CONTROL = {
  biometrics: Keychain.ACCESS_CONTROL.BIOMETRY_CURRENT_SET,
  passcode: Keychain.ACCESS_CONTROL.DEVICE_PASSCODE,
  'biometrics-or-passcode': Keychain.ACCESS_CONTROL.BIOMETRY_CURRENT_SET_OR_DEVICE_PASSCODE,
} as const;

export const secureStorage: SecureStorage = {
  async read(key, prompt) {
    const found = await attempt(() =>
      Keychain.getGenericPassword({ service: key, authenticationPrompt: toNativePrompt(prompt) }),
    );
    return found ? found.password : undefined;
  },

  async write(key, secret, { release, prompt } = { release: 'none' }) {
    if (secret === '') throw new SecureStorageError('An empty secret cannot be stored', 'failed');
    if (!(await this.getSupportedReleases()).includes(release)) {
      throw new SecureStorageError(`This device cannot release a secret by ${release}`, 'unsupported');
    }
    const options = { service: key, authenticationPrompt: toNativePrompt(prompt), ...protectionFor(release) };
    const store = () => attempt(() => Keychain.setGenericPassword('secret', secret, options));
    try {
      await store();
    } catch (error) {
      if (!(error instanceof SecureStorageError) || error.code !== 'invalidated') throw error;
      // The dead key would refuse every later write as well; what it protected is lost already.
      await this.remove(key);
      await store();
    }
  },

  has: (key) => attempt(() => Keychain.hasGenericPassword({ service: key })),

  async remove(key) {
    await attempt(() => Keychain.resetGenericPassword({ service: key }));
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

// Left to choose the storage itself, the library falls back to an unprotected one when no lock is set up, and may
// take one that holds no more than 245 bytes.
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

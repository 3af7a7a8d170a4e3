import type { GetOptions, SetOptions } from 'react-native-keychain';
import { ERROR_CODE, STORAGE_TYPE } from 'react-native-keychain/src/enums';
import { simulatedPhone } from '~/platform/simulated-phone';

// Simulates react-native-keychain 11 on Android, with the behaviour that secure storage has to handle.
export {
  ACCESS_CONTROL,
  ACCESSIBLE,
  AUTHENTICATION_TYPE,
  BIOMETRY_TYPE,
  ERROR_CODE,
  SECURITY_LEVEL,
  STORAGE_TYPE,
} from 'react-native-keychain/src/enums';

type Entry = { password: string; isProtected: boolean; isKeyDead: boolean };
const entries = new Map<string, Entry>();

export async function setGenericPassword(
  _username: string,
  password: string,
  { service = '', ...options }: SetOptions,
) {
  // Without the `storage` option, the library silently uses an unprotected storage if the phone has no screen lock.
  const isProtected = options.storage
    ? options.storage === STORAGE_TYPE.AES_GCM
    : Boolean(options.accessControl) && simulatedPhone.settings.isPasscodeSet;
  const old = entries.get(service);
  const keepsKey = old?.isProtected === isProtected;
  // If the protection changes, the old key is destroyed before the user is asked.
  if (old && !keepsKey) old.isKeyDead = true;
  release({ password, isProtected, isKeyDead: keepsKey && old.isKeyDead });
  entries.set(service, { password, isProtected, isKeyDead: false });
}

export async function getGenericPassword({ service = '' }: GetOptions) {
  const entry = entries.get(service);
  return entry ? release(entry) : false;
}

export const hasGenericPassword = async ({ service = '' }: GetOptions) => entries.has(service);
export const resetGenericPassword = async ({ service = '' }: GetOptions) => entries.delete(service);
export const getSupportedBiometryType = async () =>
  simulatedPhone.settings.isBiometricsEnrolled ? 'Fingerprint' : null;
export const isPasscodeAuthAvailable = async () => simulatedPhone.settings.isPasscodeSet;

/** Simulates that the user removes the phone's screen lock. */
export function destroyProtectedKeys(): void {
  for (const entry of entries.values()) entry.isKeyDead ||= entry.isProtected;
}

function release(entry: Entry): Entry {
  if (simulatedPhone.settings.secureStorageError) throw nativeError(ERROR_CODE.INTERNAL_ERROR);
  if (entry.isKeyDead) throw nativeError(ERROR_CODE.AUTH_INVALIDATED);
  const answer = entry.isProtected ? simulatedPhone.askOwner({ biometrics: true, passcode: true }) : 'accepted';
  if (answer === 'cancelled') throw nativeError(ERROR_CODE.AUTH_CANCELED);
  if (answer === 'refused') throw nativeError(ERROR_CODE.BIOMETRIC_LOCKOUT);
  return entry;
}

function nativeError(code: string): Error {
  return Object.assign(new Error('from the phone'), { code });
}

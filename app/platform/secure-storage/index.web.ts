/*
 * Keeps secrets in a disk folder of the simulated phone, each as JSON together with its release.
 * Reading, writing, checking and removing first fail if the settings demand an error. Reading and
 * writing then ask the simulated owner, unless the release is 'none'.
 */
import { diskFolder, simulatedPhone } from '~/platform/simulated-phone';
import { type SecretRelease, type SecureStorage, SecureStorageError } from './types';

export {
  type ReleasePrompt,
  type SecretRelease,
  type SecureStorage,
  SecureStorageError,
  type SecureStorageErrorCode,
} from './types';

type StoredSecret = { secret: string; release: SecretRelease };

const secrets = diskFolder('secrets');

export const secureStorage: SecureStorage = {
  async read(key) {
    refuseWhenToldSo();
    const stored = await secrets.read(key);
    if (stored === undefined) return undefined;
    const { secret, release }: StoredSecret = JSON.parse(stored);
    // The stored release decides what is asked, not the caller. If the owner does not accept, this
    // throws and the entry stays.
    askOwner(release);
    return secret;
  },

  async write(key, secret, { release } = { release: 'none' }) {
    refuseWhenToldSo();
    if (secret === '') throw new SecureStorageError('An empty secret cannot be stored', 'failed');
    // Ask before writing, so that a cancelled write keeps the old secret. This also rejects a
    // release that the phone does not support.
    askOwner(release);
    await secrets.write(key, JSON.stringify({ secret, release } satisfies StoredSecret));
  },

  async has(key) {
    refuseWhenToldSo();
    return (await secrets.read(key)) !== undefined;
  },

  async remove(key) {
    refuseWhenToldSo();
    await secrets.remove(key);
  },

  async getSupportedReleases() {
    const { biometricKinds, isBiometricsEnrolled, isPasscodeSet } = simulatedPhone.settings;
    const releases: SecretRelease[] = ['none'];
    if (isBiometricsEnrolled && biometricKinds.length > 0) releases.push('biometrics');
    if (isPasscodeSet) releases.push('passcode', 'biometrics-or-passcode');
    return releases;
  },
};

function refuseWhenToldSo(): void {
  const code = simulatedPhone.settings.secureStorageError;
  if (code) throw new SecureStorageError(`Secure storage did not do it: ${code}`, code);
}

function askOwner(release: SecretRelease): void {
  if (release === 'none') return;
  // 'biometrics' rules out the passcode and 'passcode' rules out biometrics, while
  // 'biometrics-or-passcode' allows both.
  const answer = simulatedPhone.askOwner({ biometrics: release !== 'passcode', passcode: release !== 'biometrics' });
  if (answer === 'accepted') return;
  const code = ({ cancelled: 'cancelled', refused: 'locked', unavailable: 'unsupported' } as const)[answer];
  throw new SecureStorageError(`The secret was not released: ${code}`, code);
}

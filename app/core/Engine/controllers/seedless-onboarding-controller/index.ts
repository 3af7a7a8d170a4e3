/*
 * Builds the controller behind social login, which keeps a wallet's secret recoverable through key
 * nodes and a backup store. The options bring together the platform's crypto, the addresses from
 * the build settings, a session kept in secure storage and the token calls from
 * socialLoginCallbacks. Init adds the encryptor and joins the options with the state and
 * messenger.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  SeedlessOnboardingController,
  type SeedlessOnboardingControllerMessenger,
  type SeedlessOnboardingControllerOptions,
  type SeedlessOnboardingControllerState,
} from '@nembra/seedless-onboarding-controller';
import { encryptorFactory } from '~/core/Encryptor';
import { socialLoginSettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { secureStorage } from '~/platform/secure-storage';
import { socialLoginCallbacks } from './socialLoginCallbacks';

/**
 * Reading, writing and removing share this key. Changing it would leave sessions that are already
 * stored out of reach.
 */
const SESSION_KEY = 'social-login-session';

type InstanceOptions = Omit<SeedlessOnboardingControllerOptions, 'messenger' | 'state' | 'encryptor'> & {
  /** Defaults to the encryptor with 600,000 iterations. */
  encryptor?: SeedlessOnboardingControllerOptions['encryptor'];
};

type InitRequest = {
  state?: Partial<SeedlessOnboardingControllerState>;
  messenger: SeedlessOnboardingControllerMessenger;
  options: InstanceOptions;
};

export const seedlessOnboardingController = {
  name: 'SeedlessOnboardingController',
  getMessenger: (parent: RootMessenger): SeedlessOnboardingControllerMessenger =>
    new Messenger({ namespace: 'SeedlessOnboardingController', parent }),
  getInstanceOptions: getSeedlessOnboardingControllerInstanceOptions,
  // The encryptor is taken out of the options so that its default can apply when it is undefined,
  // and it must therefore be passed on by name.
  init: ({ options: { encryptor = encryptorFactory(), ...options }, ...request }: InitRequest) =>
    new SeedlessOnboardingController({ ...request, ...options, encryptor }),
} as const;

function getSeedlessOnboardingControllerInstanceOptions(): InstanceOptions {
  // The encryptor is left out here, so init uses its default. In the scrypt call below, memory is
  // 128 × blockSize × cost, which is 128 × 8 × 32,768 = 33,554,432 bytes. Changing any of these
  // parameters yields different keys for the same password and salt.
  return {
    crypto,
    endpoints: { nodes: socialLoginSettings.keyNodeUrls, store: socialLoginSettings.backupStoreUrl },
    // Each guess costs 32 MB and, on a phone, some tenths of a second.
    toprfKeyDeriver: (password, salt) =>
      crypto.deriveKeyScrypt({ password, salt, cost: 2 ** 15, blockSize: 8, lengthBytes: 32 }),
    sessionStorage: {
      read: () => secureStorage.read(SESSION_KEY),
      write: (text) => secureStorage.write(SESSION_KEY, text),
      remove: () => secureStorage.remove(SESSION_KEY),
    },
    refreshJWTToken: (params) => socialLoginCallbacks.refreshJWTToken(params),
    renewRefreshToken: (params) => socialLoginCallbacks.renewRefreshToken(params),
    revokeRefreshToken: (params) => socialLoginCallbacks.revokeRefreshToken(params),
  };
}

import { environmentKind, pagesOf, world } from '../environment';

const isLocal = environmentKind === 'local';
const local = (path: string) => (isLocal ? `${world}/${path}` : '');

/** The services for a social login. A release offers it only if its build sets all of them. */
export const socialLoginSettings = {
  /** Issues and renews the login's tokens. */
  authServerUrl: process.env.EXPO_PUBLIC_SOCIAL_AUTH_URL || local('social-auth'),
  /** Three independent nodes, which together limit the guesses of a password. */
  keyNodeUrls: [
    process.env.EXPO_PUBLIC_KEY_NODE1_URL || local('key-network/nodes/1'),
    process.env.EXPO_PUBLIC_KEY_NODE2_URL || local('key-network/nodes/2'),
    process.env.EXPO_PUBLIC_KEY_NODE3_URL || local('key-network/nodes/3'),
  ],
  /** Stores the encrypted secrets. */
  backupStoreUrl: process.env.EXPO_PUBLIC_BACKUP_STORE_URL || local('key-network/store'),
} as const;

const provider = (name: string, loginUrl: string | undefined, clientId: string | undefined) => ({
  /** The provider's login page. Without one, the provider is not offered. */
  loginUrl: loginUrl || (isLocal ? `${pagesOf(`${name}.social-auth`)}/authorize` : ''),
  clientId: clientId || (isLocal ? `vornel-${name}` : ''),
  /** The key network's connection ids for this app, and for all apps of the same makers. */
  authConnectionId: `vornel-${name}-android`,
  groupedAuthConnectionId: `vornel-${name}`,
});

export const socialProviders = {
  google: provider('google', process.env.EXPO_PUBLIC_GOOGLE_LOGIN_URL, process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID),
  apple: provider('apple', process.env.EXPO_PUBLIC_APPLE_LOGIN_URL, process.env.EXPO_PUBLIC_APPLE_CLIENT_ID),
  telegram: provider(
    'telegram',
    process.env.EXPO_PUBLIC_TELEGRAM_LOGIN_URL,
    process.env.EXPO_PUBLIC_TELEGRAM_CLIENT_ID,
  ),
} as const;

/** Whether a wallet can be created and restored with a social login. */
export const SEEDLESS_ONBOARDING_ENABLED = [
  socialLoginSettings.authServerUrl,
  ...socialLoginSettings.keyNodeUrls,
  socialLoginSettings.backupStoreUrl,
].every(Boolean);

import { environmentKind, pagesOf, world } from '../environment';

const isLocal = environmentKind === 'local';
const local = (path: string) => (isLocal ? `${world}/${path}` : '');

/** The services behind a social login. A release offers none unless its build names them all. */
export const socialLoginSettings = {
  /** Signs the tokens of the login, and renews them. */
  authServerUrl: process.env.EXPO_PUBLIC_SOCIAL_AUTH_URL || local('social-auth'),
  /** Three nodes, run apart from each other: together they stand between a password and those who guess. */
  keyNodeUrls: [
    process.env.EXPO_PUBLIC_KEY_NODE1_URL || local('key-network/nodes/1'),
    process.env.EXPO_PUBLIC_KEY_NODE2_URL || local('key-network/nodes/2'),
    process.env.EXPO_PUBLIC_KEY_NODE3_URL || local('key-network/nodes/3'),
  ],
  /** Keeps the encrypted secrets. */
  backupStoreUrl: process.env.EXPO_PUBLIC_BACKUP_STORE_URL || local('key-network/store'),
} as const;

const provider = (name: string, loginUrl: string | undefined, clientId: string | undefined) => ({
  /** The page at which one logs in. Without one, this provider is not offered. */
  loginUrl: loginUrl || (isLocal ? `${pagesOf(`${name}.social-auth`)}/authorize` : ''),
  clientId: clientId || (isLocal ? `vornel-${name}` : ''),
  /** The names under which the key network knows its users: one for this app, and one for all apps of the makers. */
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

/** Whether a wallet can be made and restored with a social login. */
export const SEEDLESS_ONBOARDING_ENABLED = [
  socialLoginSettings.authServerUrl,
  ...socialLoginSettings.keyNodeUrls,
  socialLoginSettings.backupStoreUrl,
].every(Boolean);

import { environmentKind } from '../environment';

const isLocal = environmentKind === 'local';

/** The relying party of passkeys. Without a domain, none are offered. */
export const passkeySettings = {
  /** The domain must list the app in its /.well-known/assetlinks.json. */
  domain: process.env.EXPO_PUBLIC_PASSKEY_DOMAIN || (isLocal ? 'localhost' : ''),
  /** The accepted origins, separated by commas: `android:apk-key-hash:<the signing key's SHA-256 in base64url>`. */
  origins: (process.env.EXPO_PUBLIC_PASSKEY_ORIGINS || (isLocal ? (globalThis.location?.origin ?? '') : ''))
    .split(',')
    .filter(Boolean),
};

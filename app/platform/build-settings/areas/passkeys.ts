import { environmentKind } from '../environment';

const isLocal = environmentKind === 'local';

/** Whom passkeys are made for. Without a domain none are offered. */
export const passkeySettings = {
  /** It has to name the app in its /.well-known/assetlinks.json. */
  domain: process.env.EXPO_PUBLIC_PASSKEY_DOMAIN || (isLocal ? 'localhost' : ''),
  /** From where answers come: `android:apk-key-hash:<the signing key's SHA-256 in base64url>`, with commas between. */
  origins: (process.env.EXPO_PUBLIC_PASSKEY_ORIGINS || (isLocal ? (globalThis.location?.origin ?? '') : ''))
    .split(',')
    .filter(Boolean),
};

import { type AreaSettings, environmentKind } from '../environment';

export const linksSettings = {
  universalLinkHost: [process.env.EXPO_PUBLIC_UNIVERSAL_LINK_HOST, 'link.vornel.example'],
  storePageUrl: [
    process.env.EXPO_PUBLIC_STORE_PAGE_URL,
    'https://play.google.com/store/apps/details?id=com.vornel.wallet',
  ],
} satisfies AreaSettings;

/** More hosts whose links open the app. Empty strings are ignored. */
export const moreLinkHosts = {
  alternate: process.env.EXPO_PUBLIC_UNIVERSAL_LINK_HOST_ALTERNATE || '',
  testApp: process.env.EXPO_PUBLIC_UNIVERSAL_LINK_TEST_APP_HOST || '',
  testAppAlternate: process.env.EXPO_PUBLIC_UNIVERSAL_LINK_TEST_APP_HOST_ALTERNATE || '',
  io: process.env.EXPO_PUBLIC_IO_UNIVERSAL_LINK_HOST || '',
  ioTest: process.env.EXPO_PUBLIC_IO_UNIVERSAL_LINK_TEST_HOST || '',
} as const;

/**
 * Verifies signed links: a compressed secp256k1 public key in hex. Without a key, no link counts as signed. The private
 * key of the local one is public.
 */
export const linksPublicKey =
  process.env.EXPO_PUBLIC_LINKS_PUBLIC_KEY ||
  (environmentKind === 'local' ? '0337ce3335ddefcc7cd86a850b66f35ec25af88dbd107467bf8e11643435013e69' : '');

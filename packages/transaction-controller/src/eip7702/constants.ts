import { KeyringTypes } from '@nembra/keyring-controller';

/** An account whose code is this prefix and an address runs the code at that address. */
export const DELEGATION_PREFIX = '0xef0100';

/** Keyrings that hold their private keys, and so can sign an authorization. */
export const KEYRING_TYPES_SUPPORTING_7702: readonly string[] = [
  KeyringTypes.hd,
  KeyringTypes.simple,
  KeyringTypes.money,
];

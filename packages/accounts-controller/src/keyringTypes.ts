import { KeyringType, KeyringTypes } from '@nembra/keyring-controller';

const MOXEL_KEYRING_TYPES: readonly string[] = [KeyringTypes.moxel, KeyringType.Moxel];

const DISPLAY_WORDS: Record<string, string> = {
  [KeyringTypes.hd]: 'Account',
  [KeyringTypes.simple]: 'Imported',
  [KeyringTypes.qr]: 'QR',
  [KeyringTypes.ledger]: 'Ledger',
  [KeyringTypes.oneKey]: 'OneKey',
  [KeyringTypes.trezor]: 'Trezor',
  [KeyringTypes.lattice]: 'Lattice',
  [KeyringTypes.money]: 'Money',
  [KeyringTypes.moxel]: 'Moxel',
  [KeyringType.Moxel]: 'Moxel',
};

/** The word for a keyring's accounts in their default names. */
export function keyringTypeToName(keyringType: string): string {
  return DISPLAY_WORDS[keyringType] ?? 'Account';
}

/** Whether a keyring lists plain addresses. Accounts of Moxel keyrings are described by their Moxel instead. */
export function isNormalKeyringType(keyringType: string): boolean {
  return !MOXEL_KEYRING_TYPES.includes(keyringType);
}

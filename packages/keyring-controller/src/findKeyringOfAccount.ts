import { isSameAddress } from '@nembra/primitives';
import { KeyringTypes } from './types';

/**
 * The keyring that signs for an address. If a phrase, a device and an imported key share the address, it is the
 * phrase's.
 */
export function findKeyringOfAccount<Entry extends { type: string; accounts: readonly string[] }>(
  keyrings: readonly Entry[],
  address: string,
): Entry | undefined {
  const holders = keyrings.filter(({ accounts }) => accounts.some((account) => isSameAddress(account, address)));
  return holders.find(({ type }) => type === KeyringTypes.hd) ?? holders[0];
}

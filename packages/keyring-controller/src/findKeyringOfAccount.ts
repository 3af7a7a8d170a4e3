import { isSameAddress } from '@nembra/primitives';
import { KeyringTypes } from './types';

/** The keyring that signs for an address: that of a phrase, also where a device or an imported key has the account too. */
export function findKeyringOfAccount<Entry extends { type: string; accounts: readonly string[] }>(
  keyrings: readonly Entry[],
  address: string,
): Entry | undefined {
  const holders = keyrings.filter(({ accounts }) => accounts.some((account) => isSameAddress(account, address)));
  return holders.find(({ type }) => type === KeyringTypes.hd) ?? holders[0];
}

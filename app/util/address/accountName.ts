import { keyringTypeToName } from '@nembra/accounts-controller';
import { KeyringTypes } from '@nembra/keyring-controller';
import { type InternalAccount, isSameAddress, renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { getGlobalChainId } from '~/util/networks';

const DEFAULT_NAMES = ['Account', ...Object.values(KeyringTypes).map((type) => `${keyringTypeToName(type)} account`)];

/** Tells whether the wallet, not the user, named an account, as in "Account 2". */
export function isDefaultAccountName(name: string): boolean {
  const [, stem] = /^(.+) \d+$/.exec(name) ?? [];
  return DEFAULT_NAMES.some((defaultName) => defaultName.toLowerCase() === stem?.toLowerCase());
}

const ensNames = new Map<string, string | undefined>();
const toEnsKey = (address: string, chainId: string) => `${chainId}:${address.toLowerCase()}`;

/** Stores the result of a look-up. `undefined` means that the address has no name any more. */
export function cacheENSName(address: string, chainId: string, name: string | undefined): void {
  ensNames.set(toEnsKey(address, chainId), name);
}

/** The ENS name last found for an address on a chain. */
export function getCachedENSName(address: string, chainId: string): string | undefined {
  return ensNames.get(toEnsKey(address, chainId));
}

/**
 * The name to show for an address. An ENS name replaces a default name such as "Account 2"; an address outside the
 * wallet is shortened.
 */
export function renderAccountName(address: string, accounts: readonly InternalAccount[]): string {
  const formattedAddress = toFormattedAddress(address);
  const account = accounts.find((candidate) => isSameAddress(candidate.address, address));
  if (!account) return renderShortAddress(formattedAddress);
  const { name } = account.metadata;
  return (isDefaultAccountName(name) && getCachedENSName(address, getGlobalChainId())) || name;
}

import { BUILT_IN_NETWORKS, ChainId, type NetworkState, POPULAR_NETWORK_NAMES } from '@nembra/network-controller';
import {
  type CaipChainId,
  type Hex,
  type InternalAccount,
  isEvmAccountType,
  toEvmCaipChainId,
  toFormattedAddress,
} from '@nembra/primitives';

export type GroupAddress = { chainId: CaipChainId; address: string };

const POPULAR: readonly Hex[] = POPULAR_NETWORK_NAMES.map((name) => ChainId[name]);
const BUILT_IN: readonly Hex[] = Object.values(BUILT_IN_NETWORKS).map(({ chainId }) => chainId);

/** A group's address on every network: popular networks first, the user's own next, other chains after them. */
export function listGroupAddresses({
  accounts,
  networks,
}: {
  accounts: readonly InternalAccount[];
  networks: NetworkState['networkConfigurationsByChainId'];
}): GroupAddress[] {
  const chainIds = Object.keys(networks) as Hex[];
  const evmChainIds = [
    ...POPULAR.filter((chainId) => chainIds.includes(chainId)),
    // What is built in and not popular is for tests: nobody receives there.
    ...chainIds.filter((chainId) => !BUILT_IN.includes(chainId)),
  ].map(toEvmCaipChainId);
  return accounts.flatMap(({ type, scopes, address }) =>
    (isEvmAccountType(type) ? evmChainIds : scopes).map((chainId) => ({
      chainId,
      address: toFormattedAddress(address),
    })),
  );
}

/*
 * Joins a group's accounts with the configured networks into at most one row per network. The
 * networks are first split into test networks and others, then ordered, and only then matched to
 * accounts by scope, so the order of the accounts doesn't affect the order of the rows.
 */
import {
  type CaipChainId,
  EthScope,
  getHexEvmChainId,
  type InternalAccount,
  isNonEvmChainId,
  scopeMatches,
  toFormattedAddress,
} from '@nembra/primitives';
import { isTestNet, POPULAR_NETWORK_CHAIN_IDS_CAIP } from '~/util/networks';

export type NetworkAddress = { chainId: CaipChainId; networkName: string; address: string };

/**
 * A group's address on every network that it supports: Ethereum and popular networks first, then custom ones, then test
 * networks.
 */
export function listGroupAddresses({
  accounts,
  networks,
  showsTestNetworks = false,
}: {
  accounts: readonly InternalAccount[];
  networks: Readonly<Record<CaipChainId, { name: string; isTestnet?: boolean }>>;
  showsTestNetworks?: boolean;
}): NetworkAddress[] {
  const all = Object.keys(networks) as CaipChainId[];
  const forTests = all.filter((chainId) => networks[chainId]!.isTestnet || isTestNet(getHexEvmChainId(chainId) ?? ''));
  const configured = all.filter((chainId) => !forTests.includes(chainId));
  const isPopular = (chainId: CaipChainId) => POPULAR_NETWORK_CHAIN_IDS_CAIP.has(chainId) || isNonEvmChainId(chainId);
  // A set keeps the first position of each entry, so the lists may overlap: networks configured as
  // custom, popular, Mainnet come out as Mainnet, popular, custom, each once.
  const ordered = new Set([
    ...configured.filter((chainId) => chainId === EthScope.Mainnet),
    ...configured.filter(isPopular),
    ...configured,
    ...(showsTestNetworks ? forTests : []),
  ]);
  return [...ordered].flatMap((chainId) => {
    // The first matching account wins. A network that no account supports yields an empty array,
    // which `flatMap` drops.
    const account = accounts.find(({ scopes }) => scopes.some((scope) => scopeMatches(scope, chainId)));
    if (!account) return [];
    return { chainId, networkName: networks[chainId]!.name, address: toFormattedAddress(account.address) };
  });
}

import {
  type CaipChainId,
  formatChainIdToCaip,
  getHexEvmChainId,
  type InternalAccount,
  isCaipChainId,
  KnownCaipNamespace,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { distinct } from './collections';
import type { DataRequest } from './types';

export type AssetRequestOptions = Omit<DataRequest, 'accountsWithSupportedChains' | 'chainIds'>;

/** The enabled chains as CAIP-2 ids, in the order of the map. */
export function extractEnabledChains(enabledNetworkMap: Record<string, Record<string, boolean>>): CaipChainId[] {
  const chains = Object.entries(enabledNetworkMap).flatMap(([namespace, networks]) =>
    Object.keys(networks)
      .filter((key) => networks[key] === true)
      .map((key) => {
        if (key.includes(':')) return key as CaipChainId;
        return namespace === KnownCaipNamespace.Eip155 ? formatChainIdToCaip(key) : (`${namespace}:${key}` as const);
      }),
  );
  return distinct(chains);
}

/**
 * The chains on which an account can hold assets. A scope with the reference "0" stands for all enabled chains of its
 * namespace.
 */
export function getEnabledChainsForAccount(
  account: InternalAccount,
  openChains: readonly CaipChainId[],
): CaipChainId[] {
  const chains = (account.scopes ?? []).flatMap((scope) => {
    if (!isCaipChainId(scope)) return [scope];
    if (scope.endsWith(':0')) return openChains.filter((chainId) => chainId.startsWith(scope.slice(0, -1)));
    return /^eip155:0x[\da-f]+$/i.test(scope) ? [toEvmCaipChainId(getHexEvmChainId(scope)!)] : [scope];
  });
  return distinct(chains);
}

/** `forceUpdate` includes chains that are not enabled. */
export function buildDataRequest({
  accounts,
  chainIds,
  enabledChains,
  ...options
}: AssetRequestOptions & {
  accounts: readonly InternalAccount[];
  chainIds: CaipChainId[];
  enabledChains: readonly CaipChainId[];
}): DataRequest {
  const openChains = options.forceUpdate ? [...enabledChains, ...chainIds] : enabledChains;
  const accountsWithSupportedChains = accounts.map((account) => ({
    account,
    supportedChains: getEnabledChainsForAccount(account, openChains).filter((chainId) => chainIds.includes(chainId)),
  }));
  return { accountsWithSupportedChains, chainIds, ...options };
}

/** The accounts of a request that can hold assets on a chain. */
export function getAccountsOnChain(request: DataRequest, chainId: CaipChainId): InternalAccount[] {
  return request.accountsWithSupportedChains
    .filter(({ supportedChains }) => supportedChains.includes(chainId))
    .map(({ account }) => account);
}

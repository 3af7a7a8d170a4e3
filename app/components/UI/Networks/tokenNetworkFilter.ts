type TokenNetworkFilter = Record<string, boolean>;

export function enableAllNetworksFilter(networks: Record<string, unknown>): TokenNetworkFilter {
  return Object.fromEntries(Object.keys(networks).map((chainId) => [chainId, true]));
}

export function omitChainFromTokenNetworkFilter(filter: TokenNetworkFilter, chainId: string): TokenNetworkFilter {
  return Object.fromEntries(Object.entries(filter).filter(([other]) => other !== chainId));
}

/** The filter is never empty, because that would hide every token. */
export function getTokenNetworkFilterAfterNetworkDelete({
  tokenNetworkFilter,
  chainId,
  selectedChainId,
}: {
  tokenNetworkFilter: TokenNetworkFilter;
  chainId: string;
  selectedChainId: string;
}): TokenNetworkFilter {
  const rest = omitChainFromTokenNetworkFilter(tokenNetworkFilter, chainId);
  return Object.keys(rest).length > 0 ? rest : { [selectedChainId]: true };
}

import type { BridgeToken } from '@nembra/bridge-controller';
import { formatChainIdToCaip, formatChainIdToHex } from '@nembra/primitives';
import { NETWORK_TO_SHORT_NETWORK_NAME_MAP } from '~/util/networks';
import { getAssetIdOfBridgeToken, getSwapDestToken } from '~/util/swaps';

export const MAX_BATCH_SELL_SOURCE_TOKENS = 5;

/** Ethereum, BNB Chain, Base, Tivra, Arbitrum and Polygon. */
export const SUPPORTED_BATCH_SELL_CHAIN_IDS = [
  'eip155:1',
  'eip155:56',
  'eip155:8453',
  'eip155:59144',
  'eip155:42161',
  'eip155:137',
] as const;

export type SortOrder = 'desc' | 'asc';
export type BatchSellChain = { chainId: string; name: string; tokenFiatAmount: number };

/** The tokens for which each network's tokens can be sold. */
export const BATCH_SELL_DESTINATION_TOKENS: readonly BridgeToken[] = SUPPORTED_BATCH_SELL_CHAIN_IDS.flatMap(
  (chainId) => getSwapDestToken(formatChainIdToHex(chainId)) ?? [],
);

/** A key that is unique across networks. */
export const keyOf = (token: BridgeToken): string =>
  getAssetIdOfBridgeToken(token)?.toLowerCase() ?? `${token.chainId}:${token.address.toLowerCase()}`;

/** The networks of the given tokens, sorted by total value. */
export function buildBatchSellEligibleChains(tokens: readonly BridgeToken[]): BatchSellChain[] {
  const sums = new Map<string, number>();
  for (const { chainId, tokenFiatAmount = 0 } of tokens) {
    const id = formatChainIdToCaip(chainId);
    sums.set(id, (sums.get(id) ?? 0) + tokenFiatAmount);
  }
  return [...sums]
    .map(([chainId, tokenFiatAmount]) => ({ chainId, name: nameOf(chainId), tokenFiatAmount }))
    .sort((left, right) => right.tokenFiatAmount - left.tokenFiatAmount || left.name.localeCompare(right.name));
}

const nameOf = (chainId: string): string =>
  (NETWORK_TO_SHORT_NETWORK_NAME_MAP as Record<string, string>)[formatChainIdToHex(chainId)] ?? chainId;

export function sortBatchSellTokens(tokens: readonly BridgeToken[], order: SortOrder = 'desc'): BridgeToken[] {
  const sign = order === 'desc' ? -1 : 1;
  return [...tokens].sort(
    (left, right) =>
      sign * ((left.tokenFiatAmount ?? 0) - (right.tokenFiatAmount ?? 0)) || left.symbol.localeCompare(right.symbol),
  );
}

export function getBatchSellDestinationToken(
  chainId: string,
  destinationTokens: readonly BridgeToken[],
): BridgeToken | undefined {
  const sought = formatChainIdToCaip(chainId);
  return destinationTokens.find((token) => formatChainIdToCaip(token.chainId) === sought);
}

/*
 * Picks the slippage for a request that doesn't set one, and orders quotes by speed for one
 * feature.
 */
import { formatChainIdToCaip } from '@nembra/primitives';
import { isSolanaChainId } from '../chains';
import { FeatureId } from '../enums';
import type { BridgeQuoteRequest } from '../types';

/** In percent. */
export const BRIDGE_DEFAULT_SLIPPAGE = 0.5;
const UNLISTED_SLIPPAGE = 2;

/** Tokens on both lists are liquid and need little slippage. Solana swaps choose their own. */
export function getDefaultSlippagePercentage(
  { srcTokenAddress, destTokenAddress, srcChainId, destChainId }: Partial<BridgeQuoteRequest>,
  sourceTokens?: readonly string[],
  destinationTokens: readonly string[] | undefined = sourceTokens,
): number | undefined {
  // Chain ids are compared in CAIP form, so "0x1" and "1" are the same chain. A missing
  // destination chain counts as a swap on the source chain.
  if (!srcChainId || (destChainId && formatChainIdToCaip(srcChainId) !== formatChainIdToCaip(destChainId))) {
    return BRIDGE_DEFAULT_SLIPPAGE;
  }
  if (isSolanaChainId(srcChainId)) return undefined;
  const isListed = (address: string | undefined, list: readonly string[] | undefined) =>
    !!address && !!list?.some((entry) => entry.toLowerCase() === address.toLowerCase());
  // Without a token list nothing is listed, so the result is 2 percent. If only the source list is
  // passed, it serves both sides.
  const areListed = isListed(srcTokenAddress, sourceTokens) && isListed(destTokenAddress, destinationTokens);
  return areListed ? BRIDGE_DEFAULT_SLIPPAGE : UNLISTED_SLIPPAGE;
}

export function sortQuotes<Quote extends { estimatedProcessingTimeInSeconds: number }>(
  quotes: Quote[],
  featureId: FeatureId | undefined,
): Quote[] {
  if (featureId !== FeatureId.PERPS) return quotes;
  // Sorts the caller's array in place, fastest first, and returns that same array.
  return quotes.sort((left, right) => left.estimatedProcessingTimeInSeconds - right.estimatedProcessingTimeInSeconds);
}

/*
 * Compares chain ids after converting them to CAIP-2, so callers may pass numbers or strings.
 */
import {
  BtcScope,
  type CaipChainId,
  formatChainIdToCaip,
  isNonEvmChainId,
  SolScope,
  TrxScope,
  XlmScope,
} from '@nembra/primitives';

type ChainId = string | number;

/**
 * The truthiness test stops null, undefined, 0 and '' before anything parses them.
 */
const isChain = (scope: CaipChainId) => (chainId: ChainId | null | undefined) =>
  !!chainId && isNonEvmChainId(chainId) && formatChainIdToCaip(chainId) === scope;

export const isSolanaChainId = isChain(SolScope.Mainnet);
export const isBitcoinChainId = isChain(BtcScope.Mainnet);
export const isTronChainId = isChain(TrxScope.Mainnet);
export const isStellarChainId = isChain(XlmScope.Pubnet);

/** Whether two chain ids, each in any format, are different chains. */
export function isCrossChain(srcChainId: ChainId, destChainId: ChainId | undefined): boolean {
  // Without a destination the answer is false, so an unfinished request counts as single-chain.
  return destChainId !== undefined && formatChainIdToCaip(srcChainId) !== formatChainIdToCaip(destChainId);
}

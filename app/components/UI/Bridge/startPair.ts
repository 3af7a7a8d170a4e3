import type { BridgeToken } from '@nembra/bridge-controller';
import { findNativeSourceToken, getDefaultDestToken, getSwapDestToken, isSameBridgeToken } from '~/util/swaps';

type Pair = { sourceToken?: BridgeToken; destToken?: BridgeToken };

/** The usual counterpart of a token on its own chain. */
export function getPartner(token: BridgeToken): BridgeToken | undefined {
  const dollar = getSwapDestToken(token.chainId, token.address) ?? getDefaultDestToken(token.chainId);
  if (dollar && !isSameBridgeToken(dollar, token)) return dollar;
  const coin = findNativeSourceToken(token.chainId);
  return isSameBridgeToken(coin, token) ? undefined : coin;
}

/** Completes a pair of tokens of which none, one or both are given. */
export function completePair({ sourceToken, destToken }: Pair, homeChainId: string | undefined): Pair {
  if (sourceToken && destToken && !isSameBridgeToken(sourceToken, destToken)) return { sourceToken, destToken };
  if (sourceToken) return { sourceToken, destToken: getPartner(sourceToken) };
  if (destToken) {
    const coin = findNativeSourceToken(destToken.chainId);
    return { sourceToken: isSameBridgeToken(coin, destToken) ? getPartner(destToken) : coin, destToken };
  }
  const coin = homeChainId ? findNativeSourceToken(homeChainId) : undefined;
  return { sourceToken: coin, destToken: coin && getPartner(coin) };
}

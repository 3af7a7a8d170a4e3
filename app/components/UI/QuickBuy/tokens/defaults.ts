import { type BridgeToken, isSolanaChainId } from '@nembra/bridge-controller';
import { BtcScope, CHAIN_IDS, isHex, TrxScope, XlmScope } from '@nembra/primitives';
import { DefaultSwapDestTokens, findNativeSourceToken, getSwapDestToken } from '~/util/swaps';
import { getTokenKey, isNativeToken, isSameAsset, isStablecoinSymbol } from './identity';

const tether = (chainId: string, address: string): BridgeToken => ({
  chainId,
  address,
  symbol: 'USDT',
  name: 'Tether USD',
  decimals: 6,
});

/** Further stablecoins, besides the default one of each chain. */
const RECEIVE_STABLECOIN_CANDIDATES: readonly BridgeToken[] = [
  tether(CHAIN_IDS.MAINNET, '0xdAC17F958D2ee523a2206206994597C13D831ec7'),
  tether(CHAIN_IDS.ARBITRUM, '0xFd086bC7CD5C481DCC9C85ebE478A1C0b69FCbb9'),
  tether(CHAIN_IDS.POLYGON, '0xc2132D05D31c914a87C6611C10748AEb04B58e8F'),
];

export const getAllChainDefaultDestTokens = (): BridgeToken[] =>
  Object.keys(DefaultSwapDestTokens).flatMap((chainId) => getSwapDestToken(chainId) ?? []);

let candidates: readonly BridgeToken[] | undefined;

/** The tokens for which a token can be sold: stablecoins on its own chain first, then on others. */
export function getReceiveTokenCandidates(chainId?: string): BridgeToken[] {
  candidates ??= makeReceiveTokenCandidates();
  const isHere = (token: BridgeToken) => token.chainId === chainId;
  return [...candidates.filter(isHere), ...candidates.filter((token) => !isHere(token))];
}

function makeReceiveTokenCandidates(): BridgeToken[] {
  const isServed = (chainId: string) =>
    isHex(chainId) || isSolanaChainId(chainId) || chainId === TrxScope.Mainnet || chainId === XlmScope.Pubnet;
  const stablecoins = getAllChainDefaultDestTokens().filter(
    ({ chainId, symbol }) => isStablecoinSymbol(symbol) && isServed(chainId),
  );
  const known = new Set(stablecoins.map(getTokenKey));
  stablecoins.push(...RECEIVE_STABLECOIN_CANDIDATES.filter((token) => !known.has(getTokenKey(token))));
  const chains = new Set([...stablecoins.map(({ chainId }) => chainId), BtcScope.Mainnet]);
  return [...stablecoins, ...[...chains].flatMap((chainId) => findNativeSourceToken(chainId) ?? [])];
}

/** The default token to pay with: the preferred chain's native coin, else another token there, else any native coin. */
export function selectDefaultSourceToken(
  payWithTokens: readonly BridgeToken[],
  preferredChainId: string | undefined,
  destToken: BridgeToken | undefined,
): BridgeToken | undefined {
  const choices = payWithTokens.filter((token) => !destToken || !isSameAsset(token, destToken));
  const onChain = preferredChainId ? choices.filter(({ chainId }) => chainId === preferredChainId) : [];
  return onChain.find(isNativeToken) ?? onChain[0] ?? choices.find(isNativeToken) ?? choices[0] ?? payWithTokens[0];
}

/** The default token to receive: the native coin of the sold token's chain, else the first other candidate. */
export function selectDefaultReceiveToken(
  receiveTokens: readonly BridgeToken[],
  soldToken: BridgeToken | undefined,
): BridgeToken | undefined {
  if (!soldToken) return receiveTokens[0];
  const others = receiveTokens.filter((token) => getTokenKey(token) !== getTokenKey(soldToken));
  const coin = findNativeSourceToken(soldToken.chainId);
  return others.find((token) => coin && getTokenKey(token) === getTokenKey(coin)) ?? others[0] ?? receiveTokens[0];
}

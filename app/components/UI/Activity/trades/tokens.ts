import type { ActivityTokenAmount } from '@nembra/activity-formatting';
import type { BridgeToken } from '@nembra/bridge-controller';
import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { formatChainIdToCaip, isNonEvmChainId, safeFormatChainIdToHex } from '@nembra/primitives';
import { convertApiTokenToBridgeToken, normalizeTokenAddress } from '~/util/swaps';

type TokenWithChain = { chainId: string; token: BridgeToken };

export const getSourceTokenFromHistoryItem = ({ quote }: BridgeHistoryItem): TokenWithChain =>
  withChain(quote.srcAsset, quote.srcChainId);
export const getDestinationTokenFromHistoryItem = ({ quote }: BridgeHistoryItem): TokenWithChain =>
  withChain(quote.destAsset, quote.destChainId);

function withChain(asset: BridgeHistoryItem['quote']['srcAsset'], chain: number | string): TokenWithChain {
  const chainId = isNonEvmChainId(chain) ? formatChainIdToCaip(chain) : safeFormatChainIdToHex(String(chain));
  const { symbol, decimals, name, iconUrl } = asset;
  // The swap service names a token of Solana by its address, but the wallet keeps its balance under the asset id.
  const address = normalizeTokenAddress(asset.address, chainId);
  return { chainId, token: { address, symbol, decimals, name, image: iconUrl ?? '', chainId } };
}

/** Converts an item's token for the swap screen. Undefined if required data are missing. */
export function toBridgeToken(token: ActivityTokenAmount | undefined): BridgeToken | undefined {
  const { assetId, decimals, symbol } = token ?? {};
  if (!assetId || !symbol || decimals === undefined) return undefined;
  return convertApiTokenToBridgeToken({
    assetId: assetId as `${string}:${string}/${string}:${string}`,
    symbol,
    name: symbol,
    decimals,
  });
}

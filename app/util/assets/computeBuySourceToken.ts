import type { AggregatedAsset, AssetsByChain } from '@nembra/asset-views';
import type { BridgeToken } from '@nembra/bridge-controller';

/**
 * The token to pay with: the one of the highest value on the bought token's chain, else the native coin of the highest
 * value, else any token of the highest value.
 */
export function computeBuySourceToken(
  assets: AssetsByChain | undefined,
  chainId: string | undefined,
  tokenAddress: string,
): BridgeToken | null {
  const held = Object.values(assets ?? {})
    .flat()
    .filter((asset) => asset.chainId !== chainId || asset.assetId.toLowerCase() !== tokenAddress.toLowerCase())
    .filter((asset) => worthOf(asset) > 0)
    .sort((one, other) => worthOf(other) - worthOf(one));
  const source = held.find((asset) => asset.chainId === chainId) ?? held.find(({ isNative }) => isNative) ?? held[0];
  if (!source) return null;
  const { assetId, decimals, symbol, name, image } = source;
  return { address: assetId, chainId: source.chainId, decimals, symbol, name, image };
}

function worthOf({ fiat }: AggregatedAsset): number {
  return fiat?.balance ?? 0;
}

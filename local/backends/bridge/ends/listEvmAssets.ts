import type { BridgeAsset } from '@nembra/bridge-controller';
import { getNativeAssetForChainId, ZERO_ADDRESS } from '@nembra/primitives';
import { readChainIndex } from '../../../chain/ChainIndex';
import type { Surroundings } from '../../backend';
import { findIconUrl } from '../../icons';

/** A chain's coin and its tokens, newly deployed ones included. */
export async function listEvmAssets(world: Surroundings, chainId: number): Promise<BridgeAsset[]> {
  const coin = { ...getNativeAssetForChainId(chainId), address: ZERO_ADDRESS };
  const { tokens } = await readChainIndex(world, { chainId });
  return [
    coin,
    ...tokens.map(({ address, symbol, name = symbol, decimals }) => ({
      address,
      assetId: `eip155:${chainId}/erc20:${address}` as const,
      symbol,
      name,
      decimals,
    })),
  ].map((asset) => ({ ...asset, chainId, iconUrl: findIconUrl(world, asset.assetId) ?? null }));
}

/*
 * Lists what can be traded on an EVM main network, and finds single assets in that same list, so
 * the two agree. The list is rebuilt from the chain index on each call.
 */
import type { BridgeAsset } from '@nembra/bridge-controller';
import { getNativeAssetForChainId, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { readChainIndex } from '../../chain/ChainIndex';
import { mainNetworks } from '../../chain/networks';
import type { Surroundings } from '../backend';
import { findIconUrl } from '../icons';

/** The coin of a main network and its tokens, also those that were deployed a moment ago. */
export async function listAssets(world: Surroundings, chainId: number): Promise<BridgeAsset[]> {
  // Returns before the index is read for other chains.
  if (!mainNetworks.some((network) => network.chainId === chainId)) return [];
  // The address comes after the spread so that it wins; `findAsset` looks for the coin under it.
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

export async function findAsset(world: Surroundings, chainId: number, address: string) {
  // Only the wanted address is put in lower case, so a match relies on the index listing its
  // addresses that way.
  const wanted = isNativeAddress(address) ? ZERO_ADDRESS : address.toLowerCase();
  return (await listAssets(world, chainId)).find((asset) => asset.address === wanted);
}

import { type Hex, NATIVE_ASSETS, SPOT_PRICES_SUPPORT_INFO, toEvmCaipChainId } from '@nembra/primitives';
import type { AssetFields } from './types';

const ETHER = NATIVE_ASSETS['eip155:1'];

/**
 * The price of a known chain's coin, by which rows and totals count it. Ether on another network has the price of
 * Ethereum's, if it has none there.
 */
export function getCoinPrice(chainId: Hex, { assetsPrice }: AssetFields<'assetsPrice'>): number {
  const coinId = SPOT_PRICES_SUPPORT_INFO[chainId];
  if (!coinId || !ETHER) return 0;
  const isEther = NATIVE_ASSETS[toEvmCaipChainId(chainId)]?.symbol === ETHER.symbol;
  return assetsPrice[coinId]?.price || (isEther && assetsPrice[ETHER.assetId]?.price) || 0;
}

import type { CryptoCurrency } from '@nembra/on-ramp-sdk';
import { formatAddressToAssetId } from '@nembra/primitives';
import { getCaipChainIdFromCryptoCurrency } from './chainIds';

/** The asset id of a token, from the provider's record of it. */
export function getAssetId(asset: CryptoCurrency | undefined): string | undefined {
  const chainId = getCaipChainIdFromCryptoCurrency(asset);
  return chainId && asset?.address ? formatAddressToAssetId(asset.address, chainId) : undefined;
}

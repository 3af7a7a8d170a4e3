import type { CryptoCurrency } from '@nembra/on-ramp-sdk';
import { formatAddressToAssetId } from '@nembra/primitives';
import { getCaipChainIdFromCryptoCurrency } from '~/util/ramps';

export function getAssetId(asset: CryptoCurrency): string | undefined {
  const chainId = getCaipChainIdFromCryptoCurrency(asset);
  return chainId && asset.address ? formatAddressToAssetId(asset.address, chainId) : undefined;
}

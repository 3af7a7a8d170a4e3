import type { CryptoCurrency } from '@nembra/on-ramp-sdk';
import { formatAddressToAssetId } from '@nembra/primitives';
import { getCaipChainIdFromCryptoCurrency } from '~/util/ramps';

/** The CAIP-19 id of a token from the aggregator's list. */
export function getAssetId(asset: CryptoCurrency): string | undefined {
  const chainId = getCaipChainIdFromCryptoCurrency(asset);
  return chainId && asset.address ? formatAddressToAssetId(asset.address, chainId) : undefined;
}

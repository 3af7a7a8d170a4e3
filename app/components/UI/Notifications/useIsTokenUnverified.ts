import { formatAddressToAssetId, getChainIdOfAsset } from '@nembra/primitives';
import { useIsContractUnverified } from '~/components/UI/Activity';
import type { TokenPicture } from './kinds/types';

/** Whether a token's name is only its own claim: anybody can send one that calls itself a dollar. */
export function useIsTokenUnverified(token: Pick<TokenPicture, 'address' | 'chainId'> | undefined): boolean {
  const assetId = token && formatAddressToAssetId(token.address, token.chainId)?.toLowerCase();
  const chainId = assetId ? getChainIdOfAsset(assetId) : 'eip155:1';
  return useIsContractUnverified({ chainId, address: assetId && token?.address, assetId });
}

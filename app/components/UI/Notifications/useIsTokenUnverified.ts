import { type ProcessedNotification, TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { formatAddressToAssetId, getChainIdOfAsset } from '@nembra/primitives';
import { useIsContractUnverified } from '~/components/UI/Activity';
import type { TokenPicture } from './kinds/types';

const TRANSFERS: readonly string[] = [TRIGGER_TYPES.ERC20_RECEIVED, TRIGGER_TYPES.ERC20_SENT];

/**
 * Whether the name of a token that was transferred is only its own claim. Anybody can send one that calls itself a dollar,
 * and its contract can also announce that the user has sent some, to an address that looks like a friend's.
 */
export function useIsTokenUnverified(
  { type }: Pick<ProcessedNotification, 'type'>,
  transferred: Pick<TokenPicture, 'address' | 'chainId'> | undefined,
): boolean {
  const token = TRANSFERS.includes(type) ? transferred : undefined;
  const assetId = token && formatAddressToAssetId(token.address, token.chainId)?.toLowerCase();
  const chainId = assetId ? getChainIdOfAsset(assetId) : 'eip155:1';
  return useIsContractUnverified({ chainId, address: assetId && token?.address, assetId });
}

import { type ProcessedNotification, TRIGGER_TYPES } from '@nembra/notification-services-controller';
import { formatAddressToAssetId, getChainIdOfAsset } from '@nembra/primitives';
import { useIsContractUnverified } from '~/components/UI/Activity';
import type { TokenPicture } from './kinds/types';

const TRANSFERS: readonly string[] = [TRIGGER_TYPES.ERC20_RECEIVED, TRIGGER_TYPES.ERC20_SENT];

/**
 * Whether a transferred token is in no token list, so that its name cannot be trusted. Anyone can send a token named
 * after the dollar. Its contract can even report a transfer from the user to an address that looks like a known
 * contact.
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

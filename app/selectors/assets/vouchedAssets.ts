import { canComeUnasked, DefaultTrackedAssets, isListedToken } from '@nembra/assets-controller';
import { buildEvmCaip19AssetId, entriesOf, formatAddressToAssetId, type Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { defaultTrackedAssets } from '~/platform/build-settings';
import type { RootState } from '~/store/types';
import { selectAssetsInfo, selectCustomAssets } from './assetsState';

/**
 * Assets whose names are verified: they are listed or default assets. Holding an asset is not enough, since anyone can
 * send a token with any name. Neither is accepting a token that a site suggests.
 */
export const selectKnownAssetIds = createSelector([selectAssetsInfo], (assetsInfo): ReadonlySet<string> => {
  const defaults = new DefaultTrackedAssets(defaultTrackedAssets);
  const known = entriesOf(assetsInfo).filter(([id, info]) => isListedToken(info) || defaults.isAlwaysListed(id));
  return new Set(known.map(([id]) => id));
});

/**
 * Verified assets and those that the user has added. This is sufficient for lists, where no payment or approval depends
 * on the name.
 */
export const selectVouchedAssetIds = createSelector(
  [selectKnownAssetIds, selectCustomAssets],
  (known, customAssets): ReadonlySet<string> => new Set([...known, ...Object.values(customAssets).flat()]),
);

export function selectIsTokenKnown(state: RootState, address: string | undefined, chainId: Hex): boolean {
  return address !== undefined && selectKnownAssetIds(state).has(buildEvmCaip19AssetId(address, chainId));
}

/**
 * Whether a token is unverified and may be unsolicited. Every list marks such a token, since it can copy another coin's
 * name and icon.
 */
export function selectIsTokenUnverified(
  state: RootState,
  { address, chainId, isNative }: { address?: string; chainId: string; isNative?: boolean },
): boolean {
  const assetId = isNative || !address ? undefined : formatAddressToAssetId(address, chainId);
  return assetId !== undefined && canComeUnasked(assetId) && !selectVouchedAssetIds(state).has(assetId);
}

/**
 * Whether a token's name is unverified, for payments. Unlike `selectIsTokenUnverified`, it does not accept tokens only
 * because the user has added them.
 */
export function selectIsNameUnfounded(
  state: RootState,
  { address, chainId }: { address: string; chainId: string },
): boolean {
  const assetId = formatAddressToAssetId(address, chainId);
  return assetId !== undefined && canComeUnasked(assetId) && !selectKnownAssetIds(state).has(assetId);
}

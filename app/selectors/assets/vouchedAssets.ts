import { canComeUnasked, DefaultTrackedAssets, isListedToken } from '@nembra/assets-controller';
import { buildEvmCaip19AssetId, entriesOf, formatAddressToAssetId, type Hex } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { defaultTrackedAssets } from '~/platform/build-settings';
import type { RootState } from '~/store/types';
import { selectAssetsInfo, selectCustomAssets } from './assetsState';

/**
 * The assets whose names are more than their own claim: listed or default. To be held is not enough, since anybody can send
 * anybody a token and choose its name, and neither is one tap on a token that a site suggests.
 */
const selectKnownAssetIds = createSelector([selectAssetsInfo], (assetsInfo): ReadonlySet<string> => {
  const defaults = new DefaultTrackedAssets(defaultTrackedAssets);
  const known = entriesOf(assetsInfo).filter(([id, info]) => isListedToken(info) || defaults.isAlwaysListed(id));
  return new Set(known.map(([id]) => id));
});

/** Those and what the user has added: enough for a list, where nobody is paid or allowed anything by its name. */
export const selectVouchedAssetIds = createSelector(
  [selectKnownAssetIds, selectCustomAssets],
  (known, customAssets): ReadonlySet<string> => new Set([...known, ...Object.values(customAssets).flat()]),
);

export function selectIsTokenKnown(state: RootState, address: string | undefined, chainId: Hex): boolean {
  return address !== undefined && selectKnownAssetIds(state).has(buildEvmCaip19AssetId(address, chainId));
}

/** A token that anybody may have sent, and nobody vouches for. Every list marks it: its name and disc may be just those of a coin. */
export function selectIsTokenUnverified(
  state: RootState,
  { address, chainId, isNative }: { address?: string; chainId: string; isNative?: boolean },
): boolean {
  const assetId = isNative || !address ? undefined : formatAddressToAssetId(address, chainId);
  return assetId !== undefined && canComeUnasked(assetId) && !selectVouchedAssetIds(state).has(assetId);
}

/** The same where somebody is about to pay for the token by its name: there it counts for nothing that the user has added it. */
export function selectIsNameUnfounded(
  state: RootState,
  { address, chainId }: { address: string; chainId: string },
): boolean {
  const assetId = formatAddressToAssetId(address, chainId);
  return assetId !== undefined && canComeUnasked(assetId) && !selectKnownAssetIds(state).has(assetId);
}

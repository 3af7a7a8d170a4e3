import { ASSETS_WATCHLIST_MAX_ASSETS, type AssetsWatchlist } from '@nembra/authenticated-user-storage';

export type WatchlistOperation =
  | { type: 'add' | 'remove'; assetIds: readonly string[] }
  /** All tokens that the user saw, in the new order. */
  | { type: 'order'; assetIds: readonly string[] };

export const isSameAsset = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();
export const includesAsset = (assetIds: readonly string[], assetId: string) =>
  assetIds.some((other) => isSameAsset(other, assetId));

/** Applies only the user's own change, so that it also works on a list that another phone has changed meanwhile. */
export function applyOperation(list: AssetsWatchlist, { type, assetIds }: WatchlistOperation): AssetsWatchlist {
  const { assets } = list;
  if (type === 'remove') return { ...list, assets: assets.filter((assetId) => !includesAsset(assetIds, assetId)) };
  if (type === 'add') {
    const added = assetIds.filter((assetId) => !includesAsset(assets, assetId));
    return { ...list, assets: [...assets, ...added].slice(0, Math.max(ASSETS_WATCHLIST_MAX_ASSETS, assets.length)) };
  }
  const ordered = assetIds.flatMap((assetId) => assets.find((stored) => isSameAsset(stored, assetId)) ?? []);
  return { ...list, assets: [...ordered, ...assets.filter((assetId) => !includesAsset(ordered, assetId))] };
}

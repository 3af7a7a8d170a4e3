import type { AssetsWatchlist } from '@nembra/authenticated-user-storage';
import { EngineHolder } from '~/core/Engine/holder';

export const EMPTY_BLOB: AssetsWatchlist = { assets: [], version: 1 };

export const tokenWatchlistQueryKeys = {
  all: ['tokenWatchlist'],
  blob: ['tokenWatchlist', 'blob'],
  hydrated: ['tokenWatchlist', 'hydrated'],
  suggested: (includesSpaceX: boolean) => ['tokenWatchlist', 'suggested', includesSpaceX ? 'with-spacex' : 'base'],
} as const;

/** The user's watchlist. Throws when it cannot be read, instead of returning an empty one. */
export async function readFromTokenWatchList(): Promise<AssetsWatchlist> {
  const { controllerMessenger } = EngineHolder;
  return (await controllerMessenger.call('AuthenticatedUserStorageService:getAssetsWatchlist')) ?? EMPTY_BLOB;
}

/** Reads, changes and writes the list as one step: another phone, or a quick second press, may have changed it. */
export async function changeTokenWatchList(
  change: (stored: AssetsWatchlist) => AssetsWatchlist,
): Promise<AssetsWatchlist> {
  let written = EMPTY_BLOB;
  await EngineHolder.controllerMessenger.call(
    'AuthenticatedUserStorageService:changeAssetsWatchlist',
    (stored) => {
      written = change(stored ?? EMPTY_BLOB);
      return written;
    },
    'mobile',
  );
  return written;
}

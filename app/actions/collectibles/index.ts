import type { Hex } from '@nembra/primitives';
import type { FavoriteCollectible } from '~/reducers/collectibles/types';

export const addFavoriteCollectible = (selectedAddress: string, chainId: Hex, collectible: FavoriteCollectible) =>
  ({ type: 'ADD_FAVORITE_COLLECTIBLE', selectedAddress, chainId, collectible }) as const;
export const removeFavoriteCollectible = (selectedAddress: string, chainId: Hex, collectible: FavoriteCollectible) =>
  ({ type: 'REMOVE_FAVORITE_COLLECTIBLE', selectedAddress, chainId, collectible }) as const;
export const setNftFetchingProgress = (isRunning: boolean) =>
  ({ type: 'SET_NFT_FETCHING_PROGRESS', isRunning }) as const;
/** Clears the favourites when the wallet is erased. */
export const forgetFavoriteCollectibles = () => ({ type: 'FORGET_FAVORITE_COLLECTIBLES' }) as const;

import { isSameAddress } from '@nembra/primitives';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { CollectiblesState, FavoriteCollectible } from './types';

export type * from './types';

type Action = CreatedActions<typeof import('~/actions/collectibles')>;
type Favoring = Extract<Action, { collectible: unknown }>;

const initialState: CollectiblesState = { favorites: {}, isNftFetchingProgress: false };

export const collectiblesReducer = createSliceReducer<CollectiblesState, Action>(initialState, {
  ADD_FAVORITE_COLLECTIBLE: (action, { favorites }) => ({
    favorites: change(favorites, action, (others, { address, tokenId }) => [...others, { address, tokenId }]),
  }),
  REMOVE_FAVORITE_COLLECTIBLE: (action, { favorites }) => ({
    favorites: change(favorites, action, (others) => others),
  }),
  SET_NFT_FETCHING_PROGRESS: ({ isRunning }) => ({ isNftFetchingProgress: isRunning }),
  FORGET_FAVORITE_COLLECTIBLES: () => ({ favorites: {} }),
});

function change(
  favorites: CollectiblesState['favorites'],
  { selectedAddress, chainId, collectible }: Favoring,
  toList: (others: FavoriteCollectible[], collectible: FavoriteCollectible) => FavoriteCollectible[],
): CollectiblesState['favorites'] {
  const owner = selectedAddress.toLowerCase();
  const chains = favorites[owner] ?? {};
  const others = (chains[chainId] ?? []).filter(
    ({ address, tokenId }) => tokenId !== collectible.tokenId || !isSameAddress(address, collectible.address),
  );
  return { ...favorites, [owner]: { ...chains, [chainId]: toList(others, collectible) } };
}

import type { NftIdentity } from '@nembra/nft-controller';
import type { Hex } from '@nembra/primitives';

export type FavoriteCollectible = Pick<NftIdentity, 'address' | 'tokenId'>;

export type CollectiblesState = {
  /** By account address in lower case, then by hex chain id. */
  favorites: Record<string, Record<Hex, FavoriteCollectible[]>>;
  isNftFetchingProgress: boolean;
};

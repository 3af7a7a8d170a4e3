/** Shows NFTs anywhere in the wallet. Their images and texts come from untrusted sources. */
export { getNftName, shortenTokenId } from './getNftName';
export { NftMediaView, type NftMediaViewProps } from './NftMediaView';
export { NftMediaTestIds } from './testIds';
export { useNftMedia } from './useNftMedia';
export { useOwnedNfts, useShownNfts } from './useOwnedNfts';

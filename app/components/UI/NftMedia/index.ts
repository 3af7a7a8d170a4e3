/** How an NFT is shown anywhere in the wallet. Its picture and its words are a stranger's. */
export { getNftName, shortenTokenId } from './getNftName';
export { NftMediaView, type NftMediaViewProps } from './NftMediaView';
export { NftMediaTestIds } from './testIds';
export { useNftMedia } from './useNftMedia';
export { useOwnedNfts, useShownNfts } from './useOwnedNfts';

export const NftMediaTestIds = {
  PICTURE: 'nft-picture',
  VIDEO: 'nft-video',
  FALLBACK: 'fallback-nft-with-token-id',
  IPFS_FALLBACK: 'fallback-nft-ipfs',
} as const;

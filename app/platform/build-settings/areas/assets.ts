import { type AreaSettings, pagesOf, world } from '../environment';

export const assetsSettings = {
  pricesUrl: [process.env.EXPO_PUBLIC_PRICES_URL, `${world}/prices`],
  tokensUrl: [process.env.EXPO_PUBLIC_TOKENS_URL, `${world}/tokens`],
  accountsUrl: [process.env.EXPO_PUBLIC_ACCOUNTS_URL, `${world}/accounts`],
  /** The socket over which balances and candles come as they change. */
  gatewayUrl: [process.env.EXPO_PUBLIC_GATEWAY_URL, `${world.replace(/^http/, 'ws')}/gateway/v1`],
  tokenIconsUrl: [process.env.EXPO_PUBLIC_TOKEN_ICONS_URL, `${world}/icons`],
  /** The index of NFTs. */
  nftsUrl: [process.env.EXPO_PUBLIC_NFTS_URL, `${world}/nfts`],
  /** Where NFTs are traded, and where those of test networks are. */
  nftMarketUrl: [process.env.EXPO_PUBLIC_NFT_MARKET_URL, pagesOf('nfts')],
  nftTestMarketUrl: [process.env.EXPO_PUBLIC_NFT_TEST_MARKET_URL, pagesOf('nfts')],
  /** The gateway until the user chooses another. A content id is appended, so it ends with a slash. */
  ipfsGatewayUrl: [process.env.EXPO_PUBLIC_IPFS_GATEWAY_URL, `${world}/ipfs/`],
} satisfies AreaSettings;

import { type AreaSettings, pagesOf, world } from '../environment';

export const assetsSettings = {
  pricesUrl: [process.env.EXPO_PUBLIC_PRICES_URL, `${world}/prices`],
  tokensUrl: [process.env.EXPO_PUBLIC_TOKENS_URL, `${world}/tokens`],
  accountsUrl: [process.env.EXPO_PUBLIC_ACCOUNTS_URL, `${world}/accounts`],
  /** The WebSocket for live balances and candles. */
  gatewayUrl: [process.env.EXPO_PUBLIC_GATEWAY_URL, `${world.replace(/^http/, 'ws')}/gateway/v1`],
  tokenIconsUrl: [process.env.EXPO_PUBLIC_TOKEN_ICONS_URL, `${world}/icons`],
  /** The service that indexes NFTs. */
  nftsUrl: [process.env.EXPO_PUBLIC_NFTS_URL, `${world}/nfts`],
  /** The NFT marketplace, and the one for test networks. */
  nftMarketUrl: [process.env.EXPO_PUBLIC_NFT_MARKET_URL, pagesOf('nfts')],
  nftTestMarketUrl: [process.env.EXPO_PUBLIC_NFT_TEST_MARKET_URL, pagesOf('nfts')],
  /** The default IPFS gateway. It ends with a slash, since a content id is appended. */
  ipfsGatewayUrl: [process.env.EXPO_PUBLIC_IPFS_GATEWAY_URL, `${world}/ipfs/`],
} satisfies AreaSettings;

import { type AreaSettings, world } from '../environment';

export const perpsSettings = {
  /** The exchange for perpetuals, and its test network. Their sockets are at /ws. */
  perpsApiUrl: [process.env.EXPO_PUBLIC_PERPS_API_URL, `${world}/hyperliquid/mainnet`],
  perpsTestnetApiUrl: [process.env.EXPO_PUBLIC_PERPS_TESTNET_API_URL, `${world}/hyperliquid/testnet`],
  /**
   * Where the exchange takes dollars in, as JSON, by network: the chain, the contract of the bridge and that of the
   * token.
   */
  perpsBridges: [
    process.env.EXPO_PUBLIC_PERPS_BRIDGES,
    '{"mainnet":{"chainId":42161,"bridge":"0x2df1c51e09aecf9cacb7bc98cb1742757f163df7","token":"0xaf88d065e77c8cC2239327C5EDb3A432268e5831"},"testnet":{"chainId":421614,"bridge":"0x08cfc1b6b2dcf36a1480b99353a354aa8ac56f89","token":"0x1baAbB04529D43a73232B713C0FE471f7c7334d5"}}',
  ],
  /** Describes the markets: /v1/perpetuals and, with prices, /v2/perpetuals. */
  perpsTerminalUrl: [process.env.EXPO_PUBLIC_PERPS_TERMINAL_URL, `${world}/perps-terminal`],
  /** Is told of positions that were opened and closed. */
  perpsDataLakeUrl: [process.env.EXPO_PUBLIC_PERPS_DATA_LAKE_URL, `${world}/perps-data-lake`],
  /** The logos of the markets' assets, and those of the exchange itself. A file's name is appended to each. */
  perpsIconsUrl: [process.env.EXPO_PUBLIC_PERPS_ICONS_URL, `${world}/icons/perps/`],
  perpsExchangeIconsUrl: [process.env.EXPO_PUBLIC_PERPS_EXCHANGE_ICONS_URL, `${world}/icons/coins/`],
} satisfies AreaSettings;

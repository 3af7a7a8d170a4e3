import { type AreaSettings, world } from '../environment';

export const perpsSettings = {
  /** The perpetuals exchange and its test network. Their WebSockets are at /ws. */
  perpsApiUrl: [process.env.EXPO_PUBLIC_PERPS_API_URL, `${world}/hyperliquid/mainnet`],
  perpsTestnetApiUrl: [process.env.EXPO_PUBLIC_PERPS_TESTNET_API_URL, `${world}/hyperliquid/testnet`],
  /** The exchange's deposit bridges, as JSON by network: chain, bridge contract and token contract. */
  perpsBridges: [
    process.env.EXPO_PUBLIC_PERPS_BRIDGES,
    '{"mainnet":{"chainId":42161,"bridge":"0x2df1c51e09aecf9cacb7bc98cb1742757f163df7","token":"0xaf88d065e77c8cC2239327C5EDb3A432268e5831"},"testnet":{"chainId":421614,"bridge":"0x08cfc1b6b2dcf36a1480b99353a354aa8ac56f89","token":"0x1baAbB04529D43a73232B713C0FE471f7c7334d5"}}',
  ],
  /** The service for market details: /v1/perpetuals, and with prices /v2/perpetuals. */
  perpsTerminalUrl: [process.env.EXPO_PUBLIC_PERPS_TERMINAL_URL, `${world}/perps-terminal`],
  /** The service to which opened and closed positions are reported. */
  perpsDataLakeUrl: [process.env.EXPO_PUBLIC_PERPS_DATA_LAKE_URL, `${world}/perps-data-lake`],
  /** The logos of the markets' assets, and the exchange's own ones. A file name is appended to each URL. */
  perpsIconsUrl: [process.env.EXPO_PUBLIC_PERPS_ICONS_URL, `${world}/icons/perps/`],
  perpsExchangeIconsUrl: [process.env.EXPO_PUBLIC_PERPS_EXCHANGE_ICONS_URL, `${world}/icons/coins/`],
} satisfies AreaSettings;

import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { PerpsNetwork } from '../types/records';

/** The exchange's rules for perpetuals: a price has at most 5 figures and 6 - szDecimals decimals, or is whole. */
export const DECIMAL_PRECISION_CONFIG = {
  MaxPriceDecimals: 6,
  MaxSignificantFigures: 5,
  /** Used for a market whose own decimals are not known. */
  FallbackSizeDecimals: 4,
} as const;

/** The smallest order in dollars. The exchange accepts less only to close a whole position. */
export const TRADING_DEFAULTS = { amount: { mainnet: 10, testnet: 10 } } as const;

export const HYPERLIQUID_TWAP_LIMITS = { MinDurationMinutes: 5, MaxDurationMinutes: 1_440 } as const;

/** The largest order in dollars, by the market's leverage. */
export const HYPERLIQUID_ORDER_LIMITS = {
  MarketOrderLimits: {
    HighLeverage: 15_000_000,
    MediumHighLeverage: 5_000_000,
    MediumLeverage: 2_000_000,
    LowLeverage: 500_000,
  },
  LimitOrderMultiplier: 10,
} as const;

/** The ids of perpetuals: the index on the main DEX; on others 100000 + the DEX's index x 10000 + the index there. */
export const HIP3_ASSET_ID_CONFIG = { BaseAssetId: 100_000, DexMultiplier: 10_000 } as const;

export const HIP3_FEE_CONFIG = {
  PerpDexsCacheTtlMs: 300_000,
  DefaultDeployerFeeScale: 1,
  GrowthModeScale: 0.1,
} as const;

export const HIP3_MARGIN_CONFIG = {
  /** Adds a margin, since the price may move before the order arrives. */
  BufferMultiplier: 1.01,
} as const;

/** The DEXs of a market snapshot: on mainnet those of the market allowlist, on testnet `EnabledDexs`. */
export const MAINNET_HIP3_CONFIG = { AutoDiscoverAll: false } as const;
export const TESTNET_HIP3_CONFIG = { AutoDiscoverAll: false, EnabledDexs: ['main'] } as const;

/** The builder fee that the app charges if the build names a builder: as a fraction, and in tenths of a basis point. */
export const BUILDER_FEE_CONFIG = { MaxFeeDecimal: 0.001, MaxFeeTenthsBps: 100 } as const;

export const ABSTRACTION_MODE_REFRESH_THROTTLE_MS = 60_000;

export const HYPERLIQUID_TRANSPORT_CONFIG = {
  timeout: 10_000,
  // Without a limit the socket retries forever, and the user is never told that the connection is lost.
  reconnect: { maxRetries: 10, connectionTimeout: 10_000 },
} as const;

export const USDC_SYMBOL = 'USDC';
export const USDC_NAME = 'USD Coin';
export const USDC_DECIMALS = 6;
/** The name of the perps balance's currency on screens. */
export const PERPS_COLLATERAL_SYMBOL = 'USDC';
export const ZERO_BALANCE = '0x0';

export const ARBITRUM_MAINNET_CHAIN_ID = '42161';
export const ARBITRUM_TESTNET_CHAIN_ID = '421614';
export const HYPERLIQUID_MAINNET_CHAIN_ID = '0x3e7';
export const USDC_ARBITRUM_MAINNET_ADDRESS: Hex = '0xaf88d065e77c8cC2239327C5EDb3A432268e5831';
export const USDC_ARBITRUM_TESTNET_ADDRESS: Hex = '0x1baAbB04529D43a73232B713C0FE471f7c7334d5';

const usdcOn = (chainId: string, address: Hex): CaipAssetType => `eip155:${chainId}/erc20:${address}`;

/** The assets for deposits and withdrawals. The withdrawal form sends the ids of `usdc`. */
export const HYPERLIQUID_ASSET_CONFIGS: Readonly<Record<string, Record<PerpsNetwork, CaipAssetType>>> = {
  usdc: {
    mainnet: usdcOn(ARBITRUM_MAINNET_CHAIN_ID, USDC_ARBITRUM_MAINNET_ADDRESS),
    testnet: usdcOn(ARBITRUM_TESTNET_CHAIN_ID, USDC_ARBITRUM_TESTNET_ADDRESS),
  },
};

/** The contracts that accept deposits, unless the build names others. */
export const HYPERLIQUID_BRIDGE_CONTRACTS: Readonly<
  Record<PerpsNetwork, { chainId: CaipChainId; contractAddress: Hex }>
> = {
  mainnet: {
    chainId: `eip155:${ARBITRUM_MAINNET_CHAIN_ID}`,
    contractAddress: '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7',
  },
  testnet: {
    chainId: `eip155:${ARBITRUM_TESTNET_CHAIN_ID}`,
    contractAddress: '0x08cfc1b6b2dcf36a1480b99353a354aa8ac56f89',
  },
};

/** The exchange's explorer pages for accounts. */
export const HYPERLIQUID_EXPLORERS: Readonly<Record<PerpsNetwork, string>> = {
  mainnet: 'https://app.hyperliquid.xyz/explorer',
  testnet: 'https://app.hyperliquid-testnet.xyz/explorer',
};

export const DEPOSIT_CONSTANTS = {
  // The bridge loses deposits below this.
  MinAmount: '5',
  FeeAmount: 0,
  FeeToken: USDC_SYMBOL,
  EstimatedMinutes: 1,
} as const;

export const WITHDRAWAL_CONSTANTS = {
  /** Slightly more than the fee, or nothing would arrive. */
  DefaultMinAmount: '1.01',
  DefaultFeeAmount: 1,
  DefaultFeeToken: USDC_SYMBOL,
} as const;

export const HYPERLIQUID_WITHDRAWAL_MINUTES = 5;

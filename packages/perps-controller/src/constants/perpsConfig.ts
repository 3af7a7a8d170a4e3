import type { PerpsMarketCategory } from '../types/records';

/** How much the perps screens show. Stored: add, never change. */
export enum PerpsMode {
  Lite = 'lite',
  Pro = 'pro',
}

export const DEFAULT_PERPS_MODE = PerpsMode.Lite;

export type PerpsSideFilter = 'all' | 'long' | 'short';
export type PerpsSortDirection = 'asc' | 'desc';

export type PerpsProLayoutPreferences = {
  chartExpanded: boolean;
  ordersSideFilter: PerpsSideFilter;
  ordersSortField: 'orderValue' | 'size' | 'price' | 'time';
  ordersSortDirection: PerpsSortDirection;
  positionsSideFilter: PerpsSideFilter;
  positionsSortField: 'positionValue' | 'unrealizedPnl' | 'fundingRate';
  positionsSortDirection: PerpsSortDirection;
};

export const DEFAULT_PRO_LAYOUT_PREFERENCES: Readonly<PerpsProLayoutPreferences> = {
  chartExpanded: false,
  ordersSideFilter: 'all',
  ordersSortField: 'time',
  ordersSortDirection: 'desc',
  positionsSideFilter: 'all',
  positionsSortField: 'positionValue',
  positionsSortDirection: 'desc',
};

export const PERPS_CONSTANTS = {
  /** The tag for this feature in error reports. */
  FeatureName: 'perps',

  ConnectionTimeoutMs: 10_000,
  ConnectionAttemptTimeoutMs: 30_000,
  /** How long the connection stays open after the last perps screen closes. */
  ConnectionGracePeriodMs: 20_000,
  ConnectRetryDelayMs: 1_000,
  ReconnectionCleanupDelayMs: 500,
  InitialDataDelayMs: 100,
  WebsocketPingTimeoutMs: 5_000,
  ForegroundPingRetryDelayMs: 1_500,
  NetworkRestoreRetryBaseMs: 2_000,
  NetworkRestoreMaxRetries: 5,

  /** Used for a market whose own limit is not known. */
  DefaultMaxLeverage: 3,

  FallbackPriceDisplay: '$---',
  FallbackDataDisplay: '--',
  ZeroAmountDisplay: '$0',
  ZeroAmountDetailedDisplay: '$0.00',

  RecentlyViewedMarketsLimit: 10,
  RecentlyViewedMarketsTtlMs: 30 * 86_400_000,
  WatchlistMarketsLimit: 100,
  /** Marks the perps balance in a list of tokens. */
  PerpsBalanceTokenDescription: 'perps-balance',
} as const;

export const PERFORMANCE_CONFIG = {
  MarketDataCacheDurationMs: 300_000,
  MaxLeverageCacheDurationMs: 3_600_000,
  PerpsRestCoalesceTtlMs: 5_000,
  PerpsCandleCoalesceTtlMs: 5_000,
  CandleConnectDebounceMs: 300,
  CandleTeardownDelayMs: 5_000,
  NavigationParamsDelayMs: 100,
  PointsCalculationCacheDurationMs: 300_000,
  SlippageEstimateBookLevels: 20,
  SlippageEstimateThrottleMs: 500,
  LoggingMarkers: { WebsocketPerformance: 'PERPS_WS_PERF', SentryPerformance: 'PERPS_TRACE_PERF' },
} as const;

/** Basis points in 100%. */
export const BASIS_POINTS_DIVISOR = 10_000;

export const ORDER_SLIPPAGE_CONFIG = {
  DefaultMarketSlippageBps: 300,
  /** A stop has to sell into a falling market, so it accepts more slippage. */
  DefaultTpslSlippageBps: 1_000,
  DefaultLimitSlippageBps: 100,
} as const;

/** The bounds are multiples of the step, and the step divides what the screens offer: 50, 200 and 300. */
export const MAX_SLIPPAGE_BOUNDS = { MinBps: 10, MaxBps: 1_000, StepBps: 10 } as const;

/** The share of the largest possible order held back, in case the price moves before it arrives. */
export const MAX_ORDER_MARGIN_BUFFER = 0.01;

export const VALIDATION_THRESHOLDS = {
  /** A price further from the mark than this fraction counts as deviated. */
  PriceDeviation: 0.1,
} as const;

export const SCALE_ORDER_COUNT = { min: 2, max: 20 } as const;

export const CHASE_ORDER_CONFIG = {
  DefaultIntervalMs: 3_000,
  MinIntervalMs: 1_000,
  DefaultMaxDurationMs: 300_000,
  DefaultMaxRepricings: 60,
  MaxActiveSessions: 3,
} as const;

export const STOP_LOSS_PROMPT_CONFIG = { PositionMinAgeMs: 120_000 } as const;

export const TP_SL_CONFIG = { UsePositionBoundTpsl: true } as const;

export const FUNDING_RATE_CONFIG = { PercentageMultiplier: 100, Decimals: 4 } as const;

export const MARKET_SORTING_CONFIG = {
  SortFields: {
    Volume: 'volume',
    PriceChange: 'priceChange',
    FundingRate: 'fundingRate',
    OpenInterest: 'openInterest',
  },
  DefaultSortOptionId: 'volume',
  /** Largest values first. */
  DefaultDirection: 'desc',
} as const;

export type PerpsSortField = (typeof MARKET_SORTING_CONFIG.SortFields)[keyof typeof MARKET_SORTING_CONFIG.SortFields];

export const MarketCategory = {
  CryptoCurrency: 'crypto',
  Stock: 'stock',
  PreIpo: 'pre-ipo',
  Forex: 'forex',
  Commodity: 'commodity',
  Index: 'index',
  Etf: 'etf',
} as const satisfies Record<string, PerpsMarketCategory>;

export const MARKET_CATEGORIES: readonly PerpsMarketCategory[] = Object.values(MarketCategory);

export const TERMINAL_API_CONFIG = { FetchTimeoutMs: 5_000, MaxPayloadBytes: 1_048_576 } as const;

export const PROVIDER_CONFIG = { DefaultProvider: 'hyperliquid', MYX_TESTNET_ONLY: false } as const;

/** Disk keys of the last known markets and user data. The controller and the streams write the same two entries. */
export const PERPS_DISK_CACHE_MARKETS = 'perps-disk-cache-markets';
export const PERPS_DISK_CACHE_USER_DATA = 'perps-disk-cache-user-data';
export const PERPS_DISK_CACHE_THROTTLE_MS = 30_000;

/** The steps of a withdrawal's progress bar, in percent. */
export const WITHDRAWAL_PROGRESS_STAGES = [25, 35, 45, 55, 65, 75, 85, 98] as const;

export const PERPS_TRANSACTIONS_HISTORY_CONSTANTS = {
  FLASH_LIST_DRAW_DISTANCE: 200,
  FLASH_LIST_SCROLL_EVENT_THROTTLE: 16,
  LIST_ITEM_SELECTOR_OPACITY: 0.7,
  DEFAULT_FUNDING_HISTORY_DAYS: 365,
  FUNDING_HISTORY_PAGE_WINDOW_DAYS: 30,
  FUNDING_HISTORY_API_LIMIT: 500,
  MIN_SPLIT_WINDOW_MS: 3_600_000,
} as const;

export const PERPS_GTM_WHATS_NEW_MODAL = 'perps-gtm-whats-new-modal';
export const PERPS_GTM_MODAL_ENGAGE = 'perps-gtm-modal-engage';
export const PERPS_GTM_MODAL_DECLINE = 'perps-gtm-modal-decline';

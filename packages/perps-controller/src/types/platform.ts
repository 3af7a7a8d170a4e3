import type { CaipChainId, Hex } from '@nembra/primitives';
import type { PerpsMarketMetadata } from '../services/TerminalMarketService';
import type { PerpsSnapshotRequest } from './context';
import type { PerpsProvider } from './provider';
import type { PerpsMarketData, PerpsNetwork, PerpsOrderParams } from './records';

export type PerpsErrorOptions = {
  tags?: Record<string, string>;
  context?: { name: string; data?: Record<string, unknown> };
};

export type PerpsDebugLogger = { log(message: string, data?: unknown): void };

/** The app's services for the controller, its services and providers. The loggers never throw. */
export type PerpsPlatformDependencies = {
  logger: { error(error: Error, options?: PerpsErrorOptions): void };
  debugLogger: PerpsDebugLogger;
  metrics: { isEnabled(): boolean; trackPerpsEvent(eventName: string, properties: Record<string, unknown>): void };
  tracer: {
    trace(request: { name: string; id: string; op: string; tags?: Record<string, string | number | boolean> }): void;
    endTrace(request: { name: string; id: string; data?: Record<string, string | number | boolean> }): void;
    setMeasurement(name: string, value: number, unit: 'millisecond'): void;
  };
  performance: { now(): number };
  streamManager: { pauseChannel(name: string): void; resumeChannel(name: string): void; clearAllChannels(): void };
  cacheInvalidator: { invalidate(what: { cacheType: string }): void; invalidateAll(): void };
  diskCache: PerpsDiskCache;
  featureFlags: { validateVersionGated(flag: unknown): boolean | undefined };
  marketDataFormatters: PerpsMarketDataFormatters;
  /** Called for each order that the exchange accepted. Runs in the background and never rejects. */
  notifyOfOrder?(order: PerpsPlacedOrder): void;
  terminalApi?: { globalSnapshotUrl?: string; marketDataUrl?: string };
  terminalMarketService?: {
    fetchGlobalSnapshot?(request: PerpsSnapshotRequest): Promise<PerpsMarketData[]>;
    /** The terminal's additions to the exchange's markets, by symbol. */
    fetchMetadata?(): Promise<ReadonlyMap<string, PerpsMarketMetadata>>;
  };
};

/** An accepted order, for notifications about what happens to it. */
export type PerpsPlacedOrder = Pick<PerpsOrderParams, 'symbol' | 'isBuy' | 'size' | 'orderType'> & {
  orderId: string;
  isTestnet: boolean;
};

/** Stores strings by key. Reads are synchronous, so that the first screen need not wait. */
export type PerpsDiskCache = {
  getItemSync(key: string): string | null;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

export type PerpsMarketDataFormatters = {
  formatPerpsFiat(value: number | string, options?: { ranges?: unknown }): string;
  priceRangesUniversal: unknown;
  formatVolume(value: number | string): string;
  /** "+2.50%" for 2.5. */
  formatPercentage(value: number): string;
};

/** The network on which the exchange accepts deposits, with the addresses of its bridge and of USDC. */
export type PerpsDepositBridge = { chainId: CaipChainId; contractAddress: Hex; tokenAddress: Hex };

/** The class with which another package creates its provider. */
export type PerpsProviderClass = new (options: {
  isTestnet: boolean;
  platformDependencies: PerpsPlatformDependencies;
  messenger: unknown;
  myxAuthConfig: { appId: string; apiSecret: string; brokerAddress: string };
}) => PerpsProvider;

export type PerpsClientConfig = {
  hyperliquid: {
    apiUrls: Record<PerpsNetwork, string>;
    bridges: Record<PerpsNetwork, PerpsDepositBridge>;
  };
  /** Receives reports of opened and closed positions. Without an address nothing is reported. */
  dataLakeUrl?: string;
  /** Loads the MYX provider's package, if the build contains it. */
  loadMYXProvider?(): Promise<PerpsProviderClass>;
  fallbackBlockedRegions: string[];
  fallbackHip3Enabled: boolean;
  fallbackHip3AllowlistMarkets: string[];
  fallbackHip3BlocklistMarkets: string[];
  providerCredentials: {
    /** Without an address no builder fee is charged. */
    hyperliquid: { builderAddressTestnet: string; builderAddressMainnet: string };
    myx: {
      enabled: boolean;
      appIdTestnet: string;
      apiSecretTestnet: string;
      brokerAddressTestnet: string;
      appIdMainnet: string;
      apiSecretMainnet: string;
      brokerAddressMainnet: string;
    };
  };
};

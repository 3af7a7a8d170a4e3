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

/** What the app lends to the controller, its services and its providers. Neither logger ever fails. */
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
  /** Is told of each order that the exchange has taken. Nobody waits for it, and it never fails. */
  notifyOfOrder?(order: PerpsPlacedOrder): void;
  terminalApi?: { globalSnapshotUrl?: string; marketDataUrl?: string };
  terminalMarketService?: {
    fetchGlobalSnapshot?(request: PerpsSnapshotRequest): Promise<PerpsMarketData[]>;
    /** What the terminal adds to the markets of the exchange, by symbol. */
    fetchMetadata?(): Promise<ReadonlyMap<string, PerpsMarketMetadata>>;
  };
};

/** An order that the exchange has taken, for who tells the user what becomes of it. */
export type PerpsPlacedOrder = Pick<PerpsOrderParams, 'symbol' | 'isBuy' | 'size' | 'orderType'> & {
  orderId: string;
  isTestnet: boolean;
};

/** Texts by key, read at once: the first screen does not wait for them. */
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

/** Where dollars enter the exchange: the contract that takes them, and that of the dollars themselves. */
export type PerpsDepositBridge = { chainId: CaipChainId; contractAddress: Hex; tokenAddress: Hex };

/** How another package makes its provider, with what the controller has to give. */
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
  /** Is told of positions that were opened and closed. Nobody is, without an address. */
  dataLakeUrl?: string;
  /** Loads the package of the MYX exchange, where a build has one. */
  loadMYXProvider?(): Promise<PerpsProviderClass>;
  fallbackBlockedRegions: string[];
  fallbackHip3Enabled: boolean;
  fallbackHip3AllowlistMarkets: string[];
  fallbackHip3BlocklistMarkets: string[];
  providerCredentials: {
    /** Without an address no builder fee is asked for. */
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

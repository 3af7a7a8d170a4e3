import type { PerpsSnapshotRequest } from './context';
import type { PerpsMarketData } from './records';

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
  terminalApi?: { globalSnapshotUrl?: string; marketDataUrl?: string };
  terminalMarketService?: { fetchGlobalSnapshot?(request: PerpsSnapshotRequest): Promise<PerpsMarketData[]> };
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

export type PerpsClientConfig = {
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

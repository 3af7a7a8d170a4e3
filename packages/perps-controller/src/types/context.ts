import type { PerpsAccountReadParams } from './provider';
import type { PerpsAccountState, PerpsNetwork, PerpsOrder, PerpsPosition, PerpsProviderId } from './records';

/** The part of the controller's state that services write. */
export type PerpsServiceState = {
  lastUpdateTimestamp: number;
  lastError: string | null;
  accountState: PerpsAccountState | null;
};

/** The offered markets of HIP-3 DEXs, and the source of these lists. */
export type PerpsHip3Config = {
  enabled: boolean;
  /** Market patterns. An empty list allows every market. */
  allowlistMarkets: string[];
  blocklistMarkets: string[];
  source: PerpsConfigSource;
};

export type PerpsConfigSource = 'remote' | 'fallback';

/** A request for market prices to the terminal back end; "main" is the main DEX. */
export type PerpsSnapshotRequest = { provider: 'hyperliquid'; network: PerpsNetwork; enabledDexes: string[] };

/** Passed by the controller to a service for one call. */
export type PerpsServiceContext = {
  tracingContext: { provider: PerpsProviderId; isTestnet: boolean };
  errorContext: { controller: 'PerpsController'; method: string };
  stateManager?: { update(change: (state: PerpsServiceState) => void): void; getState(): PerpsServiceState };

  /** Throws once another account, network or provider is selected. Called just before anything is sent. */
  checkTrader?(): void;
  /** Where the user came from: default properties for events. */
  attribution?: Record<string, unknown>;
  saveTradeConfiguration?(symbol: string, leverage: number): void;
  getOpenOrders?(params?: PerpsAccountReadParams): Promise<PerpsOrder[]>;
  getPositions?(): Promise<PerpsPosition[]>;
  globalSnapshot?: {
    request: PerpsSnapshotRequest;
    isCurrent(): boolean;
    isMarketAllowed(symbol: string): boolean;
    /** Whether the snapshot covers every DEX with offered markets. */
    isWhole: boolean;
  };

  getBlockedRegionList?(): { list: string[]; source: PerpsConfigSource };
  setBlockedRegionList?(list: string[], source: PerpsConfigSource): void;
  refreshEligibility?(): Promise<void>;

  getHip3Config?(): PerpsHip3Config;
  setHip3Config?(changes: Partial<PerpsHip3Config>): void;
  incrementHip3ConfigVersion?(): number;
};

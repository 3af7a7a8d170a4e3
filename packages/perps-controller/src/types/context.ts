import type { PerpsAccountReadParams } from './provider';
import type { PerpsAccountState, PerpsNetwork, PerpsOrder, PerpsPosition, PerpsProviderId } from './records';

/** What the services write of the controller's state. */
export type PerpsServiceState = {
  lastUpdateTimestamp: number;
  lastError: string | null;
  accountState: PerpsAccountState | null;
};

/** Which markets of HIP-3 DEXs are offered, and who said so. */
export type PerpsHip3Config = {
  enabled: boolean;
  /** Market patterns. An empty list allows every market. */
  allowlistMarkets: string[];
  blocklistMarkets: string[];
  source: PerpsConfigSource;
};

export type PerpsConfigSource = 'remote' | 'fallback';

/** What the terminal back end is asked for: "main" is the main DEX. */
export type PerpsSnapshotRequest = { provider: 'hyperliquid'; network: PerpsNetwork; enabledDexes: string[] };

/** What the controller lends a service for one call. */
export type PerpsServiceContext = {
  tracingContext: { provider: PerpsProviderId; isTestnet: boolean };
  errorContext: { controller: 'PerpsController'; method: string };
  stateManager?: { update(change: (state: PerpsServiceState) => void): void; getState(): PerpsServiceState };

  /** Fails once another account, network or provider has been chosen: called right before anything is handed over. */
  checkTrader?(): void;
  /** Where the user has come from, to be laid under the properties of an event. */
  attribution?: Record<string, unknown>;
  saveTradeConfiguration?(symbol: string, leverage: number): void;
  getOpenOrders?(params?: PerpsAccountReadParams): Promise<PerpsOrder[]>;
  getPositions?(): Promise<PerpsPosition[]>;
  globalSnapshot?: {
    request: PerpsSnapshotRequest;
    isCurrent(): boolean;
    isMarketAllowed(symbol: string): boolean;
    /** Whether no other DEX has markets that are offered. */
    isWhole: boolean;
  };

  getBlockedRegionList?(): { list: string[]; source: PerpsConfigSource };
  setBlockedRegionList?(list: string[], source: PerpsConfigSource): void;
  refreshEligibility?(): Promise<void>;

  getHip3Config?(): PerpsHip3Config;
  setHip3Config?(changes: Partial<PerpsHip3Config>): void;
  incrementHip3ConfigVersion?(): number;
};

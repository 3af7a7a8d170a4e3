import {
  buildProviderCacheKey,
  PERFORMANCE_CONFIG,
  PERPS_CONSTANTS,
  type PerpsMarketData,
  PROVIDER_CONFIG,
} from '@nembra/perps-controller';
import { DevLogger } from '~/util/logger';
import { isTerminalOn } from '../terminalAddresses';
import { StreamChannel } from './StreamChannel';
import type { ChannelOptions } from './types';

const LONGEST_RETRY_MS = 30_000;
const UNDESCRIBED_RETRY_MS = 5_000;

type Markets = PerpsMarketData[];
type Options = ChannelOptions & {
  /** The terminal's address for all markets with prices. Undefined when the exchange is used instead. */
  getTerminalGlobalSnapshotUrl(): string | undefined;
  /** Whether requests are forbidden, because basic functionality is off. */
  isOffline(): boolean;
};

/** The list of markets. It is fetched regularly, while live prices have their own channel. */
export class MarketDataChannel extends StreamChannel<Markets> {
  protected readonly name = 'MarketDataChannel';
  readonly CACHE_DURATION = PERFORMANCE_CONFIG.MarketDataCacheDurationMs;
  readonly #options: Options;
  #markets: Markets | undefined;
  #cachedSourceKey: string | null = null;
  #lastFetchTime = 0;
  #fetchPromise: Promise<void> | null = null;
  /** The source of the running request. */
  #fetchSourceKey = '';
  #fetchGeneration = 0;
  #failures = 0;
  /** How many lists in a row arrived without categories. */
  #undescribed = 0;

  constructor(options: Options) {
    super(options);
    this.#options = options;
  }

  #getProviderId() {
    return this.ports.getController()?.state.activeProvider ?? PROVIDER_CONFIG.DefaultProvider;
  }

  isGlobalSnapshotActive(): boolean {
    return Boolean(this.#options.getTerminalGlobalSnapshotUrl()) && this.#getProviderId() === 'hyperliquid';
  }

  isCompleteGlobalSnapshot(markets: readonly PerpsMarketData[]): boolean {
    return markets.length > 0 && markets.every(({ dataSource }) => dataSource === 'terminal-global-snapshot-mark');
  }

  /** Identifies the list's source: it changes with the provider, network or back end. */
  getCurrentSourceKey(): string {
    const { isTestnet = false } = this.ports.getController()?.state ?? {};
    const direct = isTerminalOn() ? 'terminal' : 'direct';
    const source = this.isGlobalSnapshotActive() ? 'global-snapshot' : direct;
    return `${buildProviderCacheKey(this.#getProviderId(), isTestnet)}:${source}`;
  }

  connect(): void {
    if (this.#options.isOffline()) return;
    if (!this.isGlobalSnapshotActive()) {
      if (!this.ensureReady()) return;
      if (this.ports.connection.isCurrentlyConnecting()) {
        this.deferConnect(PERPS_CONSTANTS.ConnectRetryDelayMs);
        return;
      }
    }
    const sourceKey = this.getCurrentSourceKey();
    if (this.#cachedSourceKey && this.#cachedSourceKey !== sourceKey) {
      DevLogger.log('PerpsStreamManager: Provider/network/flag changed, invalidating cache', {
        from: this.#cachedSourceKey,
        to: sourceKey,
      });
      this.emptyCache();
    }
    const providerId = this.#getProviderId();
    const cacheAgeMs = Date.now() - this.#lastFetchTime;
    if (this.#markets && cacheAgeMs >= 0 && cacheAgeMs <= this.CACHE_DURATION) {
      DevLogger.log('PerpsStreamManager: Using cached market data', {
        cacheAgeMs,
        cacheAgeSeconds: Math.round(cacheAgeMs / 1_000),
        marketCount: this.#markets.length,
        cacheValidForMs: this.CACHE_DURATION - cacheAgeMs,
        providerId,
      });
      return;
    }
    DevLogger.log('PerpsStreamManager: Cache miss or stale', {
      hasCached: Boolean(this.#markets),
      cacheAgeMs: this.#markets ? cacheAgeMs : null,
      cacheExpired: Boolean(this.#markets),
      cacheDurationMs: this.CACHE_DURATION,
      providerId,
    });
    this.#fetch().catch(() =>
      this.deferConnect(Math.min(PERPS_CONSTANTS.ConnectRetryDelayMs * 2 ** this.#failures, LONGEST_RETRY_MS)),
    );
  }

  #fetch(): Promise<void> {
    const sourceKey = this.getCurrentSourceKey();
    // A running request to another source is ignored when it ends.
    if (this.#fetchPromise && this.#fetchSourceKey === sourceKey) return this.#fetchPromise;
    this.#fetchSourceKey = sourceKey;
    const running = this.#performFetch().finally(() => {
      if (this.#fetchPromise === running) this.#fetchPromise = null;
    });
    this.#fetchPromise = running;
    return running;
  }

  async #performFetch(): Promise<void> {
    if (this.#options.isOffline()) throw new Error('Nobody may be asked for the markets');
    const generation = this.#fetchGeneration;
    const sourceKey = this.getCurrentSourceKey();
    const isCurrent = () => generation === this.#fetchGeneration && sourceKey === this.getCurrentSourceKey();
    const controller = this.ports.getController();
    if (!controller) return;
    try {
      // The terminal can be used without a connection to the exchange.
      const markets = await controller.getMarketDataWithPrices({ standalone: this.isGlobalSnapshotActive() });
      if (!isCurrent()) return;
      if (markets.length === 0) throw new Error('There are no markets');
      this.#markets = markets;
      this.#undescribed = isTerminalOn() && !markets.some(isDescribed) ? this.#undescribed + 1 : 0;
      // If the back end was briefly down, the list is reloaded early: the market search needs names and categories.
      this.#lastFetchTime = this.#undescribed > 0 ? 0 : Date.now();
      this.#cachedSourceKey = sourceKey;
      this.#failures = 0;
      this.notifySubscribers(markets);
      this.persist?.();
      if (this.#undescribed > 0) {
        this.deferConnect(Math.min(UNDESCRIBED_RETRY_MS * 2 ** (this.#undescribed - 1), LONGEST_RETRY_MS));
      }
    } catch (error) {
      if (!isCurrent()) return;
      this.#failures++;
      throw error;
    }
  }

  /** Reloads the list now, and rejects if that fails. The shown list stays until then. */
  refresh(): Promise<void> {
    this.#lastFetchTime = 0;
    return this.#fetch();
  }

  prewarm(): () => void {
    this.#fetch().catch(() => {});
    return () => {};
  }

  protected getCachedData(): Markets | null {
    if (this.#markets && this.#cachedSourceKey === this.getCurrentSourceKey()) return this.#markets;
    const cached = this.ports.getController()?.getCachedMarketDataForActiveProvider({ skipTTL: true }) ?? null;
    const needsSnapshot = this.isGlobalSnapshotActive() || isTerminalOn();
    // If only some rows come from the terminal, their prices are of different times and cannot be compared.
    const isOfOneSource =
      cached && (this.isCompleteGlobalSnapshot(cached) || cached.every(({ dataSource }) => !dataSource));
    return !needsSnapshot || isOfOneSource ? cached : null;
  }

  /** Whether the last request failed. */
  get hasFailed(): boolean {
    return this.#failures > 0;
  }

  getSnapshot(): Markets | null {
    return this.getCachedData();
  }

  protected getClearedData(): Markets {
    return [];
  }

  protected emptyCache(): void {
    this.#markets = undefined;
    this.#lastFetchTime = 0;
    this.#cachedSourceKey = null;
  }

  /** With `shouldKeepList`, only running requests and pending updates are dropped. */
  override clearCache(shouldKeepList = false): void {
    this.#fetchGeneration++;
    this.#fetchPromise = null;
    if (shouldKeepList) this.dropPendingUpdates();
    else super.clearCache();
  }
}

const isDescribed = ({ marketType, categories }: PerpsMarketData): boolean => Boolean(marketType ?? categories?.length);

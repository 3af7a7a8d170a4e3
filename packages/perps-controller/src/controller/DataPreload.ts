import { isSameAddress } from '@nembra/primitives';
import type { MarketDataService } from '../services/MarketDataService';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsProvider } from '../types/provider';
import type { PerpsProviderId } from '../types/records';
import { ensureError } from '../utils/errors';
import { buildProviderCacheKey } from '../utils/markets';
import { getSelectedAddress, type PerpsHost } from './host';
import type { PerpsCaches, PerpsUserData } from './PerpsCaches';

const INTERVAL_MS = 5 * 60_000;

export type PerpsUserDataSnapshot = PerpsUserData & {
  identity: { address: string; isTestnet: boolean; hip3ConfigVersion: number; dexes?: string[] };
};

type Options = {
  caches: PerpsCaches;
  marketData: MarketDataService;
  createContext(method: string, extras?: Partial<PerpsServiceContext>): PerpsServiceContext;
  /** The active provider, or every provider in aggregated mode. */
  getSources(): (readonly [PerpsProviderId, PerpsProvider])[];
  cleanupStandaloneProvider(): Promise<void>;
};

/** Keeps the caches filled while the exchange is connected. */
export class DataPreload {
  readonly #host: PerpsHost;
  readonly #options: Options;
  #timer: ReturnType<typeof setInterval> | undefined;
  #unsubscribers: (() => void)[] = [];
  #lastAddress: string | undefined;
  #lastConfigVersion: number | undefined;
  #marketPreload: Promise<void> | undefined;
  #userPreload: Promise<void> | undefined;
  #trades = 0;

  constructor(host: PerpsHost, options: Options) {
    this.#host = host;
    this.#options = options;
  }

  get isRunning(): boolean {
    return this.#timer !== undefined;
  }

  start(): void {
    if (this.isRunning) return;
    const { messenger } = this.#host;
    this.#timer = setInterval(() => this.run(), INTERVAL_MS);
    this.#lastAddress = getSelectedAddress(this.#host);
    this.#lastConfigVersion = this.#host.state.hip3ConfigVersion;
    const onGroupChange = () => {
      const address = getSelectedAddress(this.#host);
      if (address === this.#lastAddress) return;
      this.#lastAddress = address;
      this.#userPreload = undefined;
      void this.preloadUserData();
    };
    const onStateChange = ({ hip3ConfigVersion }: { hip3ConfigVersion: number }) => {
      if (hip3ConfigVersion === this.#lastConfigVersion) return;
      this.#lastConfigVersion = hip3ConfigVersion;
      this.run();
    };
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', onGroupChange);
    messenger.subscribe('PerpsController:stateChange', onStateChange);
    this.#unsubscribers = [
      () => messenger.unsubscribe('AccountTreeController:selectedAccountGroupChange', onGroupChange),
      () => messenger.unsubscribe('PerpsController:stateChange', onStateChange),
    ];
    void this.#runOnceConnected();
  }

  /**
   * Reads over the socket do not count towards the exchange's limit for a minute. Earlier ones would use up most of it,
   * and the exchange would refuse orders.
   */
  async #runOnceConnected(): Promise<void> {
    await Promise.allSettled(this.#options.getSources().map(async ([, provider]) => provider.ping()));
    if (this.isRunning) this.run();
  }

  run(): void {
    void this.preloadMarketData();
    void this.preloadUserData();
  }

  /** Stops the timer but keeps the standalone provider, which `disconnect` waits for. */
  halt(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
    for (const unsubscribe of this.#unsubscribers.splice(0)) unsubscribe();
    this.#lastAddress = undefined;
    this.#lastConfigVersion = undefined;
  }

  stop(): void {
    this.#host.infrastructure.debugLogger.log('PerpsController: Stopping market data preload');
    this.halt();
    this.#marketPreload = undefined;
    this.#userPreload = undefined;
    this.#options.cleanupStandaloneProvider().catch(() => {});
  }

  /** Discards positions whose read began before this trade. */
  noteTrade(): void {
    this.#trades++;
    this.#userPreload = undefined;
  }

  preloadMarketData(): Promise<void> {
    const preload =
      this.#marketPreload ?? this.#fromEach('market data', (...source) => this.#performMarketDataPreload(...source));
    this.#marketPreload = preload;
    return preload.finally(() => {
      if (this.#marketPreload === preload) this.#marketPreload = undefined;
    });
  }

  async #performMarketDataPreload(providerId: PerpsProviderId, provider: PerpsProvider): Promise<void> {
    const { caches, createContext, marketData } = this.#options;
    const isCurrent = this.#rememberSource(providerId, provider);
    const globalSnapshot = caches.buildGlobalSnapshotContext();
    const identity = caches.getIdentity();
    const context = createContext('performMarketDataPreload', { ...(globalSnapshot && { globalSnapshot }) });
    const isMarketAllowed = caches.buildMarketAllowedFilter();
    const data = await marketData.getMarketDataWithPrices({ provider, context, isMarketAllowed });
    if (!isCurrent() || data.length === 0) return;
    const expiries = data.flatMap(({ sourceExpiresAt }) => sourceExpiresAt ?? []);
    this.#host.update((state) => {
      state.cachedMarketDataByProvider[buildProviderCacheKey(providerId, state.isTestnet)] = {
        data,
        timestamp: Date.now(),
        ...(expiries.length > 0 && { sourceExpiresAt: Math.min(...expiries), ...identity }),
      };
    });
  }

  preloadUserData(): Promise<void> {
    const preload =
      this.#userPreload ?? this.#fromEach('user data', (...source) => this.#performUserDataPreload(...source));
    this.#userPreload = preload;
    return preload.finally(() => {
      if (this.#userPreload === preload) this.#userPreload = undefined;
    });
  }

  async #performUserDataPreload(providerId: PerpsProviderId, provider: PerpsProvider): Promise<void> {
    const address = getSelectedAddress(this.#host);
    if (!address) return;
    const isSourceCurrent = this.#rememberSource(providerId, provider);
    const trades = this.#trades;
    const identity = this.#options.caches.getIdentity();
    // A position missing from a partial answer would be shown as closed, and a missing balance as spent.
    const params = { accountId: `eip155:1:${address}`, mustBeComplete: true };
    const [positions, orders, accountState] = await Promise.all([
      provider.getPositions(params),
      provider.getOpenOrders(params),
      provider.getAccountState(params),
    ]);
    const selected = getSelectedAddress(this.#host);
    const isCurrent = selected !== undefined && isSameAddress(selected, address) && isSourceCurrent();
    if (!isCurrent || trades !== this.#trades) return;
    this.#host.update((state) => {
      state.cachedUserDataByProvider[buildProviderCacheKey(providerId, state.isTestnet)] = {
        address,
        positions,
        orders,
        accountState,
        timestamp: Date.now(),
        ...identity,
      };
    });
    void this.#options.caches.persistUserCacheToDisk();
  }

  /**
   * The user's current positions, orders and balance, read anew. Callers show them in place of older data from the
   * feeds. Null when they cannot be read.
   */
  async getUserDataSnapshot(): Promise<PerpsUserDataSnapshot | null> {
    const { caches } = this.#options;
    const address = getSelectedAddress(this.#host);
    if (!address) return null;
    const since = Date.now();
    await this.preloadUserData();
    const selected = getSelectedAddress(this.#host);
    const data = caches.getCachedUserDataForActiveProvider({ since });
    if (!data || !selected || !isSameAddress(selected, address)) return null;
    const { isTestnet } = this.#host.state;
    return cloneUserDataSnapshot({ ...data, identity: { address, isTestnet, ...caches.getIdentity() } });
  }

  #rememberSource(providerId: PerpsProviderId, provider: PerpsProvider): () => boolean {
    const { isTestnet, hip3ConfigVersion } = this.#host.state;
    return () => {
      const { state } = this.#host;
      return (
        state.isTestnet === isTestnet &&
        state.hip3ConfigVersion === hip3ConfigVersion &&
        this.#options.getSources().some(([id, source]) => id === providerId && source === provider)
      );
    };
  }

  /** A provider that fails keeps its cached data. */
  async #fromEach(
    what: string,
    preload: (providerId: PerpsProviderId, provider: PerpsProvider) => Promise<void>,
  ): Promise<void> {
    const preloadOne = async ([providerId, provider]: readonly [PerpsProviderId, PerpsProvider]) => {
      try {
        await preload(providerId, provider);
      } catch (error) {
        const data = { providerId, message: ensureError(error).message };
        this.#host.infrastructure.debugLogger.log(`PerpsController: Preload of ${what} failed`, data);
      }
    };
    await Promise.all(this.#options.getSources().map(preloadOne));
  }
}

/** Copies a snapshot, so that the caller may change it. */
export function cloneUserDataSnapshot(snapshot: PerpsUserDataSnapshot): PerpsUserDataSnapshot {
  const copyEach = <Item extends object>(items: readonly Item[]) => items.map((item) => ({ ...item }));
  const { positions, orders, accountState, identity } = snapshot;
  const breakdown = accountState?.subAccountBreakdown;
  const copiedBreakdown =
    breakdown && Object.fromEntries(Object.entries(breakdown).map(([dex, balance]) => [dex, { ...balance }]));
  return {
    positions: positions.map((position) => ({
      ...position,
      leverage: { ...position.leverage },
      cumulativeFunding: { ...position.cumulativeFunding },
      ...(position.takeProfitOrders && { takeProfitOrders: copyEach(position.takeProfitOrders) }),
      ...(position.stopLossOrders && { stopLossOrders: copyEach(position.stopLossOrders) }),
    })),
    orders: copyEach(orders),
    accountState: accountState && { ...accountState, ...(copiedBreakdown && { subAccountBreakdown: copiedBreakdown }) },
    identity: { ...identity, ...(identity.dexes && { dexes: [...identity.dexes] }) },
  };
}

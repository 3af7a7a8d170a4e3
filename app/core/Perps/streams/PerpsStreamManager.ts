import { isYoungerThan } from '@nembra/controller-host';
import {
  buildMarketDataPayload,
  buildUserDataPayload,
  ensureError,
  PERPS_CONSTANTS,
  PERPS_DISK_CACHE_MARKETS,
  PERPS_DISK_CACHE_THROTTLE_MS,
  PERPS_DISK_CACHE_USER_DATA,
  type PerpsUserData,
} from '@nembra/perps-controller';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage } from '~/util/storage';
import type { PublishOptions } from './AccountDataChannel';
import {
  AccountStreamChannel,
  FillStreamChannel,
  OICapStreamChannel,
  OrderStreamChannel,
  PositionStreamChannel,
} from './accountChannels';
import { CandleStreamChannel } from './CandleStreamChannel';
import { MarketDataChannel } from './MarketDataChannel';
import { FocusedPriceStreamChannel, TopOfBookStreamChannel } from './marketChannels';
import { PriceStreamChannel } from './PriceStreamChannel';
import { getAccountScope, getMarketScope } from './scopes';
import type { LifecycleHooks, StreamPorts } from './types';

type Options = {
  ports: StreamPorts;
  getTerminalGlobalSnapshotUrl(): string | undefined;
  isOffline(): boolean;
};

/** All live perps data, with one channel per kind. */
export class PerpsStreamManager {
  readonly #ports: StreamPorts;
  #marketDiskWriteTime = 0;
  #userDiskWriteTime = 0;
  #snapshotRequest: { key: string; promise: Promise<void> } | undefined;
  #acceptedSnapshotKey: string | undefined;
  #snapshotGeneration = 0;
  readonly prices: PriceStreamChannel;
  readonly orders: OrderStreamChannel;
  readonly positions: PositionStreamChannel;
  readonly fills: FillStreamChannel;
  readonly account: AccountStreamChannel;
  readonly oiCaps: OICapStreamChannel;
  readonly topOfBook: TopOfBookStreamChannel;
  readonly focusedPrice: FocusedPriceStreamChannel;
  readonly candles: CandleStreamChannel;
  readonly marketData: MarketDataChannel;

  constructor({ ports, ...marketOptions }: Options) {
    this.#ports = ports;
    const hooks: LifecycleHooks = {
      onSubscribe: () => void this.requestUserDataSnapshot(),
      onDisconnect: () => {
        this.#snapshotGeneration++;
      },
      onClear: () => {
        this.#snapshotGeneration++;
        this.#acceptedSnapshotKey = undefined;
      },
    };
    const ofAccount = { ports, hooks, persist: () => this.persistUserDataToDisk() };
    this.prices = new PriceStreamChannel({ ports });
    this.orders = new OrderStreamChannel(ofAccount);
    this.positions = new PositionStreamChannel(ofAccount);
    this.fills = new FillStreamChannel({ ports });
    this.account = new AccountStreamChannel(ofAccount);
    this.oiCaps = new OICapStreamChannel({ ports });
    this.topOfBook = new TopOfBookStreamChannel({ ports });
    this.focusedPrice = new FocusedPriceStreamChannel({ ports });
    this.candles = new CandleStreamChannel({ ports });
    this.marketData = new MarketDataChannel({
      ...marketOptions,
      ports,
      persist: () => this.persistMarketDataToDisk(),
    });
  }

  get #all() {
    const { prices, orders, positions, fills, account, marketData, oiCaps, topOfBook, focusedPrice, candles } = this;
    return [prices, orders, positions, fills, account, marketData, oiCaps, topOfBook, focusedPrice, candles];
  }

  /** Identifies the exchange and network of the current market data. */
  getMarketScope(): string {
    return getMarketScope(this.#ports);
  }

  /** Identifies the account as well. Undefined without one. */
  getAccountScope(): string | undefined {
    return getAccountScope(this.#ports);
  }

  /**
   * Identifies what a snapshot of user data is valid for. Undefined without an account, or if the provider has no
   * snapshots.
   */
  getUserDataSnapshotKey(): string | undefined {
    const address = this.#ports.getAddress();
    const state = this.#ports.getController()?.state;
    if (!address || state?.activeProvider !== 'hyperliquid') return undefined;
    const network = state.isTestnet ? 'testnet' : 'mainnet';
    return ['hyperliquid', network, state.hip3ConfigVersion, address.toLowerCase()].join('|');
  }

  publishUserDataSnapshot({ positions, orders, accountState }: PerpsUserData, options?: PublishOptions): void {
    const address = this.#ports.getAddress();
    const channels = [this.positions, this.orders, this.account];
    for (const channel of channels) channel.setAccountContext(address);
    this.positions.seedCache(positions);
    this.orders.seedCache(orders);
    this.account.seedCache(accountState);
    this.positions.publish(positions, options);
    this.orders.publish(orders, options);
    this.account.publish(accountState, options);
    for (const channel of channels) channel.flushThrottledDeliveries();
  }

  /** Reads the user's data once per account and network, as the feeds may take longer. Never rejects. */
  requestUserDataSnapshot(): Promise<void> {
    const key = this.getUserDataSnapshotKey();
    if (!key || key === this.#acceptedSnapshotKey || !this.#ports.connection.getConnectionState().isInitialized) {
      return Promise.resolve();
    }
    if (this.#snapshotRequest?.key === key) return this.#snapshotRequest.promise;
    const promise = this.#performSnapshotRequest(key).finally(() => {
      if (this.#snapshotRequest?.promise === promise) this.#snapshotRequest = undefined;
    });
    this.#snapshotRequest = { key, promise };
    return promise;
  }

  async #performSnapshotRequest(key: string): Promise<void> {
    const generation = this.#snapshotGeneration;
    const channels = [this.positions, this.orders, this.account];
    const countDeliveries = () => channels.reduce((sum, { deliveryRevision }) => sum + deliveryRevision, 0);
    const deliveries = countDeliveries();
    try {
      const snapshot = await this.#ports.getController()?.getUserDataSnapshot();
      if (!snapshot || generation !== this.#snapshotGeneration || key !== this.getUserDataSnapshotKey()) return;
      this.#acceptedSnapshotKey = key;
      // Data from the feeds that arrived during the request is newer.
      if (deliveries === countDeliveries()) this.publishUserDataSnapshot(snapshot);
    } catch (error) {
      const name = 'PerpsStreamManager.requestUserDataSnapshot';
      AppLogger.error(ensureError(error, name), {
        tags: { feature: PERPS_CONSTANTS.FeatureName },
        context: { name, data: {} },
      });
    }
  }

  /** Stores the market list for the next start. */
  persistMarketDataToDisk(): void {
    if (isYoungerThan(PERPS_DISK_CACHE_THROTTLE_MS, this.#marketDiskWriteTime)) return;
    const markets = this.marketData.getSnapshot();
    const state = this.#ports.getController()?.state;
    if (!markets?.length || !state) return;
    this.#marketDiskWriteTime = Date.now();
    // At the next start these prices are outdated, so their expiry and source are removed.
    const old = markets.map(({ sourceExpiresAt, dataSource, ...market }) => ({ ...market, isStale: true }));
    const payload = buildMarketDataPayload(old, state.activeProvider, state.isTestnet, Date.now());
    write(PERPS_DISK_CACHE_MARKETS, payload);
  }

  /** The controller itself stores the data of the main exchange. */
  persistUserDataToDisk(): void {
    if (isYoungerThan(PERPS_DISK_CACHE_THROTTLE_MS, this.#userDiskWriteTime)) return;
    const address = this.#ports.getAddress();
    const state = this.#ports.getController()?.state;
    const positions = this.positions.getSnapshot();
    const orders = this.orders.getSnapshot();
    const accountState = this.account.getSnapshot();
    if (!address || !positions || !orders || !accountState || !state || state.activeProvider === 'hyperliquid') return;
    this.#userDiskWriteTime = Date.now();
    const { activeProvider, isTestnet } = state;
    const now = Date.now();
    const payload = buildUserDataPayload(positions, orders, accountState, address, activeProvider, isTestnet, now);
    write(PERPS_DISK_CACHE_USER_DATA, payload);
  }

  resetDiskCacheThrottles(): void {
    this.#marketDiskWriteTime = 0;
    this.#userDiskWriteTime = 0;
  }

  /** Called for a new socket: subscribes again to all data with subscribers, and keeps what is shown. */
  clearAllChannels(): void {
    for (const channel of this.#all) channel.reconnect();
    void this.requestUserDataSnapshot();
  }

  /** Subscribes to data that has subscribers but no open feed. */
  resubscribe(): void {
    for (const channel of this.#all) channel.resubscribe();
    void this.requestUserDataSnapshot();
  }

  /** Clears the account's data after another one was selected. */
  forgetAccount(): void {
    for (const channel of [this.positions, this.orders, this.account, this.fills, this.oiCaps]) channel.clearCache();
  }

  /** Clears all data after the exchange or network was switched. */
  forgetEverything(): void {
    for (const channel of this.#all) channel.clearCache();
  }

  /** Ends every feed, and keeps only data that has subscribers. */
  rest(): void {
    for (const channel of this.#all) {
      if (channel.hasSubscribers) channel.disconnect();
      else channel.clearCache();
    }
  }

  /** Ends every feed and keeps all data. */
  disconnectAll(): void {
    for (const channel of this.#all) channel.disconnect();
  }
}

function write(key: string, payload: unknown): void {
  KeyValueStorage.setItem(key, JSON.stringify(payload)).catch(() => {});
}

import { isYoungerThan } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type {
  AllMidsResponse,
  MetaAndAssetCtxsResponse,
  MetaResponse,
  SubscriptionClient,
  UserFillsWsEvent,
} from '@nktkas/hyperliquid';
import { WebSocketConnectionState } from '../constants/connection';
import { ABSTRACTION_MODE_REFRESH_THROTTLE_MS } from '../constants/hyperLiquidConfig';
import type {
  PerpsAccountSelection,
  PerpsCandlesParams,
  PerpsLiveDataConfig,
  PerpsPricesParams,
  Unsubscribe,
} from '../types/provider';
import type {
  PerpsAccountState,
  PerpsCandleData,
  PerpsOrder,
  PerpsOrderFill,
  PerpsPosition,
  PerpsPriceUpdate,
} from '../types/records';
import { ensureError } from '../utils/errors';
import { AccountFeed, type DiscoveredDex } from './AccountFeed';
import type { HyperLiquidAbstractionMode } from './accountModes';
import { followCandles } from './followCandles';
import type { HyperLiquidClientService } from './HyperLiquidClientService';
import type { HyperLiquidWalletService } from './HyperLiquidWalletService';
import { adaptFillFromSDK } from './orderRecords';
import { PriceFeeds } from './PriceFeeds';
import type { Reports } from './reports';
import { SharedChannels } from './SharedChannels';
import { Topic } from './Topic';

const DEX_DISCOVERY_TIMEOUT_MS = 5_000;
const MAX_FILLS = 2_000;

type FillsFeed = { topic: Topic<[fills: PerpsOrderFill[], isSnapshot?: boolean]>; leave: Unsubscribe };

type Options = {
  clients: HyperLiquidClientService;
  wallet: HyperLiquidWalletService;
  reports: Reports;
  discoverDexs(): Promise<DiscoveredDex[]>;
  /** Calls `setDexMetaCache` with the answer. */
  loadMeta(dex: string, options: { skipCache: boolean }): Promise<unknown>;
};

/**
 * The exchange's live feeds, shared by any number of listeners. User data is stored by address, so that no account's
 * data reaches another's listeners.
 */
export class HyperLiquidSubscriptionService {
  readonly #options: Options;
  readonly #channels: SharedChannels;
  readonly #prices: PriceFeeds;
  readonly #accounts = new Map<Hex, AccountFeed>();
  readonly #fills = new Map<Hex, FillsFeed>();
  readonly #charts = new Set<Unsubscribe>();
  readonly #modes = new Map<string, HyperLiquidAbstractionMode>();
  readonly #modeRefreshes = new Map<string, { at: number; running?: Promise<void> }>();

  constructor(options: Options) {
    this.#options = options;
    const report = (error: unknown, method: string) => this.#logErrorUnlessTransient(error, method);
    this.#channels = new SharedChannels({ connect: () => this.#connect(), report });
    this.#prices = new PriceFeeds({ channels: this.#channels, loadMeta: options.loadMeta, report });
  }

  subscribeToPositions(
    params: PerpsAccountSelection & { callback: (positions: PerpsPosition[]) => void },
  ): Unsubscribe {
    return this.#follow('subscribeToPositions', params, (feed) => feed.positions.subscribe(params.callback));
  }

  /** The open orders. */
  subscribeToOrders(params: PerpsAccountSelection & { callback: (orders: PerpsOrder[]) => void }): Unsubscribe {
    return this.#follow('subscribeToOrders', params, (feed) => feed.orders.subscribe(params.callback));
  }

  subscribeToAccount(
    params: PerpsAccountSelection & { callback: (account: PerpsAccountState | null) => void },
  ): Unsubscribe {
    return this.#follow('subscribeToAccount', params, (feed) => feed.account.subscribe(params.callback));
  }

  /** The symbols whose open interest is at its cap. */
  subscribeToOICaps(params: PerpsAccountSelection & { callback: (symbols: string[]) => void }): Unsubscribe {
    return this.#follow('subscribeToOICaps', params, (feed) => feed.oiCaps.subscribe(params.callback));
  }

  /** Reports all fills first, with `isSnapshot` set, then each new one. */
  subscribeToOrderFills({
    accountId,
    callback,
  }: PerpsAccountSelection & { callback: (fills: PerpsOrderFill[], isSnapshot?: boolean) => void }): Unsubscribe {
    const user = this.#resolveUser('subscribeToOrderFills', accountId);
    if (!user) return () => {};
    const feed = this.#fills.get(user) ?? this.#openFills(user);
    const leave = feed.topic.subscribe(callback);
    return () => {
      leave();
      if (feed.topic.size > 0 || this.#fills.get(user) !== feed) return;
      this.#fills.delete(user);
      feed.leave();
    };
  }

  subscribeToPrices(params: PerpsPricesParams & { callback: (updates: PerpsPriceUpdate[]) => void }): Unsubscribe {
    return this.#prices.subscribe(params);
  }

  subscribeToCandles(params: PerpsCandlesParams & { callback: (data: PerpsCandleData) => void }): Unsubscribe {
    const { clients } = this.#options;
    const fetchHistoricalCandles: HyperLiquidClientService['fetchHistoricalCandles'] = async (request) => {
      await this.#connect();
      return clients.fetchHistoricalCandles(request);
    };
    const followConnection = (onConnect: () => void) =>
      clients.subscribeToConnectionState((state) => {
        if (state === WebSocketConnectionState.Connected) onConnect();
      });
    const end = followCandles({ ...params, channels: this.#channels, followConnection, fetchHistoricalCandles });
    this.#charts.add(end);
    return () => {
      if (this.#charts.delete(end)) end();
    };
  }

  setLiveDataConfig({ priceThrottleMs = 0 }: PerpsLiveDataConfig): void {
    this.#prices.defaultThrottleMs = priceThrottleMs;
  }

  /** Needed for a new socket only. One that reconnected by itself still has its subscriptions. */
  async restoreSubscriptions(): Promise<void> {
    this.#channels.restore();
  }

  /** Ends everything without calling the listeners. */
  clear(): void {
    for (const feed of this.#accounts.values()) feed.close();
    // Their history request may still be running.
    for (const end of this.#charts) end();
    this.#charts.clear();
    this.#accounts.clear();
    this.#fills.clear();
    this.#prices.clear();
    this.#modes.clear();
    this.#modeRefreshes.clear();
    this.#channels.clear();
  }

  /** Null without a listener for this user's fills, or before the first ones arrive. */
  getFillsCacheIfInitialized(user: Hex): PerpsOrderFill[] | null {
    return this.#fills.get(user)?.topic.last?.[0] ?? null;
  }

  /** Undefined while disconnected, or when the price is older than some seconds. */
  getCachedPrice(symbol: string): string | undefined {
    const isConnected = this.#options.clients.getConnectionState() === WebSocketConnectionState.Connected;
    return isConnected ? this.#prices.getFreshPrice(symbol) : undefined;
  }

  getLastAllMidsSnapshot(dex: string): AllMidsResponse | undefined {
    const isConnected = this.#options.clients.getConnectionState() === WebSocketConnectionState.Connected;
    return isConnected ? this.#prices.getMids(dex) : undefined;
  }

  setDexMetaCache(dex: string, meta: MetaResponse): void {
    this.#prices.setMeta(dex, meta);
  }

  setDexAssetCtxsCache(dex: string, assetCtxs: MetaAndAssetCtxsResponse[1]): void {
    this.#prices.setContexts(dex, assetCtxs);
  }

  getCachedAbstractionMode(user: string): HyperLiquidAbstractionMode | undefined {
    return this.#modes.get(user.toLowerCase());
  }

  /** The selected account's mode, for reports. */
  getSelectedAbstractionMode(): HyperLiquidAbstractionMode | undefined {
    const user = this.#resolveUser('getSelectedAbstractionMode', undefined);
    return user && this.getCachedAbstractionMode(user);
  }

  noteAbstractionMode(user: Hex, mode: HyperLiquidAbstractionMode): void {
    const known = this.#modes.get(user);
    this.#modes.set(user, mode);
    if (known !== mode) this.#accounts.get(user)?.publish();
  }

  /** Reads how the account holds its money, at most once a minute. A failure keeps the known mode. */
  async refreshAbstractionModeThrottled(user: Hex): Promise<void> {
    const known = this.#modeRefreshes.get(user);
    if (known?.running) return known.running;
    if (known && isYoungerThan(ABSTRACTION_MODE_REFRESH_THROTTLE_MS, known.at)) return;
    const running = this.#refreshAbstractionMode(user);
    this.#modeRefreshes.set(user, { at: Date.now(), running });
    await running;
  }

  async #refreshAbstractionMode(user: Hex): Promise<void> {
    try {
      await this.#connect();
      const mode = await this.#options.clients.getInfoClient({ useHttp: true }).userAbstraction({ user });
      this.noteAbstractionMode(user, mode);
      this.#modeRefreshes.set(user, { at: Date.now() });
    } catch (error) {
      this.#modeRefreshes.delete(user);
      this.#logErrorUnlessTransient(error, 'refreshAbstractionModeThrottled');
    }
  }

  #follow(
    method: string,
    { accountId }: PerpsAccountSelection,
    subscribe: (feed: AccountFeed) => Unsubscribe,
  ): Unsubscribe {
    const user = this.#resolveUser(method, accountId);
    if (!user) return () => {};
    const known = this.#accounts.get(user);
    const feed = known ?? this.#createAccountFeed(user);
    const leave = subscribe(feed);
    if (!known) {
      this.#accounts.set(user, feed);
      feed.open();
    }
    return () => {
      leave();
      if (feed.hasListeners || this.#accounts.get(user) !== feed) return;
      this.#accounts.delete(user);
      feed.close();
    };
  }

  #createAccountFeed(user: Hex): AccountFeed {
    return new AccountFeed({
      user,
      channels: this.#channels,
      discoverDexs: () => this.#waitForDexDiscovery(),
      getMode: () => this.getCachedAbstractionMode(user),
      noteMode: (mode) => {
        if (mode) this.noteAbstractionMode(user, mode);
        else void this.refreshAbstractionModeThrottled(user);
      },
      report: (error) => this.#logErrorUnlessTransient(error, 'AccountFeed'),
    });
  }

  #openFills(user: Hex): FillsFeed {
    const topic: FillsFeed['topic'] = new Topic((error) =>
      this.#logErrorUnlessTransient(error, 'subscribeToOrderFills'),
    );
    const listen = ({ fills, ...event }: UserFillsWsEvent) => {
      const isSnapshot = event.isSnapshot ?? false;
      const fresh = fills.map((fill) => adaptFillFromSDK(fill, user));
      const known = isSnapshot ? [] : (topic.last?.[0] ?? []);
      topic.publish(fresh, isSnapshot);
      // Later listeners get all fills.
      topic.last = [[...fresh, ...known].slice(0, MAX_FILLS), true];
    };
    const feed: FillsFeed = { topic, leave: () => {} };
    this.#fills.set(user, feed);
    feed.leave = this.#channels.listen<UserFillsWsEvent>(
      `userFills|${user}`,
      (client, ...rest) => client.userFills({ user }, ...rest),
      listen,
    );
    return feed;
  }

  async #waitForDexDiscovery(timeoutMs = DEX_DISCOVERY_TIMEOUT_MS): Promise<DiscoveredDex[] | undefined> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('DEX discovery timeout')), timeoutMs);
    });
    try {
      return await Promise.race([this.#options.discoverDexs(), timeout]);
    } catch {
      this.#options.reports.log('DEX discovery wait timed out, proceeding with main DEX only');
      return undefined;
    } finally {
      clearTimeout(timer);
    }
  }

  async #connect(): Promise<SubscriptionClient> {
    const { clients, wallet } = this.#options;
    await clients.ensureSubscriptionClient(wallet.createWalletAdapter());
    const client = clients.getSubscriptionClient();
    if (!client) throw new Error('Subscription client not available');
    return client;
  }

  #resolveUser(method: string, accountId: string | undefined): Hex | undefined {
    try {
      return this.#options.wallet.getUserAddress(accountId);
    } catch (error) {
      this.#options.reports.error(error, method);
      return undefined;
    }
  }

  #logErrorUnlessTransient(error: unknown, method: string): void {
    const { clients, reports } = this.#options;
    const isOffline = clients.getConnectionState() !== WebSocketConnectionState.Connected;
    if (isTransientSdkError(error, isOffline)) {
      reports.log(`[Perps transient SDK error] ${method}: ${ensureError(error).message}`);
    } else reports.error(error, method);
  }
}

/** Whether the error only comes from the connection, which recovers by itself. */
export function isTransientSdkError(error: unknown, isOffline: boolean): boolean {
  const name = error instanceof Error ? error.name : '';
  const text = `${ensureError(error).message} ${name} ${String(error)}`.toLowerCase();
  const isNamed = [
    'websocketrequesterror',
    'unknown error while making a websocket request',
    'reconnectingwebsocketerror',
  ].some((fragment) => text.includes(fragment));
  if (isNamed || (text.includes('timeouterror') && text.includes('signal timed out'))) return true;
  return isOffline && (text.includes('unknown error (no details provided)') || text.includes('undefined'));
}

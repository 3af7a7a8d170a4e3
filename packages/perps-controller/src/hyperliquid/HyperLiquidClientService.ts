import {
  ExchangeClient,
  type HistoricalOrdersResponse,
  HttpTransport,
  InfoClient,
  SubscriptionClient,
  WebSocketTransport,
} from '@nktkas/hyperliquid';
import { CANDLE_PERIOD_MS, WebSocketConnectionState } from '../constants/connection';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { HYPERLIQUID_TRANSPORT_CONFIG } from '../constants/hyperLiquidConfig';
import { PERFORMANCE_CONFIG, PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsCandleRequest, PerpsConnectionListener } from '../types/provider';
import type { PerpsCandleData, PerpsNetwork } from '../types/records';
import { coalescePerpsRestRequest } from '../utils/coalescePerpsRestRequest';
import { ensureError, isAbortError, perpsError } from '../utils/errors';
import { checkAnswers, checkFeeds, FETCH_OPTIONS } from './checkAnswers';

/** Signs for one address, by typed data of one argument. */
export type PerpsWalletAdapter = {
  address: `0x${string}`;
  signTypedData(typedData: {
    domain: { name: string; version: string; chainId: number; verifyingContract: `0x${string}` };
    types: Record<string, readonly { name: string; type: string }[]>;
    primaryType: string;
    message: Record<string, unknown>;
  }): Promise<`0x${string}`>;
};

/** The exchange's address on each network; its socket is at /ws below it. */
export type HyperLiquidApiUrls = Record<PerpsNetwork, string>;

export type HyperLiquidClientServiceOptions = {
  isTestnet?: boolean;
  apiUrls: HyperLiquidApiUrls;
  transportConfig?: { timeout: number; reconnect: { maxRetries: number; reconnectionDelay?: number } };
};

type Infrastructure = Pick<PerpsPlatformDependencies, 'logger' | 'debugLogger'>;

/** A line that has gone silent is found out within seven seconds. Until then its last price passes for a live one. */
const KEEP_ALIVE = { interval: 3_000, timeout: 4_000 };

type Line = {
  http: HttpTransport;
  socket: WebSocketTransport;
  socketInfo?: InfoClient;
  httpInfo?: InfoClient;
  subscriptions?: SubscriptionClient;
  exchange?: ExchangeClient;
};

/** The provider's line to the exchange: its transports, the clients on them, and how the socket is. */
export class HyperLiquidClientService {
  readonly #infrastructure: Infrastructure;
  readonly #apiUrls: HyperLiquidApiUrls;
  readonly #transportConfig: NonNullable<HyperLiquidClientServiceOptions['transportConfig']>;
  readonly #listeners = new Set<PerpsConnectionListener>();
  #isTestnet: boolean;
  #line: Line | undefined;
  #wallet: PerpsWalletAdapter | undefined;
  #state = WebSocketConnectionState.Disconnected;
  #reconnectAttempt = 0;
  #pendingDisconnect: Promise<void> | undefined;
  #pendingReconnect: Promise<void> | undefined;
  #onTerminate: ((error: Error) => void) | undefined;
  #onReconnect: (() => Promise<void>) | undefined;

  constructor(
    infrastructure: Infrastructure,
    { isTestnet = false, apiUrls, transportConfig = HYPERLIQUID_TRANSPORT_CONFIG }: HyperLiquidClientServiceOptions,
  ) {
    this.#infrastructure = infrastructure;
    this.#isTestnet = isTestnet;
    this.#apiUrls = apiUrls;
    this.#transportConfig = transportConfig;
  }

  /** Called again with another wallet, it signs with that one from then on; the socket stays. */
  async initialize(wallet: PerpsWalletAdapter): Promise<void> {
    const line = this.#createTransports();
    this.#wallet = wallet;
    this.#createClients(line);
  }

  ensureInitialized(): void {
    if (!this.#line?.subscriptions) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
  }

  /** Over the socket, or by HTTP. */
  getInfoClient({ useHttp = false }: { useHttp?: boolean } = {}): InfoClient {
    this.ensureInitialized();
    const client = useHttp ? this.#line?.httpInfo : this.#line?.socketInfo;
    if (!client) throw perpsError(PERPS_ERROR_CODES.INFO_CLIENT_NOT_AVAILABLE);
    return client;
  }

  getSubscriptionClient(): SubscriptionClient | undefined {
    return this.#line?.subscriptions;
  }

  /** Signs with the wallet of `initialize`, or with one that a single operation brings along, which hears of each nonce. */
  getExchangeClient(wallet?: PerpsWalletAdapter, onSend?: (nonce: number) => void): ExchangeClient {
    this.ensureInitialized();
    if (wallet && this.#line) {
      const http = checkAnswers(this.#line.http);
      const request: typeof http.request = (endpoint, payload, signal) => {
        onSend?.(Object(payload).nonce);
        return http.request(endpoint, payload, signal);
      };
      return new ExchangeClient({ transport: { ...http, request }, wallet });
    }
    const client = this.#line?.exchange;
    if (!client) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    return client;
  }

  isTestnetMode(): boolean {
    return this.#isTestnet;
  }

  /** Lets go of the other network at once: an order meant for play money must not find its client. */
  setTestnetMode(isTestnet: boolean): void {
    if (isTestnet === this.#isTestnet) return;
    this.#isTestnet = isTestnet;
    this.#dropLine();
  }

  getConnectionState(): WebSocketConnectionState {
    return this.#state;
  }

  /** Tells the listener at once how things are, and of every attempt to reconnect. */
  subscribeToConnectionState(listener: PerpsConnectionListener): () => void {
    // One listener may be handed in twice, and leave once.
    const own: PerpsConnectionListener = (state, attempt) => listener(state, attempt);
    this.#listeners.add(own);
    this.#tell(own);
    return () => void this.#listeners.delete(own);
  }

  setOnTerminateCallback(callback: ((error: Error) => void) | undefined): void {
    this.#onTerminate = callback;
  }

  /**
   * Called when `reconnect` has made a new socket, which knows no subscriptions. After a line that broke and came back by
   * itself, the client library has already renewed them.
   */
  setOnReconnectCallback(callback: (() => Promise<void>) | undefined): void {
    this.#onReconnect = callback;
  }

  async ensureTransportReady({ timeoutMs = 5_000 }: { timeoutMs?: number } = {}): Promise<void> {
    const line = this.#line;
    if (!line?.subscriptions) throw new Error('Subscription client not initialized');
    const patience = new AbortController();
    const message = `WebSocket transport ready timeout after ${timeoutMs}ms`;
    const timer = setTimeout(() => patience.abort(new Error(message)), timeoutMs);
    try {
      await line.socket.ready(patience.signal);
    } catch (error) {
      if (patience.signal.aborted) throw new Error(message);
      throw ensureError(error, 'HyperLiquidClientService.ensureTransportReady');
    } finally {
      clearTimeout(timer);
    }
  }

  /** Makes the clients anew when there are none, or none that will ever hear anything again. */
  async ensureSubscriptionClient(wallet: PerpsWalletAdapter): Promise<void> {
    if (this.#line?.subscriptions && !isTerminated(this.#line)) return;
    if (this.#pendingDisconnect || this.#pendingReconnect) return;
    this.#log('HyperLiquid: Recreating subscription client after disconnect');
    if (this.#wallet && this.#state === WebSocketConnectionState.Disconnected) await this.reconnect();
    else await this.initialize(wallet);
  }

  async fetchHistoricalCandles(request: PerpsCandleRequest): Promise<PerpsCandleData> {
    const { symbol, interval, limit = 100, endTime, signal } = request;
    if (signal?.aborted) throw abortError();
    if (endTime !== undefined) return this.#fetchCandles({ symbol, interval, limit, endTime, signal });
    // Who joins must not lose the answer when somebody else gives up.
    return coalescePerpsRestRequest(
      ['candleSnapshot', this.#network, symbol, interval, limit].join('|'),
      () => this.#fetchCandles({ symbol, interval, limit }),
      { ttlMs: PERFORMANCE_CONFIG.PerpsCandleCoalesceTtlMs },
    );
  }

  async fetchHistoricalOrders(
    user: string,
    { forceRefresh }: { forceRefresh?: boolean } = {},
  ): Promise<HistoricalOrdersResponse> {
    this.ensureInitialized();
    return coalescePerpsRestRequest(
      ['historicalOrders', this.#network, user.toLowerCase()].join('|'),
      () => this.getInfoClient().historicalOrders({ user }),
      { forceRefresh },
    );
  }

  async disconnect(): Promise<void> {
    if (!this.#line) return this.#pendingDisconnect;
    this.#pendingDisconnect ??= this.#tearDown().finally(() => {
      this.#pendingDisconnect = undefined;
    });
    await this.#pendingDisconnect;
  }

  /** Gives the socket up and makes a new one. */
  reconnect(): Promise<void> {
    this.#log('[HyperLiquidClientService] reconnect() called', {
      previousAttempt: this.#reconnectAttempt,
      state: this.#state,
    });
    this.#reconnectAttempt = 0;
    this.#pendingReconnect ??= this.#rebuild().finally(() => {
      this.#pendingReconnect = undefined;
      this.#log('[HyperLiquidClientService] reconnect() completed', { state: this.#state });
    });
    return this.#pendingReconnect;
  }

  get #network(): PerpsNetwork {
    return this.#isTestnet ? 'testnet' : 'mainnet';
  }

  async #rebuild(): Promise<void> {
    this.#dropLine();
    const line = this.#createTransports();
    this.#createClients(line);
    await this.ensureTransportReady({ timeoutMs: PERPS_CONSTANTS.ConnectionTimeoutMs });
    if (this.#line === line) await this.#onReconnect?.();
  }

  async #tearDown(): Promise<void> {
    this.#dropLine();
  }

  #dropLine(): void {
    const line = this.#line;
    this.#line = undefined;
    // Closing ends the transport for good, which only somebody else's doing should be told of.
    line?.socket.close();
    this.#reconnectAttempt = 0;
    this.#updateConnectionState(WebSocketConnectionState.Disconnected);
  }

  #createTransports(): Line {
    if (this.#line && !isTerminated(this.#line)) {
      this.#log('HyperLiquid: Transports already exist, skipping creation');
      return this.#line;
    }
    const isTestnet = this.#isTestnet;
    this.#log('HyperLiquid: Creating transports', { isTestnet, timestamp: new Date().toISOString() });
    const apiUrl = this.#apiUrls[this.#network];
    const line: Line = {
      http: new HttpTransport({
        isTestnet,
        apiUrl,
        timeout: this.#transportConfig.timeout,
        fetchOptions: FETCH_OPTIONS,
      }),
      socket: new WebSocketTransport({
        isTestnet,
        url: toSocketUrl(apiUrl),
        keepAlive: KEEP_ALIVE,
        ...this.#transportConfig,
      }),
    };
    this.#line = line;
    this.#follow(line);
    return line;
  }

  #follow(line: Line): void {
    const { socket } = line.socket;
    const whenOwn = (then: () => void) => () => {
      if (this.#line === line) then();
    };
    this.#updateConnectionState(WebSocketConnectionState.Connecting);
    socket.addEventListener(
      'open',
      whenOwn(() => this.#updateConnectionState(WebSocketConnectionState.Connected)),
    );
    socket.addEventListener(
      'close',
      whenOwn(() => {
        if (isTerminated(line)) return;
        this.#reconnectAttempt++;
        this.#updateConnectionState(WebSocketConnectionState.Connecting);
      }),
    );
    socket.terminationSignal.addEventListener(
      'abort',
      whenOwn(() => {
        // A phone's signal does not tell why.
        const reason: unknown = socket.terminationSignal.reason;
        const code = Object(reason).code ?? 'unknown';
        this.#log('HyperLiquid: WebSocket terminated', { code, timestamp: new Date().toISOString() });
        this.#updateConnectionState(WebSocketConnectionState.Disconnected);
        this.#onTerminate?.(reason instanceof Error ? reason : new Error(`WebSocket terminated: ${code}`));
      }),
    );
  }

  #createClients(line: Line): void {
    const socket = checkAnswers(line.socket);
    const http = checkAnswers(line.http);
    line.socketInfo = new InfoClient({ transport: socket });
    line.httpInfo = new InfoClient({ transport: http });
    // A new one would not know the subscriptions of the old.
    line.subscriptions ??= new SubscriptionClient({
      transport: checkFeeds(line.socket, (error, channel) => this.#report(error, 'subscription', { channel })),
    });
    line.exchange = this.#wallet && new ExchangeClient({ transport: http, wallet: this.#wallet });
  }

  #updateConnectionState(state: WebSocketConnectionState): void {
    const previous = this.#state;
    this.#state = state;
    if (state === WebSocketConnectionState.Connected) this.#reconnectAttempt = 0;
    const isNewAttempt = state === WebSocketConnectionState.Connecting && this.#reconnectAttempt > 0;
    if (state !== previous || isNewAttempt) for (const listener of [...this.#listeners]) this.#tell(listener);
  }

  #tell(listener: PerpsConnectionListener): void {
    try {
      listener(this.#state, this.#reconnectAttempt);
    } catch {
      // The connection does not depend on who watches it.
    }
  }

  async #fetchCandles({
    symbol,
    interval,
    limit,
    endTime: asked,
    signal,
  }: PerpsCandleRequest & { limit: number }): Promise<PerpsCandleData> {
    try {
      const endTime = asked ?? Date.now();
      const startTime = endTime - limit * CANDLE_PERIOD_MS[interval];
      const client = this.getInfoClient({ useHttp: true });
      const candles = await client.candleSnapshot({ coin: symbol, interval, startTime, endTime }, signal);
      return {
        symbol,
        interval,
        candles: (candles ?? []).map(({ t, o, h, l, c, v }) => ({
          time: t,
          open: o,
          high: h,
          low: l,
          close: c,
          volume: v,
        })),
      };
    } catch (error) {
      // The client library gives it a name of its own, by which nobody would know it.
      if (signal?.aborted || isAbortError(error)) throw abortError();
      const data = { operation: 'fetchHistoricalCandles', symbol, interval, limit, hasEndTime: asked !== undefined };
      this.#report(error, 'historical_candles_api', data);
      throw error;
    }
  }

  #report(error: unknown, name: string, data: Record<string, unknown>): void {
    const tags = {
      feature: PERPS_CONSTANTS.FeatureName,
      service: 'HyperLiquidClientService',
      network: this.#network,
    };
    this.#infrastructure.logger.error(ensureError(error, name), { tags, context: { name, data } });
  }

  #log(message: string, data?: unknown): void {
    this.#infrastructure.debugLogger.log(message, data);
  }
}

export const toSocketUrl = (apiUrl: string): string => `${apiUrl.replace(/^http/, 'ws').replace(/\/$/, '')}/ws`;

const abortError = (): Error => Object.assign(new Error('Aborted'), { name: 'AbortError' });

const isTerminated = ({ socket }: Line): boolean => socket.socket.terminationSignal.aborted;

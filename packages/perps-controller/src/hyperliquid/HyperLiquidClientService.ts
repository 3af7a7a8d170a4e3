import { correctedNow } from '@nembra/controller-host';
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
import { createNonce } from './createNonce';

/** Signs typed data for one address. */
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

/** Detects a dead connection within seven seconds. Until then its last price would be taken for a live one. */
const KEEP_ALIVE = { interval: 3_000, timeout: 4_000 };

type Line = {
  http: HttpTransport;
  socket: WebSocketTransport;
  socketInfo?: InfoClient;
  httpInfo?: InfoClient;
  subscriptions?: SubscriptionClient;
  exchange?: ExchangeClient;
};

/** The provider's connection to the exchange: transports, clients and socket state. */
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

  /** A later call with another wallet replaces the signer; the socket stays open. */
  async initialize(wallet: PerpsWalletAdapter): Promise<void> {
    const line = this.#createTransports();
    this.#wallet = wallet;
    this.#createClients(line);
  }

  ensureInitialized(): void {
    if (!this.#line?.subscriptions) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
  }

  /** The client for read requests, over the socket or by HTTP. */
  getInfoClient({ useHttp = false }: { useHttp?: boolean } = {}): InfoClient {
    this.ensureInitialized();
    const client = useHttp ? this.#line?.httpInfo : this.#line?.socketInfo;
    if (!client) throw perpsError(PERPS_ERROR_CODES.INFO_CLIENT_NOT_AVAILABLE);
    return client;
  }

  getSubscriptionClient(): SubscriptionClient | undefined {
    return this.#line?.subscriptions;
  }

  /** Signs with the wallet of `initialize`, or with the given one, whose nonces are passed to `onSend`. */
  getExchangeClient(wallet?: PerpsWalletAdapter, onSend?: (nonce: number) => void): ExchangeClient {
    this.ensureInitialized();
    if (wallet && this.#line) {
      const http = checkAnswers(this.#line.http);
      const request: typeof http.request = (endpoint, payload, signal) => {
        onSend?.(Object(payload).nonce);
        return http.request(endpoint, payload, signal);
      };
      return this.#createExchangeClient({ ...http, request }, wallet);
    }
    const client = this.#line?.exchange;
    if (!client) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    return client;
  }

  isTestnetMode(): boolean {
    return this.#isTestnet;
  }

  /** Closes the old network's connection at once: a testnet order must never reach a mainnet client. */
  setTestnetMode(isTestnet: boolean): void {
    if (isTestnet === this.#isTestnet) return;
    this.#isTestnet = isTestnet;
    this.#dropLine();
  }

  getConnectionState(): WebSocketConnectionState {
    return this.#state;
  }

  /** Calls the listener with the current state, then for every change and reconnect attempt. */
  subscribeToConnectionState(listener: PerpsConnectionListener): () => void {
    // The same function may be subscribed twice, and each subscription ends separately.
    const own: PerpsConnectionListener = (state, attempt) => listener(state, attempt);
    this.#listeners.add(own);
    this.#tell(own);
    return () => void this.#listeners.delete(own);
  }

  setOnTerminateCallback(callback: ((error: Error) => void) | undefined): void {
    this.#onTerminate = callback;
  }

  /**
   * Called when `reconnect` has made a new socket, which has no subscriptions. When a socket reconnects by itself, the
   * client library renews them.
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

  /** Creates new clients when there are none, or when their socket is closed for good. */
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
    // The answer is shared, so one caller's abort signal must not cancel it for the others.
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

  /** Closes the socket and opens a new one. */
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
    // The transport is already detached, so that `close` does not trigger the termination callback.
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
        // On phones the signal has no reason.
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
    // A new client would not have the old one's subscriptions.
    line.subscriptions ??= new SubscriptionClient({
      transport: checkFeeds(line.socket, (error, channel) => this.#report(error, 'subscription', { channel })),
    });
    line.exchange = this.#wallet && this.#createExchangeClient(http, this.#wallet);
  }

  #createExchangeClient(transport: Pick<HttpTransport, 'isTestnet' | 'request'>, wallet: PerpsWalletAdapter) {
    const network = this.#network;
    return new ExchangeClient({ transport, wallet, nonceManager: (signer) => createNonce(network, signer) });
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
      // A failing listener must not affect the connection.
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
      const endTime = asked ?? correctedNow();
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
      // The client library renames this error, so callers would not recognize it.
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

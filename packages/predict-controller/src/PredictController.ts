import type { AccountTreeControllerActions } from '@nembra/account-tree-controller';
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type EventsOf,
  type Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import {
  type TransactionControllerActions,
  type TransactionControllerEvents,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { AccountReads } from './AccountReads';
import { PredictAnalytics } from './analytics/PredictAnalytics';
import { POLYMARKET_PROVIDER_ID, PREDICT_BALANCE_CHAIN_ID, PREDICT_CONSTANTS } from './constants';
import { ensureError, PREDICT_ERROR_CODES, PredictError } from './errors';
import { type PredictFeatureFlags, resolvePredictFeatureFlags } from './flags';
import { filterHiddenMarkets, MarketHighlights } from './highlights';
import { findByAddress, type PredictHost, type ReadOptions, setByAddress } from './host';
import { PolymarketProvider } from './polymarket/PolymarketProvider';
import { hasBeenReported, log, setPolymarketPlatform } from './polymarket/platform';
import { WebSocketManager } from './polymarket/WebSocketManager';
import { reportOnceInAWhile } from './reportOnceInAWhile';
import { resolveCryptoTargetPrice } from './series/cryptoUpDown';
import { isPredictTransaction } from './trading/isPredictTransaction';
import { MoneyFlow } from './trading/MoneyFlow';
import { OrderFlow } from './trading/OrderFlow';
import type { TradeReports } from './trading/TradeReports';
import type { PredictTransactionStatusChange } from './types/events';
import type {
  FilterOptionsParams,
  GetMarketsParams,
  ListMarketsParams,
  MarketPage,
  MarketSearchResult,
  MarketSeriesParams,
  PredictFilterOption,
  PredictMarketRecord,
  SearchMarketsParams,
} from './types/market';
import type { PredictPlatform } from './types/platform';
import type {
  CryptoPriceParams,
  CryptoTargetPriceParams,
  PredictPricePoint,
  PriceHistoryParams,
  PriceQuery,
  PricesAnswer,
} from './types/prices';
import type { PredictControllerState } from './types/state';
import { type Traceable, withTrace } from './withTrace';

const METHODS = [
  'getMarkets',
  'listMarkets',
  'listFilterOptions',
  'searchMarkets',
  'getCarouselMarkets',
  'getMarket',
  'getMarketSeries',
  'getPriceHistory',
  'getCryptoPriceHistory',
  'getCryptoTargetPrice',
  'getPrices',
  'getPositions',
  'getActivity',
  'getUnrealizedPnL',
  'getAccountState',
  'getBalance',
  'refreshEligibility',
  'beforePublish',
  'beforeSign',
  'publish',
  'resume',
] as const;

export type PredictControllerActions =
  | ControllerGetStateAction<'PredictController', PredictControllerState>
  | ActionsOf<'PredictController', PredictController, (typeof METHODS)[number]>;
export type PredictControllerEvents =
  | ControllerStateChangeEvent<'PredictController', PredictControllerState>
  | EventsOf<'PredictController', { transactionStatusChanged: [change: PredictTransactionStatusChange] }>;

/** Its own names, and those of others that it uses. */
export type PredictControllerMessenger = Messenger<
  'PredictController',
  | PredictControllerActions
  | AccountsControllerActions
  | AccountTreeControllerActions
  | ApprovalControllerActions
  | NetworkControllerActions
  | TransactionControllerActions
  | KeyringControllerActions
  | RemoteFeatureFlagControllerActions,
  PredictControllerEvents | TransactionControllerEvents | RemoteFeatureFlagControllerEvents
>;

const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
// What is on its way ends with the session: a stored "pending" would match any later transaction.
const passing = { ...kept, persist: false };
const metadata = {
  eligibility: { ...passing, includeInStateLogs: true, includeInDebugSnapshot: true },
  lastError: { ...passing, includeInStateLogs: true },
  lastUpdateTimestamp: { ...passing, includeInStateLogs: true },
  balances: passing,
  claimablePositions: passing,
  claimedOutcomeIds: passing,
  pendingDeposits: passing,
  pendingClaims: passing,
  withdrawTransaction: passing,
  activeBuyOrders: passing,
  selectedPaymentToken: passing,
  // Killed after it was sent, an order would be bought again by whoever tries once more.
  unsettledOrders: { ...kept, usedInUi: false },
  accountMeta: kept,
};

export const getDefaultPredictControllerState = (): PredictControllerState => ({
  eligibility: { eligible: false, isUnknown: true },
  lastError: null,
  lastUpdateTimestamp: 0,
  balances: {},
  claimablePositions: {},
  claimedOutcomeIds: {},
  pendingDeposits: {},
  pendingClaims: {},
  withdrawTransaction: null,
  activeBuyOrders: {},
  selectedPaymentToken: null,
  unsettledOrders: {},
  accountMeta: {},
});

type WithTransaction = { transactionMeta: TransactionMeta };

const IS_OVER: readonly PredictTransactionStatusChange['status'][] = ['confirmed', 'failed'];

export type PredictControllerOptions = {
  messenger: PredictControllerMessenger;
  state?: Partial<PredictControllerState>;
  platform: PredictPlatform;
  /** Resolves once the state is on the disk. */
  flush(): Promise<void>;
};

/** The way to the markets of predictions. Reading them asks for no signature. */
export class PredictController extends BaseController<
  'PredictController',
  PredictControllerState,
  PredictControllerMessenger
> {
  readonly #traceable: Traceable;
  readonly #host: PredictHost;
  readonly #flush: () => Promise<void>;
  #isActive = true;
  #provider: PolymarketProvider | undefined;
  #accountReads: AccountReads | undefined;
  #predictAnalytics: PredictAnalytics | undefined;
  #orderFlow: OrderFlow | undefined;
  #moneyFlow: MoneyFlow | undefined;
  #untoldChanges: PredictTransactionStatusChange[] | undefined = [];

  constructor({ messenger, state, platform: { reportError, ...rest }, flush }: PredictControllerOptions) {
    super({
      name: 'PredictController',
      metadata,
      messenger,
      state: { ...getDefaultPredictControllerState(), ...state },
    });
    const platform = { ...rest, reportError: reportOnceInAWhile(reportError) };
    this.#traceable = {
      tracer: platform.tracer,
      update: (change) => {
        this.update((draft) => {
          change(draft);
        });
      },
      report: (error, method, extras) => this.#host.reportError(error, method, extras),
    };
    this.#host = this.#createHost(platform);
    this.#flush = flush;
    setPolymarketPlatform({ ...platform, askPolygon: (...request) => this.#askPolygon(...request) });
    messenger.registerMethodActionHandlers(this, METHODS);
    messenger.subscribe('TransactionController:transactionStatusUpdated', (event: WithTransaction) =>
      this.handleTransactionStatusUpdate(event),
    );
    messenger.subscribe('PredictController:transactionStatusChanged', (change: PredictTransactionStatusChange) => {
      if (IS_OVER.includes(change.status)) this.#untoldChanges?.push(change);
    });
  }

  /** What has ended before anybody could tell the user: after a restart that is before the login. From then on listen. */
  takeUntoldChanges(): PredictTransactionStatusChange[] {
    const untold = this.#untoldChanges ?? [];
    this.#untoldChanges = undefined;
    return untold;
  }

  /** A page of a category. The first begins with the markets that are highlighted there. */
  getMarkets(params: GetMarketsParams): Promise<MarketPage> {
    const { category, afterCursor } = params;
    return this.#read(
      {
        method: 'getMarkets',
        name: 'Predict Get Markets',
        tags: category === undefined ? {} : { category },
        errorContext: { category, hasAfterCursor: Boolean(afterCursor) },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: describePage,
      },
      async (provider) => {
        const { marketHighlightsFlag, hiddenMarketsFlag } = this.#resolveFeatureFlags();
        const page = await provider.getMarkets(params);
        const markets =
          category !== undefined && !afterCursor
            ? await new MarketHighlights(provider).putFirst(page.markets, category, marketHighlightsFlag)
            : page.markets;
        return { markets: filterHiddenMarkets(markets, hiddenMarketsFlag, category), nextCursor: page.nextCursor };
      },
    );
  }

  /** A page of the markets that fit some filters. */
  listMarkets(params: ListMarketsParams): Promise<MarketPage> {
    return this.#read(
      {
        method: 'listMarkets',
        name: 'Predict List Markets',
        errorContext: { hasAfterCursor: Boolean(params.afterCursor) },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: describePage,
      },
      (provider) => provider.listMarkets(params),
    );
  }

  /** Filters by the tags that stand beside a tag. */
  listFilterOptions(params: FilterOptionsParams): Promise<PredictFilterOption[]> {
    return this.#read(
      {
        method: 'listFilterOptions',
        name: 'Predict List Filter Options',
        errorContext: { source: params.source },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: ({ length }) => ({ optionCount: length }),
      },
      (provider) => provider.listFilterOptions(params),
    );
  }

  /** Markets that words lead to; none for blanks. */
  async searchMarkets(params: SearchMarketsParams): Promise<MarketSearchResult> {
    const q = params.q.trim();
    if (!q) return { markets: [], totalResults: 0 };
    return this.#read(
      {
        method: 'searchMarkets',
        name: 'Predict Get Markets',
        errorContext: { hasSearchQuery: true },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: ({ markets }) => ({ marketCount: markets.length }),
      },
      (provider) => provider.searchMarkets({ ...params, q }),
    );
  }

  /** What the venue shows on its own first page. */
  getCarouselMarkets(): Promise<PredictMarketRecord[]> {
    return this.#read(
      {
        method: 'getCarouselMarkets',
        name: 'Predict Get Markets',
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: ({ length }) => ({ marketCount: length }),
      },
      (provider) => provider.getCarouselMarkets(),
    );
  }

  async getMarket({ marketId: id }: { marketId: string | number }): Promise<PredictMarketRecord> {
    const marketId = String(id ?? '');
    if (!marketId) throw new Error('marketId is required');
    return this.#read(
      {
        method: 'getMarket',
        name: 'Predict Get Market',
        errorContext: { marketId },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKET_DETAILS_FAILED,
      },
      async (provider) => {
        try {
          return await provider.getMarketDetails({ marketId });
        } catch (error) {
          throw error instanceof Error ? error : new PredictError(PREDICT_ERROR_CODES.MARKET_DETAILS_FAILED);
        }
      },
    );
  }

  /** The markets of a series that end within a window, the next one first. */
  getMarketSeries(params: MarketSeriesParams): Promise<PredictMarketRecord[]> {
    return this.#read(
      {
        method: 'getMarketSeries',
        name: 'Predict Get Markets',
        errorContext: { seriesId: params.seriesId },
        fallbackErrorCode: PREDICT_ERROR_CODES.MARKETS_FAILED,
        traceData: ({ length }) => ({ marketCount: length }),
      },
      (provider) => provider.getMarketSeries(params),
    );
  }

  getPriceHistory(params: PriceHistoryParams): Promise<PredictPricePoint[]> {
    const { marketId, fidelity, interval } = params;
    return this.#read(
      {
        method: 'getPriceHistory',
        name: 'Predict Get Price History',
        tags: interval ? { interval } : {},
        errorContext: { marketId, fidelity, interval },
        fallbackErrorCode: PREDICT_ERROR_CODES.PRICE_HISTORY_FAILED,
        traceData: ({ length }) => ({ pointCount: length }),
      },
      (provider) => provider.getPriceHistory(params),
    );
  }

  /** What a coin has cost since a stretch of a series began. */
  getCryptoPriceHistory(params: CryptoPriceParams): Promise<PredictPricePoint[]> {
    const { symbol, eventStartTime, variant, endDate } = params;
    return this.#read(
      {
        method: 'getCryptoPriceHistory',
        name: 'Predict Get Crypto Price History',
        tags: { symbol, variant },
        errorContext: { symbol, eventStartTime, variant, endDate },
        fallbackErrorCode: PREDICT_ERROR_CODES.CRYPTO_PRICE_HISTORY_FAILED,
        traceData: ({ length }) => ({ pointCount: length }),
      },
      (provider) => provider.getCryptoPriceHistory(params),
    );
  }

  /** The price that a coin must pass, or null while nobody knows it. */
  getCryptoTargetPrice(params: CryptoTargetPriceParams & { eventId: string }): Promise<number | null> {
    const { eventId, symbol } = params;
    return this.#read(
      {
        method: 'getCryptoTargetPrice',
        name: 'Predict Get Crypto Target Price',
        tags: { symbol },
        errorContext: { eventId, symbol },
        fallbackErrorCode: PREDICT_ERROR_CODES.UNKNOWN_ERROR,
        updateErrorState: false,
      },
      async (provider) => {
        const price = await provider.getCryptoTargetPrice(params).catch(() => null);
        if (price !== null && price > 0) return price;
        log(
          `[${PREDICT_CONSTANTS.FEATURE_NAME}] Crypto target price API failed for event ${eventId}, falling back to market metadata`,
        );
        try {
          return resolveCryptoTargetPrice(await provider.getMarketDetails({ marketId: eventId }));
        } catch {
          return null;
        }
      },
    );
  }

  /** What shares cost, and what they bring, at this moment. */
  getPrices({ queries }: { queries: PriceQuery[] }): Promise<PricesAnswer> {
    const count = queries?.length ?? 0;
    return this.#read(
      {
        method: 'getPrices',
        name: 'Predict Get Prices',
        data: { queryCount: count },
        errorContext: { queriesCount: count },
        fallbackErrorCode: PREDICT_ERROR_CODES.UNKNOWN_ERROR,
        traceData: ({ results }) => ({ priceCount: results.length }),
      },
      (provider) => provider.getPrices({ queries }),
    );
  }

  /** Tells of each new price of some coins until the function that it gives is called. */
  subscribeToCryptoPrices(...args: Parameters<WebSocketManager['subscribeToCryptoPrices']>): () => void {
    return WebSocketManager.getInstance().subscribeToCryptoPrices(...args);
  }

  subscribeToMarketPrices(...args: Parameters<WebSocketManager['subscribeToMarketPrices']>): () => void {
    return WebSocketManager.getInstance().subscribeToMarketPrices(...args);
  }

  subscribeToGameUpdates(...args: Parameters<WebSocketManager['subscribeToGame']>): () => void {
    return WebSocketManager.getInstance().subscribeToGame(...args);
  }

  getConnectionStatus() {
    return WebSocketManager.getInstance().getConnectionStatus();
  }

  /** What an account holds at the venue: the selected one's, here and below, where no other is named. */
  getPositions(...args: Parameters<AccountReads['getPositions']>) {
    return this.#accounts.getPositions(...args);
  }

  getActivity(...args: Parameters<AccountReads['getActivity']>) {
    return this.#accounts.getActivity(...args);
  }

  getUnrealizedPnL(...args: Parameters<AccountReads['getUnrealizedPnL']>) {
    return this.#accounts.getUnrealizedPnL(...args);
  }

  /** The wallet that trades for the selected account. */
  getAccountState() {
    return this.#accounts.getAccountState();
  }

  /** The dollars that an account can trade with. */
  getBalance(...args: Parameters<AccountReads['getBalance']>) {
    return this.#accounts.getBalance(...args);
  }

  /** Asks whether the venue serves the user. From then on that is asked again when the user or the network returns. */
  refreshEligibility() {
    return this.#accounts.refreshEligibility();
  }

  /** What an order would cost and bring. It asks for no signature. */
  previewOrder(...args: Parameters<OrderFlow['previewOrder']>) {
    return this.#orders.previewOrder(...args);
  }

  /** The dearest purchase that a balance allows, fees included, or null. */
  previewMaxBuyOrder(...args: Parameters<OrderFlow['previewMaxBuyOrder']>) {
    return this.#orders.previewMaxBuyOrder(...args);
  }

  startPredictBuyAttempt(...args: Parameters<OrderFlow['startPredictBuyAttempt']>) {
    return this.#orders.startPredictBuyAttempt(...args);
  }

  cancelRetryablePredictBuyAttempt(...args: Parameters<OrderFlow['cancelRetryablePredictBuyAttempt']>) {
    return this.#orders.cancelRetryablePredictBuyAttempt(...args);
  }

  trackPredictOrderEvent(...args: Parameters<TradeReports['trackPredictOrderEvent']>) {
    this.#orders.reports.trackPredictOrderEvent(...args);
  }

  /** Places an order for the selected account. It never fails: the result says what was filled, or what went wrong. */
  placeOrder(...args: Parameters<OrderFlow['placeOrder']>) {
    return this.#orders.placeOrder(...args);
  }

  /** Begins the order that a sheet shows, with a payment by another token that waits for its amount. */
  initPayWithAnyToken() {
    return this.#orders.initPayWithAnyToken();
  }

  /** Asks what has become of an order that an earlier run of the app has sent. It signs as the owner. */
  resumeUnsettledOrder(ownerAddress: Hex): Promise<void> {
    return this.#venue.resumeUnsettledOrder(this.#accounts.getSigner(ownerAddress));
  }

  clearOrderError(): void {
    this.#orders.clearOrderError();
  }

  clearActiveOrderTransactionId(): void {
    this.#orders.clearActiveOrderTransactionId();
  }

  /** For whoever leaves the sheet. An order that is on its way goes on. */
  clearActiveOrder(address?: string): void {
    this.#orders.clearActiveOrder(address);
  }

  /** Null, or the stand-in for the balance, lets the balance pay. */
  selectPaymentToken(...args: Parameters<OrderFlow['selectPaymentToken']>) {
    this.#orders.selectPaymentToken(...args);
  }

  /** These three put a transaction before the user and resolve once it is there. */
  depositWithConfirmation(...args: Parameters<MoneyFlow['depositWithConfirmation']>) {
    return this.#money.depositWithConfirmation(...args);
  }

  claimWithConfirmation(...args: Parameters<MoneyFlow['claimWithConfirmation']>) {
    return this.#money.claimWithConfirmation(...args);
  }

  prepareWithdraw() {
    return this.#money.prepareWithdraw();
  }

  /** These four are asked on the way of each transaction that moves money of a trading wallet. */
  beforeSign(...args: Parameters<MoneyFlow['beforeSign']>) {
    return this.#money.beforeSign(...args);
  }

  beforePublish(...args: Parameters<MoneyFlow['beforePublish']>) {
    return this.#money.beforePublish(...args);
  }

  publish(...args: Parameters<MoneyFlow['publish']>) {
    return this.#money.publish(...args);
  }

  resume(...args: Parameters<MoneyFlow['resume']>) {
    return this.#money.resume(...args);
  }

  handleTransactionStatusUpdate(event: WithTransaction): void {
    const { transactionMeta } = event;
    // What was sped up has a type of its own; its first record knows what it is.
    const isFasterForm = transactionMeta.type === TransactionType.retry;
    if (isFasterForm || isPredictTransaction(transactionMeta)) this.#money.handleTransactionStatusUpdate(event);
  }

  /** What users see of predictions, and do there. Screens tell it. */
  trackBetslipDismissed(...args: Parameters<PredictAnalytics['trackBetslipDismissed']>): void {
    this.#analytics.trackBetslipDismissed(...args);
  }

  trackFeedViewed(...args: Parameters<PredictAnalytics['trackFeedViewed']>): void {
    this.#analytics.trackFeedViewed(...args);
  }

  trackMarketDetailsOpened(...args: Parameters<PredictAnalytics['trackMarketDetailsOpened']>): void {
    this.#analytics.trackMarketDetailsOpened(...args);
  }

  trackGeoBlockTriggered(...args: Parameters<PredictAnalytics['trackGeoBlockTriggered']>): void {
    this.#analytics.trackGeoBlockTriggered(...args);
  }

  trackPositionsScreenViewed(...args: Parameters<PredictAnalytics['trackPositionsTabViewed']>): void {
    this.#analytics.trackPositionsTabViewed(...args);
  }

  trackPositionsTabViewed(...args: Parameters<PredictAnalytics['trackPositionsTabViewed']>): void {
    this.#analytics.trackPositionsTabViewed(...args);
  }

  trackHomeSectionInteraction(...args: Parameters<PredictAnalytics['trackHomeSectionInteraction']>): void {
    this.#analytics.trackHomeSectionInteraction(...args);
  }

  trackFeedFilterChanged(...args: Parameters<PredictAnalytics['trackFeedFilterChanged']>): void {
    this.#analytics.trackFeedFilterChanged(...args);
  }

  trackTradeConsidered(): void {
    this.#analytics.trackTradeConsidered();
  }

  /** Without the user before it, or without leave to ask services, the sockets are closed. */
  setActive(isActive: boolean): void {
    if (this.#isActive === isActive) return;
    this.#isActive = isActive;
    // Whoever has never looked at predictions has nothing to wake.
    if (!this.#provider) return;
    WebSocketManager.getInstance().setInForeground(isActive);
    if (isActive) this.#accountReads?.recheckEligibility();
  }

  /** For when the network returns: lines that had been given up open again. */
  reconnect(): void {
    if (!this.#provider || !this.#isActive) return;
    WebSocketManager.getInstance().reconnectAll();
    this.#accountReads?.recheckEligibility();
  }

  /** Forgets the accounts of a wallet that is erased. */
  resetState(): void {
    this.update(() => getDefaultPredictControllerState());
    // What is still being read of its accounts is kept no more.
    this.#accountReads?.end();
    this.#accountReads = undefined;
    this.#provider?.forgetAccounts();
    this.#orderFlow = undefined;
    this.#moneyFlow = undefined;
    this.#untoldChanges &&= [];
  }

  override destroy(): void {
    if (this.#provider) WebSocketManager.getInstance().cleanup();
    this.#provider?.forgetAccounts();
    super.destroy();
  }

  async #askPolygon(method: string, params: unknown[]): Promise<unknown> {
    const id = this.messenger.call('NetworkController:findNetworkClientIdByChainId', PREDICT_BALANCE_CHAIN_ID);
    const { blockTracker, provider } = this.messenger.call('NetworkController:getNetworkClientById', id);
    // The wallet's nodes answer from the last block that they have heard of, and money may have moved since.
    await blockTracker.checkForLatestBlock().catch(() => undefined);
    return provider.request({ method, params });
  }

  #resolveFeatureFlags(): PredictFeatureFlags {
    return resolvePredictFeatureFlags(this.messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags);
  }

  // Both are made with their first use: their modules have no part in the start.
  get #venue(): PolymarketProvider {
    if (this.#provider) return this.#provider;
    this.#provider = new PolymarketProvider({
      getFeatureFlags: () => this.#resolveFeatureFlags(),
      onWalletCreation: (outcome) => this.#orders.reports.trackWalletCreation(outcome),
      unsettledOrders: {
        read: (ownerAddress) => findByAddress(this.state.unsettledOrders, ownerAddress),
        write: async (ownerAddress, order) => {
          this.#traceable.update(({ unsettledOrders }) => setByAddress(unsettledOrders, ownerAddress, order));
          await this.#flush();
        },
      },
      onLateOrder: (order) => this.#orders.tellOfLateOrder(order),
    });
    // The sockets outlive a wallet, and may have been closed for the one before.
    WebSocketManager.getInstance().setInForeground(this.#isActive);
    return this.#provider;
  }

  get #accounts(): AccountReads {
    this.#accountReads ??= new AccountReads(this.#host);
    return this.#accountReads;
  }

  get #orders(): OrderFlow {
    this.#orderFlow ??= new OrderFlow(this.#host, this.#accounts);
    return this.#orderFlow;
  }

  get #money(): MoneyFlow {
    this.#moneyFlow ??= new MoneyFlow(this.#host, this.#accounts, this.#orders);
    return this.#moneyFlow;
  }

  get #analytics(): PredictAnalytics {
    this.#predictAnalytics ??= new PredictAnalytics({
      getEligibility: () => this.state.eligibility,
      trackEvent: (event) => this.#host.trackEvent(event),
    });
    return this.#predictAnalytics;
  }

  #createHost({ isAllowed, reportError, trackEvent }: PredictPlatform): PredictHost {
    const readState = () => this.state;
    const readVenue = () => this.#venue;
    return {
      messenger: this.messenger,
      get state() {
        return readState();
      },
      get provider() {
        return readVenue();
      },
      isAllowed,
      trackEvent,
      update: (change) => this.#traceable.update(change),
      read: (options, operation) => this.#read(options, operation),
      reportError(error, method, extras) {
        if (hasBeenReported(error)) return;
        reportError(ensureError(error), {
          tags: { feature: PREDICT_CONSTANTS.FEATURE_NAME },
          context: { name: `PredictController.${method}`, data: { method, ...extras } },
        });
      },
    };
  }

  #read<Result>(options: ReadOptions<Result>, operation: (provider: PolymarketProvider) => Promise<Result>) {
    const { name, tags, data, errorContext, ...rest } = options;
    return withTrace(
      this.#traceable,
      {
        ...rest,
        trace: {
          name,
          op: 'predict.data.fetch',
          tags: { feature: PREDICT_CONSTANTS.FEATURE_NAME, providerId: POLYMARKET_PROVIDER_ID, ...tags },
          data,
        },
        errorContext: { providerId: POLYMARKET_PROVIDER_ID, ...errorContext },
      },
      () => operation(this.#venue),
    );
  }
}

const describePage = ({ markets, nextCursor }: MarketPage) => ({
  marketCount: markets.length,
  hasNextCursor: Boolean(nextCursor),
});

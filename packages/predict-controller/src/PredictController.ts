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
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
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
  TransactionStatus,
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
import { type ActiveBuyOrder, ActiveOrderState } from './types/account';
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
import type { GetTradeTotalParams } from './types/provider';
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

/** The controller's own actions and events, and those of others that it uses. */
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
  PredictControllerEvents | KeyringControllerEvents | TransactionControllerEvents | RemoteFeatureFlagControllerEvents
>;

const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
// Pending operations are not stored: after a restart, a stored "pending" would match any later transaction.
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
  // Stored, so that after a restart the user hears of an order that was waiting for the wallet to be unlocked.
  activeBuyOrders: kept,
  selectedPaymentToken: passing,
  // Stored, or a user who retries after the app was killed would buy the same order twice.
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

/** Reads prediction markets, trades on them and moves money to and from the trading wallet. */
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
  #interruptedOrders: readonly ActiveBuyOrder[];

  constructor({ messenger, state, platform: { reportError, ...rest }, flush }: PredictControllerOptions) {
    super({
      name: 'PredictController',
      metadata,
      messenger,
      state: { ...getDefaultPredictControllerState(), ...state, activeBuyOrders: {} },
    });
    // The result of an order that was sent is still asked for, and reported by itself.
    this.#interruptedOrders = Object.entries(state?.activeBuyOrders ?? {})
      .filter(([address]) => !findByAddress(state?.unsettledOrders ?? {}, address))
      .map(([, order]) => order);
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

  /** Returns the transactions that ended after a restart before the user logged in. Listen for events from then on. */
  takeUntoldChanges(): PredictTransactionStatusChange[] {
    const untold = this.#untoldChanges ?? [];
    this.#untoldChanges = undefined;
    this.#endInterruptedOrders();
    return untold;
  }

  /** No event follows for a deposit that had arrived before the restart, and its order was never sent. */
  #endInterruptedOrders(): void {
    const ids = this.#interruptedOrders
      .filter(({ state }) => state !== ActiveOrderState.PREVIEW)
      .map(({ transactionId }) => transactionId);
    this.#interruptedOrders = [];
    for (const id of ids) {
      const search = { searchCriteria: { id, status: TransactionStatus.confirmed } };
      const [transactionMeta] = this.messenger.call('TransactionController:getTransactions', search);
      if (id && transactionMeta) this.handleTransactionStatusUpdate({ transactionMeta });
    }
  }

  /** A page of a category. The first page starts with the highlighted markets. */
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

  /** A page of the markets that match the filters. */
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

  /** The filters for the tags related to a tag. */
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

  /** Searches markets by text; an empty query finds none. */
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

  /** The markets that the venue shows on its own home page. */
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

  /** The markets of a series that end within a time range, the next one first. */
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

  /** The prices of a coin since a period of a series began. */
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

  /** The price that a coin must pass, or null while it is unknown. */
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

  /** The current buy and sell prices of shares. */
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

  /** Reports each new price of some coins until the returned function is called. */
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

  /** The positions of an account. Here and below, the selected account is used where no other is given. */
  getPositions(...args: Parameters<AccountReads['getPositions']>) {
    return this.#accounts.getPositions(...args);
  }

  getActivity(...args: Parameters<AccountReads['getActivity']>) {
    return this.#accounts.getActivity(...args);
  }

  /** What a bet has cost, or a sale has brought, with all fees. In dollars. */
  getTradeTotal(params: GetTradeTotalParams): Promise<number | undefined> {
    return this.#venue.getTradeTotal(params);
  }

  getUnrealizedPnL(...args: Parameters<AccountReads['getUnrealizedPnL']>) {
    return this.#accounts.getUnrealizedPnL(...args);
  }

  /** The trading wallet of the selected account. */
  getAccountState() {
    return this.#accounts.getAccountState();
  }

  /** The dollars that an account can trade with. */
  getBalance(...args: Parameters<AccountReads['getBalance']>) {
    return this.#accounts.getBalance(...args);
  }

  /** Checks whether the venue serves the user, and checks again whenever the user or the network returns. */
  refreshEligibility() {
    return this.#accounts.refreshEligibility();
  }

  /** What an order would cost and bring. Asks for no signature. */
  previewOrder(...args: Parameters<OrderFlow['previewOrder']>) {
    return this.#orders.previewOrder(...args);
  }

  /** The largest purchase that a balance covers with its fees, or null. */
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

  /** Places an order for the selected account. Never rejects: the result holds the fill or the error. */
  placeOrder(...args: Parameters<OrderFlow['placeOrder']>) {
    return this.#orders.placeOrder(...args);
  }

  /** Starts the order of a buy sheet, with a payment in another token that waits for its amount. */
  initPayWithAnyToken() {
    return this.#orders.initPayWithAnyToken();
  }

  /** Checks what became of an order that was sent before the app restarted. Signs as the owner. */
  resumeUnsettledOrder(ownerAddress: Hex): Promise<void> {
    return this.#venue.resumeUnsettledOrder(this.#accounts.getSigner(ownerAddress));
  }

  clearOrderError(): void {
    this.#orders.clearOrderError();
  }

  clearActiveOrderTransactionId(): void {
    this.#orders.clearActiveOrderTransactionId();
  }

  /** Call it when the buy sheet closes. An order that was already sent continues. */
  clearActiveOrder(address?: string): void {
    this.#orders.clearActiveOrder(address);
  }

  /** Null, or the placeholder token of the balance, means paying from the balance. */
  selectPaymentToken(...args: Parameters<OrderFlow['selectPaymentToken']>) {
    this.#orders.selectPaymentToken(...args);
  }

  /** The next three methods show the user a transaction to confirm, and resolve once it is shown. */
  depositWithConfirmation(...args: Parameters<MoneyFlow['depositWithConfirmation']>) {
    return this.#money.depositWithConfirmation(...args);
  }

  claimWithConfirmation(...args: Parameters<MoneyFlow['claimWithConfirmation']>) {
    return this.#money.claimWithConfirmation(...args);
  }

  prepareWithdraw() {
    return this.#money.prepareWithdraw();
  }

  /** The next four methods are hooks that run for each transaction of a trading wallet. */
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
    // A sped-up transaction has the type "retry"; only the original transaction tells what it is for.
    const isFasterForm = transactionMeta.type === TransactionType.retry;
    if (isFasterForm || isPredictTransaction(transactionMeta)) this.#money.handleTransactionStatusUpdate(event);
  }

  /** The track methods report what users see and do in the feature. Screens call them. */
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

  /** The sockets are closed while the app is in the background or basic functionality is off. */
  setActive(isActive: boolean): void {
    if (this.#isActive === isActive) return;
    this.#isActive = isActive;
    // A user who has never opened predictions has no sockets to reopen.
    if (!this.#provider) return;
    WebSocketManager.getInstance().setInForeground(isActive);
    if (isActive) this.#accountReads?.recheckEligibility();
  }

  /** Call it when the network returns: reopens connections that were given up. */
  reconnect(): void {
    if (!this.#provider || !this.#isActive) return;
    WebSocketManager.getInstance().reconnectAll();
    this.#accountReads?.recheckEligibility();
  }

  /** Deletes the accounts' state when the wallet is erased. */
  resetState(): void {
    this.update(() => getDefaultPredictControllerState());
    // Reads that are still running must not write the erased accounts' data to the state.
    this.#accountReads?.end();
    this.#accountReads = undefined;
    this.#provider?.forgetAccounts();
    this.#orderFlow = undefined;
    this.#moneyFlow = undefined;
    this.#untoldChanges &&= [];
    this.#interruptedOrders = [];
  }

  override destroy(): void {
    if (this.#provider) WebSocketManager.getInstance().cleanup();
    this.#provider?.forgetAccounts();
    super.destroy();
  }

  async #askPolygon(method: string, params: unknown[]): Promise<unknown> {
    const id = this.messenger.call('NetworkController:findNetworkClientIdByChainId', PREDICT_BALANCE_CHAIN_ID);
    const { blockTracker, provider } = this.messenger.call('NetworkController:getNetworkClientById', id);
    // The nodes answer from the last block that they know, and money may have moved since.
    await blockTracker.checkForLatestBlock().catch(() => undefined);
    return provider.request({ method, params });
  }

  #resolveFeatureFlags(): PredictFeatureFlags {
    return resolvePredictFeatureFlags(this.messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags);
  }

  // Both are created on first use, which keeps their modules out of the app's start.
  get #venue(): PolymarketProvider {
    if (this.#provider) return this.#provider;
    this.#provider = new PolymarketProvider({
      getFeatureFlags: () => this.#resolveFeatureFlags(),
      onWalletCreation: (outcome) => this.#orders.reports.trackWalletCreation(outcome),
      unsettledOrders: {
        read: (ownerAddress) => findByAddress(this.state.unsettledOrders, ownerAddress),
        write: async (ownerAddress, order) => {
          this.#traceable.update(({ unsettledOrders }) => setByAddress(unsettledOrders, ownerAddress, order));
          // An order that has ended leaves the disk together with its active order. Otherwise, after a crash between the
          // two, a placed bet would be reported as not placed.
          if (order) await this.#flush();
        },
      },
      onLateOrder: (order) => this.#orders.tellOfLateOrder(order),
    });
    // The sockets are shared by the process, and may have been closed for the previous wallet.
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

import type { CandlePeriod, TimeDuration, WebSocketConnectionState } from '../constants/connection';
import type {
  DecimalText,
  PerpsAccountState,
  PerpsAssetRoute,
  PerpsCancelOrderParams,
  PerpsCancelOrderResult,
  PerpsCancelOrdersResult,
  PerpsCandleData,
  PerpsClosePositionParams,
  PerpsClosePositionsParams,
  PerpsClosePositionsResult,
  PerpsDexTransferParams,
  PerpsEditOrderParams,
  PerpsFeeResolution,
  PerpsFeeResult,
  PerpsFlipPositionParams,
  PerpsFundingRecord,
  PerpsHistoricalPortfolio,
  PerpsMarketData,
  PerpsMarketInfo,
  PerpsOrder,
  PerpsOrderBook,
  PerpsOrderFill,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsOutcome,
  PerpsPathFilter,
  PerpsPosition,
  PerpsPriceUpdate,
  PerpsProviderId,
  PerpsUpdateMarginParams,
  PerpsUpdateTpslParams,
  PerpsUserHistoryItem,
  PerpsValidationResult,
  PerpsWithdrawParams,
  PerpsWithdrawResult,
} from './records';

/** An account: `eip155:<chain>:<address>`. */
export type PerpsAccountSelection = { accountId?: string };

/** `standalone` with an address reads any account, without a wallet and without starting the provider. */
export type PerpsAccountReadParams = PerpsAccountSelection & {
  standalone?: boolean;
  userAddress?: string;
  /**
   * Fails when any DEX or provider gave no answer, not only when the main one did: for what is kept, and for whoever
   * acts on all there is.
   */
  mustBeComplete?: boolean;
};
export type PerpsTimeRange = { startTime?: number; endTime?: number };
export type PerpsUserHistoryParams = PerpsAccountSelection &
  PerpsTimeRange &
  Pick<PerpsAccountReadParams, 'mustBeComplete'> & {
    /** Also what was sent to other users, as withdrawals. */
    withSent?: boolean;
  };
export type PerpsReadOptions = { forceRefresh?: boolean };

export type PerpsMarketReadParams = {
  standalone?: boolean;
  symbols?: string[];
  /** One DEX, the empty text for the main one. */
  dex?: string;
  skipFilters?: boolean;
  skipCache?: boolean;
};

export type PerpsFillsParams = PerpsAccountSelection & PerpsTimeRange & { aggregateByTime?: boolean; limit?: number };
export type PerpsOrdersParams = PerpsAccountSelection & PerpsTimeRange & { limit?: number; offset?: number };

export type PerpsCandleRequest = {
  symbol: string;
  interval: CandlePeriod;
  /** 100 when absent. */
  limit?: number;
  endTime?: number;
  signal?: AbortSignal;
};

export type PerpsLiquidationPriceParams = {
  entryPrice: number;
  leverage: number;
  direction: 'long' | 'short';
  asset?: string;
};

/** Gives the margin, in dollars, under which the position is liquidated. */
export type PerpsMaintenanceMarginParams = { asset: string; positionSize: number; price: number };

export type PerpsFeeParams = {
  orderType: 'market' | 'limit';
  isMaker?: boolean;
  /** In dollars. */
  amount?: DecimalText;
  symbol: string;
};

export type PerpsReadiness = {
  ready: boolean;
  walletConnected: boolean;
  networkSupported: boolean;
  error?: string;
};

export type PerpsConnectionListener = (state: WebSocketConnectionState, reconnectionAttempt: number) => void;

/** Ends one subscription; a second call does nothing. */
export type Unsubscribe = () => void;

type Feed<Value extends unknown[], Params = unknown> = (
  params: Params & { callback: (...value: Value) => void },
) => Unsubscribe;

export type PerpsPricesParams = {
  symbols: string[];
  throttleMs?: number;
  includeOrderBook?: boolean;
  includeMarketData?: boolean;
};

export type PerpsOrderBookParams = {
  symbol: string;
  levels?: number;
  /** The exchange gathers the levels to so many figures. */
  nSigFigs?: 2 | 3 | 4 | 5;
  /** Only with 5 figures. */
  mantissa?: 2 | 5;
  onError?: (error: Error) => void;
};

export type PerpsCandlesParams = {
  symbol: string;
  interval: CandlePeriod;
  duration?: TimeDuration;
  onError?: (error: Error) => void;
};

/**
 * An exchange, as the controller and its services know it.
 *
 * Trading and money operations do not reject: they tell of a failure in their result. Reads of lists reject. A feed gives
 * its last value at once, ends for good with the function that it returned, and never calls back after that.
 */
export type PerpsProvider = {
  readonly protocolId: PerpsProviderId;

  disconnect(): Promise<PerpsOutcome>;
  toggleTestnet(): Promise<PerpsOutcome & { isTestnet: boolean }>;
  /** Rejects with `CONNECTION_TIMEOUT` when the live connection does not answer in time. */
  ping(timeoutMs?: number): Promise<void>;
  isReadyToTrade(): Promise<PerpsReadiness>;
  getCurrentAccountId(): Promise<string>;
  getWebSocketConnectionState?(): WebSocketConnectionState;
  subscribeToConnectionState?(listener: PerpsConnectionListener): Unsubscribe;
  reconnect?(): Promise<void>;
  setLiveDataConfig(config: PerpsLiveDataConfig): void;

  getPositions(params?: PerpsAccountReadParams): Promise<PerpsPosition[]>;
  getAccountState(params?: PerpsAccountReadParams & { source?: string }): Promise<PerpsAccountState>;
  getMarkets(params?: PerpsMarketReadParams): Promise<PerpsMarketInfo[]>;
  getMarketDataWithPrices(params?: PerpsMarketReadParams): Promise<PerpsMarketData[]>;
  getOrderFills(params?: PerpsFillsParams, options?: PerpsReadOptions): Promise<PerpsOrderFill[]>;
  /** From the live feed where it has begun, or else as `getOrderFills`. */
  getOrFetchFills(params?: PerpsFillsParams): Promise<PerpsOrderFill[]>;
  getOrders(params?: PerpsOrdersParams, options?: PerpsReadOptions): Promise<PerpsOrder[]>;
  getOpenOrders(params?: PerpsAccountReadParams): Promise<PerpsOrder[]>;
  getFunding(params?: PerpsOrdersParams, options?: PerpsReadOptions): Promise<PerpsFundingRecord[]>;
  /** An empty list when it fails, as with `getUserNonFundingLedgerUpdates`; whoever needs to know asks for all. */
  getUserHistory(params?: PerpsUserHistoryParams): Promise<PerpsUserHistoryItem[]>;
  getHistoricalPortfolio?(params?: PerpsAccountSelection): Promise<PerpsHistoricalPortfolio>;
  /** The empty text is the main DEX. */
  getAvailableDexs?(params?: unknown): Promise<string[]>;
  fetchHistoricalCandles?(request: PerpsCandleRequest): Promise<PerpsCandleData>;
  getDepositRoutes(params?: PerpsPathFilter): PerpsAssetRoute[];
  getWithdrawalRoutes(params?: PerpsPathFilter): PerpsAssetRoute[];
  getUserNonFundingLedgerUpdates?(params?: PerpsAccountSelection & PerpsTimeRange): Promise<unknown[]>;

  /** "0.00" for figures that make no position. */
  calculateLiquidationPrice(params: PerpsLiquidationPriceParams): Promise<DecimalText>;
  calculateMaintenanceMargin(params: PerpsMaintenanceMarginParams): Promise<number>;
  getMaxLeverage(asset: string): Promise<number>;
  calculateFees(params: PerpsFeeParams): Promise<PerpsFeeResult>;
  validateOrder(params: PerpsOrderParams): Promise<PerpsValidationResult>;
  validateClosePosition(params: PerpsClosePositionParams): Promise<PerpsValidationResult>;
  validateWithdrawal(params: PerpsWithdrawParams): Promise<PerpsValidationResult>;

  placeOrder(params: PerpsOrderParams): Promise<PerpsOrderResult>;
  editOrder(params: PerpsEditOrderParams): Promise<PerpsOrderResult>;
  cancelOrder(params: PerpsCancelOrderParams): Promise<PerpsCancelOrderResult>;
  cancelOrders?(orders: PerpsCancelOrderParams[]): Promise<PerpsCancelOrdersResult>;
  closePosition(params: PerpsClosePositionParams): Promise<PerpsOrderResult>;
  closePositions(params: PerpsClosePositionsParams): Promise<PerpsClosePositionsResult>;
  flipPosition(params: PerpsFlipPositionParams): Promise<PerpsOrderResult>;
  updatePositionTPSL(params: PerpsUpdateTpslParams): Promise<PerpsOrderResult>;
  updateMargin(params: PerpsUpdateMarginParams): Promise<PerpsOutcome>;
  withdraw(params: PerpsWithdrawParams): Promise<PerpsWithdrawResult>;
  transferBetweenDexs?(params: PerpsDexTransferParams): Promise<PerpsOutcome>;

  /** In force for the orders placed until the next call; nothing ends it. */
  setUserFeeResolution?(resolution: PerpsFeeResolution | undefined): void;
  setUserFeeDiscount?(discountBips: number | undefined): void;
  clearFeeCache?(userAddress?: string): void;

  subscribeToPrices: Feed<[PerpsPriceUpdate[]], PerpsPricesParams>;
  subscribeToPositions: Feed<[PerpsPosition[]], PerpsAccountSelection>;
  /** The second value is true when the list is the first snapshot. */
  subscribeToOrderFills: Feed<[fills: PerpsOrderFill[], isSnapshot?: boolean], PerpsAccountSelection>;
  subscribeToOrders: Feed<[PerpsOrder[]], PerpsAccountSelection>;
  subscribeToAccount: Feed<[PerpsAccountState | null], PerpsAccountSelection>;
  subscribeToOrderBook: Feed<[PerpsOrderBook], PerpsOrderBookParams>;
  subscribeToCandles: Feed<[PerpsCandleData], PerpsCandlesParams>;
  /** The symbols whose open interest is at its cap. */
  subscribeToOICaps: Feed<[string[]], PerpsAccountSelection>;
};

/** The least time between two messages to one listener, unless it names its own. */
export type PerpsLiveDataConfig = { priceThrottleMs?: number };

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

/** An account id: `eip155:<chain>:<address>`. */
export type PerpsAccountSelection = { accountId?: string };

/** With `standalone` and an address, any account can be read, without a wallet or an active connection. */
export type PerpsAccountReadParams = PerpsAccountSelection & {
  standalone?: boolean;
  userAddress?: string;
  /**
   * Fails when any DEX or provider did not answer, not only the main one. Needed when the answer is stored, or when all
   * positions or orders are changed.
   */
  mustBeComplete?: boolean;
};
export type PerpsTimeRange = { startTime?: number; endTime?: number };
export type PerpsUserHistoryParams = PerpsAccountSelection &
  PerpsTimeRange &
  Pick<PerpsAccountReadParams, 'mustBeComplete'> & {
    /** Includes transfers to other users, as withdrawals. */
    withSent?: boolean;
  };
export type PerpsReadOptions = { forceRefresh?: boolean };

export type PerpsMarketReadParams = {
  standalone?: boolean;
  symbols?: string[];
  /** The name of one DEX; '' is the main one. */
  dex?: string;
  skipFilters?: boolean;
  skipCache?: boolean;
};

export type PerpsFillsParams = PerpsAccountSelection & PerpsTimeRange & { aggregateByTime?: boolean; limit?: number };
export type PerpsOrdersParams = PerpsAccountSelection & PerpsTimeRange & { limit?: number; offset?: number };

export type PerpsCandleRequest = {
  symbol: string;
  interval: CandlePeriod;
  /** 100 by default. */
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

/** For the margin in dollars below which a position is liquidated. */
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

/** Ends a subscription; further calls do nothing. */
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
  /** The number of significant digits by which the exchange groups price levels. */
  nSigFigs?: 2 | 3 | 4 | 5;
  /** Only valid with 5 digits. */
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
 * An exchange, as used by the controller and its services. Trading and money operations do not reject but return a
 * failed result; reads reject. A feed reports its last value at once, and never calls back after its returned function
 * was called.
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
  /** From the live feed if it has started, otherwise like `getOrderFills`. */
  getOrFetchFills(params?: PerpsFillsParams): Promise<PerpsOrderFill[]>;
  getOrders(params?: PerpsOrdersParams, options?: PerpsReadOptions): Promise<PerpsOrder[]>;
  getOpenOrders(params?: PerpsAccountReadParams): Promise<PerpsOrder[]>;
  getFunding(params?: PerpsOrdersParams, options?: PerpsReadOptions): Promise<PerpsFundingRecord[]>;
  /** An empty list on failure, like `getUserNonFundingLedgerUpdates`, unless the answer must be complete. */
  getUserHistory(params?: PerpsUserHistoryParams): Promise<PerpsUserHistoryItem[]>;
  getHistoricalPortfolio?(params?: PerpsAccountSelection): Promise<PerpsHistoricalPortfolio>;
  /** The names of all DEXs; '' is the main one. */
  getAvailableDexs?(params?: unknown): Promise<string[]>;
  fetchHistoricalCandles?(request: PerpsCandleRequest): Promise<PerpsCandleData>;
  getDepositRoutes(params?: PerpsPathFilter): PerpsAssetRoute[];
  getWithdrawalRoutes(params?: PerpsPathFilter): PerpsAssetRoute[];
  getUserNonFundingLedgerUpdates?(params?: PerpsAccountSelection & PerpsTimeRange): Promise<unknown[]>;

  /** "0.00" when the parameters describe no valid position. */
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

  /** Applies to all orders until the next call. */
  setUserFeeResolution?(resolution: PerpsFeeResolution | undefined): void;
  setUserFeeDiscount?(discountBips: number | undefined): void;
  clearFeeCache?(userAddress?: string): void;

  subscribeToPrices: Feed<[PerpsPriceUpdate[]], PerpsPricesParams>;
  subscribeToPositions: Feed<[PerpsPosition[]], PerpsAccountSelection>;
  /** The second value is true for the first list. */
  subscribeToOrderFills: Feed<[fills: PerpsOrderFill[], isSnapshot?: boolean], PerpsAccountSelection>;
  subscribeToOrders: Feed<[PerpsOrder[]], PerpsAccountSelection>;
  subscribeToAccount: Feed<[PerpsAccountState | null], PerpsAccountSelection>;
  subscribeToOrderBook: Feed<[PerpsOrderBook], PerpsOrderBookParams>;
  subscribeToCandles: Feed<[PerpsCandleData], PerpsCandlesParams>;
  /** The symbols whose open interest is at its cap. */
  subscribeToOICaps: Feed<[string[]], PerpsAccountSelection>;
};

/** The minimum time between two messages to a listener, unless it sets its own. */
export type PerpsLiveDataConfig = { priceThrottleMs?: number };

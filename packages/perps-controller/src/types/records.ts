import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { PerpsErrorCode } from '../constants/errorCodes';
import type {
  PerpsOrderKind,
  PerpsStrategyOrderKind,
  PerpsTimeInForce,
  PerpsTriggerDirection,
  PerpsTriggerOrderKind,
} from './orderKinds';

/** The provider's exchange, or "aggregated" for all together. Stored: add new ones, never change existing ones. */
export type PerpsProviderId = 'hyperliquid' | 'myx' | 'aggregated';
export type PerpsNetwork = 'mainnet' | 'testnet';

/** A plain decimal number as a string, such as "-1.5": no exponent and no grouping. */
export type DecimalText = string;

/** Prices, sizes and amounts are decimal strings; times are milliseconds since 1970. */
export type PerpsPosition = {
  symbol: string;
  /** In coins: positive for long, negative for short. */
  size: DecimalText;
  entryPrice: DecimalText;
  /** In dollars. */
  positionValue: DecimalText;
  unrealizedPnl: DecimalText;
  marginUsed: DecimalText;
  leverage: { type: 'isolated' | 'cross'; value: number; rawUsd?: DecimalText };
  liquidationPrice: DecimalText | null;
  maxLeverage: number;
  /** A fraction, while the account's is in percent. */
  returnOnEquity: DecimalText;
  cumulativeFunding: { allTime: DecimalText; sinceOpen: DecimalText; sinceChange: DecimalText };
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  takeProfitCount: number;
  stopLossCount: number;
  takeProfitOrders?: PerpsTriggerOrder[];
  stopLossOrders?: PerpsTriggerOrder[];
  providerId?: PerpsProviderId;
};

/** A reduce-only trigger order of a position. */
export type PerpsTriggerOrder = {
  orderId: string;
  direction: PerpsTriggerDirection;
  orderType?: PerpsTriggerOrderKind;
  triggerPrice: DecimalText;
  /** The order's own size, or the whole position's. */
  size: DecimalText;
  isPartial: boolean;
  reduceOnly: boolean;
};

/** An open or past order. */
export type PerpsOrder = {
  orderId: string;
  symbol: string;
  side: 'buy' | 'sell';
  orderType: 'market' | 'limit';
  size: DecimalText;
  originalSize: DecimalText;
  price: DecimalText;
  filledSize: DecimalText;
  remainingSize: DecimalText;
  /** "open" while it is in the book, "canceled", or another status of the exchange in lower case. */
  status: string;
  timestamp: number;
  lastUpdated?: number;
  /** One of `DETAILED_ORDER_TYPES`, or another label of the exchange. */
  detailedOrderType?: string;
  isTrigger?: boolean;
  reduceOnly?: boolean;
  triggerPrice?: DecimalText;
  /** Closes the whole position instead of belonging to one order. */
  isPositionTpsl?: boolean;
  /** Created by the screens from the prices of another order. */
  isSynthetic?: boolean;
  parentOrderId?: string;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  takeProfitOrderId?: string;
  stopLossOrderId?: string;
  providerId?: PerpsProviderId;
};

export type PerpsOrderFill = {
  orderId: string;
  /** The exchange's id of this fill: two fills of an order may be equal otherwise. */
  tradeId?: string;
  symbol: string;
  side: 'buy' | 'sell';
  size: DecimalText;
  price: DecimalText;
  pnl: DecimalText;
  /** The exchange's text, such as "Open Long". */
  direction: string;
  fee: DecimalText;
  feeToken: string;
  timestamp: number;
  /** The position's signed size before this fill. */
  startPosition?: DecimalText;
  liquidation?: { liquidatedUser?: string; markPrice: DecimalText; method: string };
  detailedOrderType?: string;
  providerId?: PerpsProviderId;
};

export type PerpsFundingRecord = {
  symbol: string;
  /** Positive if received, negative if paid. */
  amountUsd: DecimalText;
  rate: DecimalText;
  timestamp: number;
};

/** A deposit or withdrawal. */
export type PerpsUserHistoryItem = {
  id: string;
  /** Only for a withdrawal: the id that `withdraw` returned. */
  withdrawalId?: string;
  timestamp: number;
  amount: DecimalText;
  asset: string;
  txHash: string;
  status: 'completed' | 'failed' | 'pending' | 'bridging';
  type: 'deposit' | 'withdrawal';
  details: {
    source: string;
    bridgeContract?: string;
    recipient?: string;
    blockNumber?: string;
    chainId?: string;
    synthetic?: boolean;
  };
  providerId?: PerpsProviderId;
};

export type PerpsDexBalance = {
  spendableBalance: DecimalText;
  withdrawableBalance: DecimalText;
  totalBalance: DecimalText;
};

export type PerpsAccountState = PerpsDexBalance & {
  marginUsed: DecimalText;
  unrealizedPnl: DecimalText;
  /** In percent, while a position's is a fraction. */
  returnOnEquity: DecimalText;
  /** By DEX, "main" for the main one. */
  subAccountBreakdown?: Record<string, PerpsDexBalance>;
  providerId?: PerpsProviderId;
};

/** A market's trading rules. */
export type PerpsMarketInfo = {
  /** The symbol. */
  name: string;
  szDecimals: number;
  maxLeverage: number;
  marginTableId: number;
  onlyIsolated?: true;
  /** With "strictIsolated", no margin can be taken out of a position. */
  marginMode?: string;
  isDelisted?: true;
  minimumOrderSize?: number;
  providerId?: PerpsProviderId;
};

/** A row of the market list, with formatted values. */
export type PerpsMarketData = {
  symbol: string;
  name: string;
  description?: string;
  /** "40x". */
  maxLeverage: string;
  szDecimals?: number;
  price: string;
  change24h: string;
  change24hPercent: string;
  volume: string;
  openInterest?: string;
  fundingRate?: number;
  nextFundingTime?: number;
  fundingIntervalHours?: number;
  /** The DEX of a HIP-3 market. */
  marketSource?: string;
  marketType?: PerpsMarketCategory;
  isHip3?: boolean;
  isNewMarket?: boolean;
  keywords?: string[];
  tags?: string[];
  categories?: string[];
  listedAt?: number;
  trend?: unknown;
  dataSource?: 'terminal-global-snapshot-mark';
  sourceExpiresAt?: number;
  isStale?: boolean;
  providerId?: PerpsProviderId;
};

export type PerpsMarketCategory = 'crypto' | 'stock' | 'pre-ipo' | 'forex' | 'commodity' | 'index' | 'etf';

export type PerpsPriceUpdate = {
  symbol: string;
  /** The middle between the best bid and ask. */
  price: DecimalText;
  timestamp: number;
  percentChange24h?: string;
  markPrice?: DecimalText;
  bestBid?: DecimalText;
  bestAsk?: DecimalText;
  spread?: DecimalText;
  funding?: number;
  /** These two are only set for subscribers that requested market data. */
  openInterest?: number;
  volume24h?: number;
  /** Absent means true. */
  isTradable?: boolean;
  providerId?: PerpsProviderId;
};

export type PerpsOrderBookLevel = {
  price: DecimalText;
  size: DecimalText;
  /** The sum of all sizes from the best level to this one. */
  total: DecimalText;
  notional: DecimalText;
  totalNotional: DecimalText;
};

/** Both sides begin with their best level. */
export type PerpsOrderBook = {
  bids: PerpsOrderBookLevel[];
  asks: PerpsOrderBookLevel[];
  spread: DecimalText;
  spreadPercentage: DecimalText;
  midPrice: DecimalText;
  lastUpdated: number;
  maxTotal: DecimalText;
};

export type PerpsCandle = {
  time: number;
  open: DecimalText;
  high: DecimalText;
  low: DecimalText;
  close: DecimalText;
  volume: DecimalText;
};

export type PerpsCandleData = { symbol: string; interval: string; candles: PerpsCandle[] };

/** The screen from which an order was placed, for analytics. */
export type PerpsTrackingData = {
  source?: string;
  entryPoint?: string;
  discoverySource?: string;
  perpDiscoverySource?: string;
  hlFeeRate?: number;
  [property: string]: unknown;
};

export type PerpsOrderParams = {
  symbol: string;
  isBuy: boolean;
  /** In coins. */
  size: DecimalText;
  orderType: PerpsOrderKind;
  price?: DecimalText;
  triggerPrice?: DecimalText;
  /** Only for limit orders. */
  timeInForce?: PerpsTimeInForce;
  reduceOnly?: boolean;
  /** 0x and 32 hex digits; any other text is ignored. */
  clientOrderId?: string;
  leverage?: number;
  /** The price with which the size was calculated. */
  currentPrice?: number;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  takeProfitSize?: DecimalText;
  stopLossSize?: DecimalText;
  /** 0 means no slippage, not the default. */
  maxSlippageBps?: number;
  /** A fraction. Only used without `maxSlippageBps`. */
  slippage?: number;
  grouping?: PerpsOrderGrouping;
  twapDuration?: number;
  twapRandomize?: boolean;
  scaleNumOrders?: number;
  scaleMinPrice?: DecimalText;
  scaleMaxPrice?: DecimalText;
  chaseIntervalMs?: number;
  chaseMaxDurationMs?: number;
  chaseMaxRepricings?: number;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

/** How orders sent together are linked: not at all, as children of the first, or to the whole position. */
export type PerpsOrderGrouping = 'na' | 'normalTpsl' | 'positionTpsl';

export type PerpsOrderResult = {
  success: boolean;
  /** The id of the order, or of the whole strategy. */
  orderId?: string;
  filledSize?: DecimalText;
  submittedSize?: DecimalText;
  averagePrice?: DecimalText;
  childOrderIds?: string[];
  /** Errors in parts of a placed order, such as a refused stop loss. */
  warnings?: string[];
  error?: string;
  providerId?: PerpsProviderId;
};

export type PerpsEditOrderParams = { orderId: string; newOrder: PerpsOrderParams };

export type PerpsCancelOrderParams = {
  orderId: string;
  symbol: string;
  /** Needed for a strategy, which is cancelled as a whole. */
  orderType?: 'market' | 'limit' | PerpsStrategyOrderKind;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

export type PerpsCancelOrderResult = {
  success: boolean;
  /** Absent when the request failed before the exchange answered. */
  orderId?: string;
  error?: string;
  providerId?: PerpsProviderId;
};

/** Without any list, all orders are cancelled, except the exits of positions, which must be requested by id. */
export type PerpsCancelOrdersParams = { orderIds?: string[]; symbols?: string[]; cancelAll?: boolean };

export type PerpsCancelOrdersResult = {
  /** True if at least one was cancelled. */
  success: boolean;
  successCount: number;
  failureCount: number;
  results: { orderId: string; symbol: string; success: boolean; error?: string }[];
};

export type PerpsClosePositionParams = {
  symbol: string;
  /** Absent or empty to close the whole position, however small. */
  size?: DecimalText;
  orderType?: 'market' | 'limit';
  price?: DecimalText;
  currentPrice?: number;
  maxSlippageBps?: number;
  slippage?: number;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

export type PerpsClosePositionsParams = {
  /** Absent to close all. */
  symbols?: string[];
  closeAll?: boolean;
  maxSlippageBps?: number;
  trackingData?: PerpsTrackingData;
};

export type PerpsClosePositionsResult = {
  /** True if at least one was closed. */
  success: boolean;
  successCount: number;
  failureCount: number;
  results: { symbol: string; success: boolean; filledSize?: DecimalText; error?: string }[];
};

export type PerpsFlipPositionParams = {
  position: PerpsPosition;
  /** The price that the user saw, from which slippage is calculated. */
  currentPrice?: number;
  maxSlippageBps?: number;
  trackingData?: PerpsTrackingData;
};

/** An absent price removes that exit. */
export type PerpsUpdateTpslParams = {
  symbol: string;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

/** A positive amount adds margin, a negative one removes it. */
export type PerpsUpdateMarginParams = {
  symbol: string;
  amount: DecimalText;
  providerId?: PerpsProviderId;
};

export type PerpsWithdrawParams = {
  assetId: CaipAssetType;
  amount: DecimalText;
  /** The user's own address by default. */
  destination?: Hex;
  providerId?: PerpsProviderId;
};

export type PerpsWithdrawResult = {
  success: boolean;
  txHash?: string;
  withdrawalId?: string;
  estimatedArrivalTime?: number;
  error?: string;
};

/** '' is the main DEX. */
export type PerpsDexTransferParams = { sourceDex: string; destinationDex: string; amount: DecimalText };

/** An asset and network for deposits or withdrawals, with its limits and fees. */
export type PerpsAssetRoute = {
  assetId: CaipAssetType;
  chainId: CaipChainId;
  contractAddress: Hex;
  constraints: {
    minAmount: DecimalText;
    estimatedMinutes: number;
    fees: { fixed: number; token: string };
  };
};

export type PerpsPathFilter = { isTestnet?: boolean; chainId?: string; symbol?: string; assetId?: string };

export type PerpsValidationResult = { isValid: true; error?: undefined } | { isValid: false; error: PerpsErrorCode };

export type PerpsFeeResolution = { discountBips?: number; source: string };

export type PerpsFeeResult = {
  /** The sum of all fees for the amount, in dollars. */
  feeAmount?: number;
  /** The sum of all fees, as a fraction. */
  feeRate?: number;
  protocolFeeRate?: number;
  protocolFeeAmount?: number;
  nembraFeeRate?: number;
  nembraFeeAmount?: number;
};

export type PerpsHistoricalPortfolio = {
  accountValue1dAgo: DecimalText;
  timestamp: number;
  /** The value now, which includes coins and vaults at the exchange that do not count as perps balance. */
  accountValue?: DecimalText;
};

/** The result of an operation that returns no other data. */
export type PerpsOutcome = { success: boolean; error?: string };

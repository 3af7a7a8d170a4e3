import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { PerpsErrorCode } from '../constants/errorCodes';
import type {
  PerpsOrderKind,
  PerpsStrategyOrderKind,
  PerpsTimeInForce,
  PerpsTriggerDirection,
  PerpsTriggerOrderKind,
} from './orderKinds';

/** The exchange behind a provider, and "aggregated" for all of them together. Stored: add, never change. */
export type PerpsProviderId = 'hyperliquid' | 'myx' | 'aggregated';
export type PerpsNetwork = 'mainnet' | 'testnet';

/** A plain decimal figure as text, "-1.5": no exponent, no grouping. */
export type DecimalText = string;

/** Prices, sizes and amounts are decimal texts; times are milliseconds since 1970. */
export type PerpsPosition = {
  symbol: string;
  /** In coins: above zero long, below zero short. */
  size: DecimalText;
  entryPrice: DecimalText;
  /** In dollars. */
  positionValue: DecimalText;
  unrealizedPnl: DecimalText;
  marginUsed: DecimalText;
  leverage: { type: 'isolated' | 'cross'; value: number; rawUsd?: DecimalText };
  liquidationPrice: DecimalText | null;
  maxLeverage: number;
  /** A fraction. That of the account is in percent. */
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

/** A reduce-only order that waits at a position. */
export type PerpsTriggerOrder = {
  orderId: string;
  direction: PerpsTriggerDirection;
  orderType?: PerpsTriggerOrderKind;
  triggerPrice: DecimalText;
  /** Its own size, or the whole position's. */
  size: DecimalText;
  isPartial: boolean;
  reduceOnly: boolean;
};

/** An open order, or one of the past. */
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
  /** "open" while it rests, "canceled", or another word of the exchange in small letters. */
  status: string;
  timestamp: number;
  lastUpdated?: number;
  /** One of `DETAILED_ORDER_TYPES`, or another label of the exchange. */
  detailedOrderType?: string;
  isTrigger?: boolean;
  reduceOnly?: boolean;
  triggerPrice?: DecimalText;
  /** Bound to the whole position, not to one order. */
  isPositionTpsl?: boolean;
  /** Built by the screens from the prices of another order. */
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
  /** The exchange's id of this one trade: two fills of an order may be alike in all else. */
  tradeId?: string;
  symbol: string;
  side: 'buy' | 'sell';
  size: DecimalText;
  price: DecimalText;
  pnl: DecimalText;
  /** The exchange's words, such as "Open Long". */
  direction: string;
  fee: DecimalText;
  feeToken: string;
  timestamp: number;
  /** The signed size of the position before. */
  startPosition?: DecimalText;
  liquidation?: { liquidatedUser?: string; markPrice: DecimalText; method: string };
  detailedOrderType?: string;
  providerId?: PerpsProviderId;
};

export type PerpsFundingRecord = {
  symbol: string;
  /** Above zero received, below zero paid. */
  amountUsd: DecimalText;
  rate: DecimalText;
  timestamp: number;
};

/** Money that came in or went out. */
export type PerpsUserHistoryItem = {
  id: string;
  /** Of a withdrawal that was signed: what `withdraw` gave for it. */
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
  /** In percent. That of a position is a fraction. */
  returnOnEquity: DecimalText;
  /** By DEX, "main" for the main one. */
  subAccountBreakdown?: Record<string, PerpsDexBalance>;
  providerId?: PerpsProviderId;
};

/** What the exchange says of a market's rules. */
export type PerpsMarketInfo = {
  /** The symbol. */
  name: string;
  szDecimals: number;
  maxLeverage: number;
  marginTableId: number;
  onlyIsolated?: true;
  isDelisted?: true;
  minimumOrderSize?: number;
  providerId?: PerpsProviderId;
};

/** A row of the market list, written for people. */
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
  /** The middle of the book. */
  price: DecimalText;
  timestamp: number;
  percentChange24h?: string;
  markPrice?: DecimalText;
  bestBid?: DecimalText;
  bestAsk?: DecimalText;
  spread?: DecimalText;
  funding?: number;
  /** These two only for subscribers that asked for market data. */
  openInterest?: number;
  volume24h?: number;
  /** Missing means yes. */
  isTradable?: boolean;
  providerId?: PerpsProviderId;
};

export type PerpsOrderBookLevel = {
  price: DecimalText;
  size: DecimalText;
  /** All sizes from the best level down to this one. */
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

/** Where an order came from, for the reports of the screen that placed it. */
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
  /** Of a limit order only. */
  timeInForce?: PerpsTimeInForce;
  reduceOnly?: boolean;
  /** 0x and 32 hex digits; any other text is not sent. */
  clientOrderId?: string;
  leverage?: number;
  /** The price that the size was worked out at. */
  currentPrice?: number;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  takeProfitSize?: DecimalText;
  stopLossSize?: DecimalText;
  /** 0 is a value: no slippage. */
  maxSlippageBps?: number;
  /** A fraction, for callers that have no `maxSlippageBps`. */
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

/** How the orders sent together belong together: not at all, children of the first, or all to the position. */
export type PerpsOrderGrouping = 'na' | 'normalTpsl' | 'positionTpsl';

export type PerpsOrderResult = {
  success: boolean;
  /** Of the order, or of the whole strategy. */
  orderId?: string;
  filledSize?: DecimalText;
  submittedSize?: DecimalText;
  averagePrice?: DecimalText;
  childOrderIds?: string[];
  /** What went wrong beside an order that was placed, such as a refused stop loss. */
  warnings?: string[];
  error?: string;
  providerId?: PerpsProviderId;
};

export type PerpsEditOrderParams = { orderId: string; newOrder: PerpsOrderParams };

export type PerpsCancelOrderParams = {
  orderId: string;
  symbol: string;
  /** A strategy is cancelled as a whole. */
  orderType?: 'market' | 'limit' | PerpsStrategyOrderKind;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

export type PerpsCancelOrderResult = {
  success: boolean;
  /** Absent when it failed before the exchange answered. */
  orderId?: string;
  error?: string;
  providerId?: PerpsProviderId;
};

/** Absent lists name all orders, but for the exits of positions: those are cancelled only by their ids. */
export type PerpsCancelOrdersParams = { orderIds?: string[]; symbols?: string[]; cancelAll?: boolean };

export type PerpsCancelOrdersResult = {
  /** At least one was cancelled. */
  success: boolean;
  successCount: number;
  failureCount: number;
  results: { orderId: string; symbol: string; success: boolean; error?: string }[];
};

export type PerpsClosePositionParams = {
  symbol: string;
  /** Absent closes the whole position, however small. An empty text counts as absent. */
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
  /** Absent closes all. */
  symbols?: string[];
  closeAll?: boolean;
  maxSlippageBps?: number;
  trackingData?: PerpsTrackingData;
};

export type PerpsClosePositionsResult = {
  /** At least one was closed. */
  success: boolean;
  successCount: number;
  failureCount: number;
  results: { symbol: string; success: boolean; filledSize?: DecimalText; error?: string }[];
};

export type PerpsFlipPositionParams = {
  position: PerpsPosition;
  /** What the user has seen: the slippage counts from there. */
  currentPrice?: number;
  maxSlippageBps?: number;
  trackingData?: PerpsTrackingData;
};

/** An absent price removes that side. */
export type PerpsUpdateTpslParams = {
  symbol: string;
  takeProfitPrice?: DecimalText;
  stopLossPrice?: DecimalText;
  trackingData?: PerpsTrackingData;
  providerId?: PerpsProviderId;
};

/** Above zero adds margin, below zero takes some back. */
export type PerpsUpdateMarginParams = { symbol: string; amount: DecimalText; providerId?: PerpsProviderId };

export type PerpsWithdrawParams = {
  assetId: CaipAssetType;
  amount: DecimalText;
  /** The user's own address when absent. */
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

/** The empty text is the main DEX. */
export type PerpsDexTransferParams = { sourceDex: string; destinationDex: string; amount: DecimalText };

/** A way for money into the exchange or out of it. */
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
  /** All fees of the amount, in dollars. */
  feeAmount?: number;
  /** All fees, as a fraction. */
  feeRate?: number;
  protocolFeeRate?: number;
  protocolFeeAmount?: number;
  nembraFeeRate?: number;
  nembraFeeAmount?: number;
};

export type PerpsHistoricalPortfolio = { accountValue1dAgo: DecimalText; timestamp: number };

/** Whether something came about, for operations that give nothing else. */
export type PerpsOutcome = { success: boolean; error?: string };

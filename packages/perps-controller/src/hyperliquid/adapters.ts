import { isHex, isSameAddress } from '@nembra/primitives';
import type {
  ClearinghouseStateResponse,
  FrontendOpenOrdersResponse,
  MetaResponse,
  UserNonFundingLedgerUpdatesResponse,
} from '@nktkas/hyperliquid';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { HIP3_ASSET_ID_CONFIG } from '../constants/hyperLiquidConfig';
import { BASIS_POINTS_DIVISOR, ORDER_SLIPPAGE_CONFIG } from '../constants/perpsConfig';
import type {
  PerpsAccountState,
  PerpsMarketInfo,
  PerpsOrderParams,
  PerpsPosition,
  PerpsTriggerOrder,
  PerpsUserHistoryItem,
} from '../types/records';
import { toPlainText } from '../utils/decimals';
import { perpsError } from '../utils/errors';
import {
  adaptTriggerOrderTypeFromSDK,
  classifyTriggerDirection,
  getTriggerDirection,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  toSDKTimeInForce,
} from '../utils/orderKinds';

export type HyperLiquidOrderType =
  | { limit: { tif: 'Gtc' | 'Ioc' | 'Alo' | 'FrontendMarket' } }
  | { trigger: { isMarket: boolean; triggerPx: string; tpsl: 'tp' | 'sl' } };

/** An order in the exchange's format, with its one-letter field names. */
export type HyperLiquidOrder = {
  /** The asset's id. */
  a: number;
  /** True for a buy order. */
  b: boolean;
  p: string;
  s: string;
  /** Reduce-only. */
  r: boolean;
  t: HyperLiquidOrderType;
  c?: `0x${string}`;
};

type Universe = MetaResponse['universe'];
type AssetPosition = ClearinghouseStateResponse['assetPositions'][number];
type FrontendOrder = FrontendOpenOrdersResponse[number];

/** The DEX of a symbol, null for the main one. */
export function parseAssetName(symbol: string): { dex: string | null; name: string } {
  const colon = symbol.indexOf(':');
  return colon > 0 ? { dex: symbol.slice(0, colon), name: symbol.slice(colon + 1) } : { dex: null, name: symbol };
}

export function getPerpsDexFromSymbol(symbol: string): string | null {
  return parseAssetName(symbol).dex;
}

/** The asset id of each market of one DEX. `perpDexIndex` is the DEX's index in the exchange's list. */
export function buildAssetMapping({
  metaUniverse,
  perpDexIndex,
}: {
  metaUniverse: readonly Pick<Universe[number], 'name'>[];
  dex?: string | null;
  perpDexIndex: number;
}): { symbolToAssetId: Map<string, number> } {
  const { BaseAssetId, DexMultiplier } = HIP3_ASSET_ID_CONFIG;
  const first = perpDexIndex === 0 ? 0 : BaseAssetId + perpDexIndex * DexMultiplier;
  return { symbolToAssetId: new Map(metaUniverse.map(({ name }, index) => [name, first + index])) };
}

export function adaptMarketFromSDK(market: Universe[number]): PerpsMarketInfo {
  const { name, szDecimals, maxLeverage, marginTableId, onlyIsolated, marginMode, isDelisted } = market;
  return {
    name,
    szDecimals,
    maxLeverage,
    marginTableId,
    ...(onlyIsolated && { onlyIsolated }),
    ...(marginMode && { marginMode }),
    ...(isDelisted && { isDelisted }),
  };
}

/** The client order id in the exchange's format: 0x and 32 hex digits. Undefined for any other text. */
export function toClientOrderId(text: string | undefined): `0x${string}` | undefined {
  return text !== undefined && isHex(text) && text.length === 34 ? text : undefined;
}

/** An order exactly as requested. For orders that are sent, `buildOrdersArray` calculates the figures. */
export function adaptOrderToSDK(params: PerpsOrderParams, assetMapping: ReadonlyMap<string, number>): HyperLiquidOrder {
  const assetId = assetMapping.get(params.symbol);
  if (assetId === undefined) throw new Error(describeMissingAsset(params.symbol, assetMapping));
  const clientOrderId = toClientOrderId(params.clientOrderId);
  return {
    a: assetId,
    b: params.isBuy,
    p: params.price ?? getTriggerCapPrice(params) ?? '0',
    s: params.size,
    r: params.reduceOnly ?? false,
    t: toOrderType(params),
    ...(clientOrderId && { c: clientOrderId }),
  };
}

function toOrderType({ orderType, timeInForce, triggerPrice }: PerpsOrderParams): HyperLiquidOrderType {
  if (orderType === 'limit') return { limit: { tif: toSDKTimeInForce(timeInForce) } };
  if (timeInForce) throw perpsError(PERPS_ERROR_CODES.ORDER_TIME_IN_FORCE_NOT_SUPPORTED);
  if (!isTriggerOrderType(orderType)) return { limit: { tif: 'FrontendMarket' } };
  if (!triggerPrice) throw perpsError(PERPS_ERROR_CODES.ORDER_TRIGGER_PRICE_REQUIRED);
  return {
    trigger: {
      isMarket: !isLimitExecutionOrderType(orderType),
      triggerPx: triggerPrice,
      tpsl: getTriggerDirection(orderType) === 'stop' ? 'sl' : 'tp',
    },
  };
}

/** The worst price that a triggered market order accepts. */
function getTriggerCapPrice({
  orderType,
  triggerPrice,
  isBuy,
  maxSlippageBps,
  slippage,
}: PerpsOrderParams): string | undefined {
  if (!isTriggerOrderType(orderType) || isLimitExecutionOrderType(orderType) || !triggerPrice) return undefined;
  const trigger = Number.parseFloat(triggerPrice);
  if (!Number.isFinite(trigger)) return undefined;
  const asked = slippage === undefined ? undefined : Math.round(slippage * BASIS_POINTS_DIVISOR);
  const part = (maxSlippageBps ?? asked ?? ORDER_SLIPPAGE_CONFIG.DefaultTpslSlippageBps) / BASIS_POINTS_DIVISOR;
  return toPlainText(trigger * (isBuy ? 1 + part : 1 - part));
}

function describeMissingAsset(symbol: string, assetMapping: ReadonlyMap<string, number>): string {
  const dexs = new Set([...assetMapping.keys()].flatMap((known) => getPerpsDexFromSymbol(known) ?? []));
  const others = dexs.size > 0 ? `Available HIP-3 DEXs: ${[...dexs].join(', ')}` : 'No HIP-3 DEXs currently available.';
  return `Asset ${symbol} not found in asset mapping. ${others} Check console logs for "HyperLiquidProvider: Asset mapping built" to see available assets.`;
}

export function adaptPositionFromSDK({ position }: AssetPosition): PerpsPosition {
  const { leverage } = position;
  return {
    symbol: position.coin,
    size: position.szi,
    entryPrice: position.entryPx,
    positionValue: position.positionValue,
    unrealizedPnl: position.unrealizedPnl,
    marginUsed: position.marginUsed,
    leverage: {
      type: leverage.type,
      value: leverage.value,
      ...(leverage.type === 'isolated' && { rawUsd: leverage.rawUsd }),
    },
    liquidationPrice: position.liquidationPx,
    maxLeverage: position.maxLeverage,
    returnOnEquity: position.returnOnEquity,
    cumulativeFunding: position.cumFunding,
    takeProfitCount: 0,
    stopLossCount: 0,
  };
}

/** A trigger order in the form shown with its position. Pass only orders of that position. */
export function adaptPositionTriggerOrderFromSDK({
  rawOrder,
  positionSize,
  entryPrice,
}: {
  rawOrder: Pick<FrontendOrder, 'oid'> & Partial<FrontendOrder>;
  positionSize: string | number;
  entryPrice: string | number;
}): PerpsTriggerOrder | undefined {
  const orderType = adaptTriggerOrderTypeFromSDK(rawOrder.orderType);
  const triggerPrice = rawOrder.triggerPx || rawOrder.limitPx || '0';
  const direction =
    getTriggerDirection(orderType) ?? classifyTriggerDirection({ triggerPrice, entryPrice, positionSize });
  if (!direction) return undefined;
  const ofOrder = Math.abs(Number(rawOrder.sz ?? 0)) || 0;
  const ofPosition = Math.abs(Number(positionSize)) || 0;
  return {
    orderId: String(rawOrder.oid),
    direction,
    ...(orderType && { orderType }),
    triggerPrice,
    size: toPlainText(ofOrder > 0 ? ofOrder : ofPosition),
    isPartial: ofOrder > 0 && ofOrder < ofPosition,
    reduceOnly: Boolean(rawOrder.reduceOnly),
  };
}

export function adaptAccountStateFromSDK(state: ClearinghouseStateResponse): PerpsAccountState {
  const positions = state.assetPositions.map(({ position }) => position);
  const unrealizedPnl = sum(positions, (position) => readNumber(position.unrealizedPnl));
  const invested = sum(positions, getOpeningMargin);
  return {
    spendableBalance: state.withdrawable ?? '0',
    withdrawableBalance: state.withdrawable ?? '0',
    totalBalance: toPlainText(readNumber(state.marginSummary?.accountValue)),
    marginUsed: state.marginSummary?.totalMarginUsed ?? '0',
    unrealizedPnl: toPlainText(unrealizedPnl),
    returnOnEquity: invested ? toPlainText((unrealizedPnl / invested) * 100) : '0',
  };
}

/**
 * The margin that a position was opened with. In isolated mode `marginUsed` is already reduced by the loss, so returns
 * based on it would exaggerate losses and could even turn their sum into a gain.
 */
export function getOpeningMargin({
  marginUsed,
  returnOnEquity,
  unrealizedPnl,
}: Pick<PerpsPosition, 'marginUsed' | 'returnOnEquity' | 'unrealizedPnl'>): number {
  const margin = readNumber(unrealizedPnl) / readNumber(returnOnEquity);
  return margin > 0 && Number.isFinite(margin) ? margin : readNumber(marginUsed);
}

/**
 * Deposits and withdrawals from the ledger. Transfers between users have no sign, so `userAddress` tells which ones
 * were received. Sent ones are only included `withSent`: they could be mistaken for a pending withdrawal.
 */
export function adaptHyperLiquidLedgerUpdateToUserHistoryItem(
  updates: UserNonFundingLedgerUpdatesResponse | null | undefined,
  userAddress: string,
  { withSent = false }: { withSent?: boolean } = {},
): PerpsUserHistoryItem[] {
  return (updates ?? []).flatMap(({ delta, hash, time }) => {
    // A deposit paid by someone else arrives as a transfer from their account, of an older or a newer type.
    const isSent = delta.type === 'internalTransfer' || (delta.type === 'send' && delta.token === 'USDC');
    const { usdc, coin } = { ...(isSent && 'amount' in delta && { usdc: delta.amount }), ...delta } as {
      usdc?: string;
      coin?: unknown;
    };
    const isPayment = isSent && readNumber(usdc) > 0 && !isSameAddress(delta.user, delta.destination);
    const isIncoming = isPayment && isSameAddress(delta.destination, userAddress);
    const isOutgoing = isPayment && withSent && isSameAddress(delta.user, userAddress);
    if (delta.type !== 'deposit' && delta.type !== 'withdraw' && !isIncoming && !isOutgoing) return [];
    return {
      id: `history-${hash}`,
      ...(delta.type === 'withdraw' && delta.nonce !== undefined && { withdrawalId: String(delta.nonce) }),
      timestamp: time,
      amount: toPlainText(Math.abs(readNumber(usdc))),
      asset: typeof coin === 'string' ? coin : 'USDC',
      txHash: hash,
      status: 'completed' as const,
      type: delta.type === 'withdraw' || isOutgoing ? ('withdrawal' as const) : ('deposit' as const),
      details: { source: '' },
    };
  });
}

const sum = <Item>(items: readonly Item[], amountOf: (item: Item) => number): number =>
  items.reduce((total, item) => total + amountOf(item), 0);

const readNumber = (text: string | undefined): number => Number.parseFloat(text ?? '0') || 0;

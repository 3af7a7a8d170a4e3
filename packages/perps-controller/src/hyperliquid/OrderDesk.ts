import { isDecimalAmount, isPositiveDecimal } from '@nembra/primitives';
import type { ExchangeClient } from '@nktkas/hyperliquid';
import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';
import { PERPS_EVENT_PROPERTY } from '../constants/eventNames';
import { TRADING_DEFAULTS } from '../constants/hyperLiquidConfig';
import { BASIS_POINTS_DIVISOR } from '../constants/perpsConfig';
import type {
  PerpsCancelOrderParams,
  PerpsCancelOrderResult,
  PerpsCancelOrdersResult,
  PerpsEditOrderParams,
  PerpsNetwork,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsValidationResult,
} from '../types/records';
import { createErrorResult, perpsError } from '../utils/errors';
import { buildOrdersArray, calculateOrderPriceAndSize, validateOrderPrecision } from '../utils/orderCalculations';
import { isLimitExecutionOrderType, isStrategyOrderType, isTriggerOrderType } from '../utils/orderKinds';
import { summarize } from '../utils/summarize';
import { validatePartialTpslSizes, validateStrategyOrderParams } from '../utils/validation';
import { classifyCancelStatus, getRefusal, isOutcomeUnknown, readStatuses } from './actionOutcome';
import { type HyperLiquidOrder, parseAssetName } from './adapters';
import { type HyperLiquidMarkets, ofDex } from './HyperLiquidMarkets';
import type { HyperLiquidSession, Trader } from './HyperLiquidSession';
import type { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import { mapError } from './mapError';
import { adaptOrderFromSDK } from './orderRecords';
import type { Reports } from './reports';
import { isNonceUsed, sendOnce } from './sendOnce';
import { createClientOrderId, findOrder, type OrderOutcome, submitOrders } from './submitOrders';
import type { TradingSetup } from './TradingSetup';
import type { Treasury } from './Treasury';

type Options = {
  session: HyperLiquidSession;
  markets: HyperLiquidMarkets;
  feeds: HyperLiquidSubscriptionService;
  treasury: Treasury;
  setup: TradingSetup;
  reports: Reports;
  getDiscountBips(): number | undefined;
};

/** The exchange's own wording. */
const GONE = 'Cannot modify canceled or filled order';

/** Places, changes and cancels orders. */
export class OrderDesk {
  readonly #options: Options;
  readonly #reports: Reports;

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
  }

  /** Sends any order except strategies. Throws when the exchange has not accepted it. */
  async place(trader: Trader, params: PerpsOrderParams, submit = submitOrders): Promise<PerpsOrderResult> {
    const { setup } = this.#options;
    // Read before the first await: afterwards the discount may be another order's.
    const builder = setup.getBuilderOrderContext(trader, this.#options.getDiscountBips());
    const { symbol, leverage, isBuy, reduceOnly } = params;
    const { orders, grouping, orderPrice, fillPrice } = await this.#buildOrders(params);
    const [main] = orders;
    if (!main) throw perpsError(PERPS_ERROR_CODES.UNKNOWN_ERROR);

    const action = { trader, orders, grouping, builder };
    const positionSize = Number(main.s);
    const order = { symbol, isBuy, reduceOnly, leverage, assetId: main.a, orderPrice, fillPrice, positionSize };
    const [placed, ...children] = await this.submitOrderWithRollback(trader, order, async () => {
      this.#reports.log('Submitting order via asset ID routing', {
        symbol,
        assetId: main.a,
        orderCount: orders.length,
      });
      const outcomes = await submit(action);
      if (outcomes[0]?.error !== undefined) throw new Error(outcomes[0].error);
      return { result: outcomes, isResting: outcomes[0]?.isResting ?? false };
    });
    const warnings = children.flatMap(({ error }) => (error === undefined ? [] : mapError(new Error(error)).message));
    return {
      success: true,
      orderId: placed?.orderId,
      filledSize: placed?.filledSize,
      submittedSize: placed?.submittedSize ?? main.s,
      averagePrice: placed?.averagePrice,
      ...(warnings.length > 0 && { warnings }),
    };
  }

  /** Moves collateral to the order's DEX and sets the leverage. The money is moved back when the order fails. */
  async submitOrderWithRollback<Result>(
    trader: Trader,
    order: {
      symbol: string;
      isBuy: boolean;
      reduceOnly?: boolean;
      leverage?: number;
      assetId: number;
      orderPrice: number;
      fillPrice?: number;
      positionSize: number;
    },
    submit: () => Promise<{ result: Result; isResting: boolean }>,
  ): Promise<Result> {
    const { treasury } = this.#options;
    const { assetId, leverage, symbol } = order;
    // A reduce-only order needs neither collateral nor leverage.
    if (order.reduceOnly) return (await submit()).result;
    const prepareAndSubmit = async () => {
      if (leverage !== undefined) await this.#prepareAssetForTrading(trader, { symbol, assetId, leverage });
      return submit();
    };
    const { dex: dexName } = parseAssetName(symbol);
    if (dexName === null) {
      await treasury.bringToMainDex(trader, () =>
        treasury.calculateRequiredMargin(trader, { ...order, dexName, leverage }),
      );
      return (await prepareAndSubmit()).result;
    }
    const transfer = await treasury.handleHip3PreOrder(trader, { ...order, dexName, leverage });
    if (!transfer) return (await prepareAndSubmit()).result;
    const submitted = await prepareAndSubmit().catch(async (error) => {
      // An order that may be live still needs its collateral.
      const isOpen = mapError(error).message === PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN;
      if (!isOpen) await treasury.handleHip3OrderRollback(trader, { dexName, transfer });
      throw error;
    });
    // The result does not wait for this transfer, which may need another signature.
    if (!submitted.isResting) void treasury.rebalanceAfterOrder(trader, { dexName, transfer });
    return submitted.result;
  }

  async #buildOrders(params: PerpsOrderParams) {
    const { markets } = this.#options;
    const { symbol, orderType, size, price: limitPrice, triggerPrice } = params;
    const { assetInfo, currentPrice } = await markets.getAssetInfo(symbol);
    const { szDecimals } = assetInfo;
    const assetId = await markets.getAssetIdWithRepair(symbol);
    const { orderPrice, formattedSize, formattedPrice } = calculateOrderPriceAndSize({
      orderType,
      isBuy: params.isBuy,
      finalPositionSize: Number(size),
      currentPrice: pickBasePrice(params, currentPrice),
      limitPrice,
      triggerPrice,
      maxSlippageBps: getSlippageBps(params),
      szDecimals,
    });
    const precision = validateOrderPrecision({ ...params, szDecimals });
    if (!precision.isValid) throw perpsError(precision.error);
    if (hasPassedExit(params, currentPrice)) throw perpsError(PERPS_ERROR_CODES.ORDER_EXIT_PRICE_PASSED);
    if (!(Number(formattedSize) > 0)) throw perpsError(PERPS_ERROR_CODES.ORDER_SIZE_MIN);
    if (!(Number(formattedPrice) > 0)) throw perpsError(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
    const built = buildOrdersArray({ ...params, assetId, formattedPrice, formattedSize, szDecimals });
    // A sale is filled at the market price, however low its limit is, and needs the margin for that.
    const isSoldNow = !params.isBuy && !isTriggerOrderType(orderType);
    return {
      ...built,
      orderPrice: isSoldNow ? Math.max(orderPrice, currentPrice) : orderPrice,
      ...(orderType === 'market' && { fillPrice: currentPrice }),
    };
  }

  /** Sets isolated margin, unless the market has an open position with cross margin. */
  async #prepareAssetForTrading(
    { exchange, info, user }: Trader,
    { symbol, assetId, leverage }: { symbol: string; assetId: number; leverage: number },
  ): Promise<void> {
    // Setting the same leverage again would fill up the margin that an open position has lost.
    const { leverage: set } = await info.activeAssetData({ user, coin: symbol });
    if (set.type === 'isolated' && set.value === leverage) return;
    this.#reports.log('Updating leverage before order:', { symbol, assetId, leverage, leverageType: 'isolated' });
    const update = (isCross: boolean) => exchange.updateLeverage({ asset: assetId, isCross, leverage });
    try {
      await update(false).catch((error) => {
        if (!/switch leverage type/i.test(mapError(error).message)) throw error;
        return update(true);
      });
    } catch (error) {
      // Android may send a request twice, and the exchange refuses the second copy.
      if (!isOutcomeUnknown(error) && !isNonceUsed(error)) throw error;
      const inForce = await info.activeAssetData({ user, coin: symbol });
      if (inForce.leverage.value !== leverage) throw error;
    }
    this.#reports.log('Leverage updated successfully:', { symbol, leverage });
  }

  /** Keeps the order's side and its reduce-only flag. */
  async edit({ orderId, newOrder }: PerpsEditOrderParams): Promise<PerpsOrderResult> {
    try {
      const trader = await this.#options.session.ensureReady();
      const ask = { user: trader.user, ...ofDex(parseAssetName(newOrder.symbol).dex) };
      const old = (await trader.info.frontendOpenOrders(ask)).find(({ oid }) => String(oid) === orderId);
      if (!old) throw new Error(GONE);
      // The new order would buy the filled part a second time.
      if (Number(old.sz) < Number(old.origSz)) throw perpsError(PERPS_ERROR_CODES.ORDER_PARTLY_FILLED);
      const { takeProfitPrice, stopLossPrice } = adaptOrderFromSDK(old);
      const params: PerpsOrderParams = {
        ...newOrder,
        takeProfitPrice: newOrder.takeProfitPrice || takeProfitPrice,
        stopLossPrice: newOrder.stopLossPrice || stopLossPrice,
        isBuy: old.side === 'B',
        reduceOnly: old.reduceOnly ?? false,
      };
      const validation = validateOrder(params, trader.network);
      if (!validation.isValid) throw perpsError(validation.error);
      const [main] = (await this.#buildOrders(params)).orders;
      // A take profit or stop loss is modified in place, so that the position is always protected.
      if (!main?.r || !('trigger' in main.t)) return await this.#replace(trader, old.oid, params);
      const order = { ...main, c: createClientOrderId() };
      const replacement = await this.#modify(trader, old.oid, order);
      if (replacement?.error !== undefined) throw new Error(replacement.error);
      return {
        success: true,
        orderId: replacement?.orderId,
        filledSize: replacement?.filledSize,
        submittedSize: order.s,
        averagePrice: replacement?.averagePrice,
      };
    } catch (error) {
      const { symbol, orderType, isBuy } = newOrder;
      return this.fail(error, 'editOrder', { orderId, symbol, orderType, isBuy });
    }
  }

  /** The exchange gives the order a new id but does not return it. */
  async #modify(
    trader: Trader,
    oid: number,
    order: HyperLiquidOrder & { c: `0x${string}` },
  ): Promise<OrderOutcome | undefined> {
    await sendOnce(trader, {
      // The exchange modifies a trigger only if both may coexist, which is harmless as both are reduce-only.
      act: () => trader.exchange.modify({ oid, order, a: true }),
      look: () => findOrder(trader, order.c),
      unknown: PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN,
    });
    return findOrder(trader, order.c).catch((error) => {
      this.#reports.log('Could not resolve the replacement order id after modify:', {
        message: mapError(error).message,
      });
      return undefined;
    });
  }

  /**
   * Cancels the order and places a new one with its take profit and stop loss, unless a part was filled meanwhile. A
   * modification would buy the filled part again and drop both exits, and exits placed alone would close an existing
   * position.
   */
  async #replace(trader: Trader, oid: number, params: PerpsOrderParams): Promise<PerpsOrderResult> {
    const [refusal] = await this.cancelAll(trader, [{ orderId: String(oid), symbol: params.symbol }]);
    if (classifyCancelStatus(refusal) === 'gone') throw new Error(GONE);
    if (refusal !== undefined) throw new Error(refusal);
    const { ORDER_OUTCOME_UNKNOWN, ORDER_FILLED_MEANWHILE, ORDER_NOT_REPLACED } = PERPS_ERROR_CODES;
    const old = await findOrder(trader, oid).catch((error) => {
      throw new Error(ORDER_OUTCOME_UNKNOWN, { cause: error });
    });
    if (old?.filledSize) throw perpsError(ORDER_FILLED_MEANWHILE);
    try {
      return await this.place(trader, params);
    } catch (error) {
      const { message } = mapError(error);
      if (message === ORDER_OUTCOME_UNKNOWN) throw error;
      this.#reports.log('The order was cancelled, and no other could be placed:', { oid, message });
      throw perpsError(ORDER_NOT_REPLACED);
    }
  }

  async cancel({ orderId, symbol }: PerpsCancelOrderParams): Promise<PerpsCancelOrderResult> {
    this.#reports.log('Canceling order:', { orderId, symbol });
    try {
      const trader = await this.#options.session.ensureReady();
      const [refusal] = await this.cancelAll(trader, [{ orderId, symbol }]);
      if (refusal === undefined) return { success: true, orderId };
      return createErrorResult(mapError(new Error(refusal)), { success: false, orderId });
    } catch (error) {
      return this.fail(error, 'cancelOrder', { orderId, symbol });
    }
  }

  async cancelMany(orders: readonly PerpsCancelOrderParams[]): Promise<PerpsCancelOrdersResult> {
    this.#reports.log('Batch canceling orders:', { count: orders.length });
    if (orders.length === 0) return summarize([]);
    const describe = ({ orderId, symbol }: PerpsCancelOrderParams, error: string | undefined) => ({
      orderId,
      symbol,
      success: error === undefined,
      ...(error !== undefined && { error: mapError(new Error(error)).message }),
    });
    try {
      const trader = await this.#options.session.ensureReady();
      const refusals = await this.cancelAll(trader, orders);
      return summarize(orders.map((order, index) => describe(order, refusals[index])));
    } catch (error) {
      const mapped = error instanceof Error ? mapError(error) : perpsError(PERPS_ERROR_CODES.BATCH_CANCEL_FAILED);
      this.#reports.error(mapped, 'cancelOrders', { orderCount: orders.length });
      return summarize(orders.map((order) => describe(order, mapped.message)));
    }
  }

  /** Returns for each order why it could not be cancelled, or undefined. A failure does not affect the other orders. */
  async cancelAll(
    trader: Trader,
    orders: readonly Pick<PerpsCancelOrderParams, 'orderId' | 'symbol'>[],
    exchange: ExchangeClient = trader.exchange,
  ): Promise<(string | undefined)[]> {
    const refusals = new Array<string | undefined>(orders.length).fill(undefined);
    const sent: { index: number; a: number; o: number }[] = [];
    await Promise.all(
      orders.map(async ({ orderId, symbol }, index) => {
        try {
          if (!/^\d+$/.test(orderId)) throw new Error('Order cancellation failed');
          const a = await this.#options.markets.getAssetIdWithRepair(symbol);
          sent.push({ index, a, o: Number.parseInt(orderId, 10) });
        } catch (error) {
          refusals[index] = mapError(error).message;
        }
      }),
    );
    if (sent.length === 0) return refusals;
    sent.sort((one, other) => one.index - other.index);
    try {
      const action = exchange.cancel({ cancels: sent.map(({ a, o }) => ({ a, o })) });
      const statuses = await readStatuses(sent.length, action);
      sent.forEach(({ index }, place) => {
        const status = statuses[place];
        if (status !== 'success') refusals[index] = getRefusal(status) ?? 'Order cancellation failed';
      });
    } catch (error) {
      // Android may send a request twice, and the exchange refuses the second copy.
      if (!isOutcomeUnknown(error) && !isNonceUsed(error)) throw error;
      for (const { index, o } of sent) refusals[index] = await this.#explainLostCancel(trader, o);
    }
    return refusals;
  }

  async #explainLostCancel({ info, user }: Trader, oid: number): Promise<string | undefined> {
    const answer = await info.orderStatus({ user, oid }).catch(() => undefined);
    if (!answer) return PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN;
    const status = answer.status === 'order' ? answer.order.status : 'unknown';
    return status.toLowerCase().endsWith('canceled') ? undefined : `Order cancellation failed: ${status}`;
  }

  /** The failed result of an operation. It is reported, unless the exchange does not know the account yet. */
  fail(error: unknown, method: string, data: Record<string, unknown>): { success: false; error: string } {
    const mapped = mapError(error);
    if (mapped.message === PERPS_ERROR_CODES.EXCHANGE_ACCOUNT_NOT_FOUND) {
      this.#reports.log('[handleOrderError] Wallet has no Hyperliquid account, order cannot be placed');
    } else this.#reports.error(mapped, method, { ...data, ...this.#describeMode(mapped) });
    return createErrorResult(mapped, { success: false });
  }

  #describeMode({ message }: Error): Record<string, unknown> {
    if (!/abstraction|unified/i.test(message)) return {};
    return { [PERPS_EVENT_PROPERTY.ABSTRACTION_MODE]: this.#options.feeds.getSelectedAbstractionMode() };
  }
}

/**
 * Whether the market has already passed the take profit or stop loss. The exchange would fill the order without it, or
 * close the position again at once.
 */
function hasPassedExit(
  { orderType, price, isBuy, takeProfitPrice, stopLossPrice }: PerpsOrderParams,
  marketPrice: number,
): boolean {
  // The market price at the time of the trigger is not known yet.
  if (isTriggerOrderType(orderType)) return false;
  const side = isBuy ? 1 : -1;
  const limit = isLimitExecutionOrderType(orderType) && price ? Number(price) : marketPrice;
  // A limit order that the market has passed is filled at the market price.
  const filledAt = isBuy ? Math.min(limit, marketPrice) : Math.max(limit, marketPrice);
  const isPastProfit = Boolean(takeProfitPrice) && (Number(takeProfitPrice) - limit) * side <= 0;
  return isPastProfit || (Boolean(stopLossPrice) && (Number(stopLossPrice) - filledAt) * side >= 0);
}

/** Slippage counts from the price that the user saw, unless the market is better now. */
function pickBasePrice({ currentPrice: seen, isBuy }: PerpsOrderParams, present: number): number {
  if (seen === undefined || !(seen > 0)) return present;
  return isBuy ? Math.min(seen, present) : Math.max(seen, present);
}

function getSlippageBps({ maxSlippageBps, slippage }: PerpsOrderParams): number | undefined {
  return maxSlippageBps ?? (slippage === undefined ? undefined : Math.round(slippage * BASIS_POINTS_DIVISOR));
}

/** Whether an order can be sent. An empty string means an empty form field. */
export function validateOrder(params: PerpsOrderParams, network: PerpsNetwork): PerpsValidationResult {
  const { symbol, size, orderType, price, triggerPrice, timeInForce, currentPrice, reduceOnly } = params;
  const codes = PERPS_ERROR_CODES;
  const invalid = (error: PerpsErrorCode): PerpsValidationResult => ({ isValid: false, error });
  if (!symbol) return invalid(codes.ORDER_COIN_REQUIRED);
  if (!isPositiveDecimal(size)) return invalid(codes.ORDER_SIZE_MIN);
  const strategy = validateStrategyOrderParams(params);
  if (!strategy.isValid) return strategy;
  const isStrategy = isStrategyOrderType(orderType);
  if (isLimitExecutionOrderType(orderType) && !price) return invalid(codes.ORDER_LIMIT_PRICE_REQUIRED);
  if (isTriggerOrderType(orderType) && !triggerPrice) return invalid(codes.ORDER_TRIGGER_PRICE_REQUIRED);
  if (triggerPrice && !isPositiveDecimal(triggerPrice)) return invalid(codes.ORDER_TRIGGER_PRICE_POSITIVE);
  const prices = [price, params.takeProfitPrice, params.stopLossPrice, params.scaleMinPrice, params.scaleMaxPrice];
  if (prices.some((one) => one && !isPositiveDecimal(one))) return invalid(codes.ORDER_PRICE_POSITIVE);
  if (timeInForce && orderType !== 'limit') return invalid(codes.ORDER_TIME_IN_FORCE_NOT_SUPPORTED);
  const parts = [params.takeProfitSize, params.stopLossSize];
  if (parts.some((one) => one !== undefined && !isDecimalAmount(one))) return invalid(codes.ORDER_TPSL_SIZE_INVALID);
  const partial = validatePartialTpslSizes(params);
  if (!partial.isValid) return partial;

  const expected = Number((isLimitExecutionOrderType(orderType) && price) || triggerPrice || currentPrice || 0);
  const isTooSmall = expected > 0 && Number(size) * expected < TRADING_DEFAULTS.amount[network];
  // A position of any size can be closed.
  return isTooSmall && !reduceOnly && !isStrategy ? invalid(codes.ORDER_SIZE_MIN) : { isValid: true };
}

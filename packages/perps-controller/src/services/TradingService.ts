import { withTimeLimit } from '@nembra/controller-host';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import {
  PerpsAnalyticsEvent,
  PerpsMeasurementName,
  PERPS_EVENT_PROPERTY as PROPERTY,
  PERPS_EVENT_VALUE as VALUE,
} from '../constants/eventNames';
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsProvider } from '../types/provider';
import type {
  PerpsCancelOrderParams,
  PerpsCancelOrderResult,
  PerpsCancelOrdersParams,
  PerpsCancelOrdersResult,
  PerpsClosePositionParams,
  PerpsClosePositionsParams,
  PerpsClosePositionsResult,
  PerpsEditOrderParams,
  PerpsFeeResolution,
  PerpsFlipPositionParams,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsOutcome,
  PerpsPosition,
  PerpsTrackingData,
  PerpsUpdateMarginParams,
  PerpsUpdateTpslParams,
} from '../types/records';
import { createErrorResult, ensureError } from '../utils/errors';
import { isExitOrder } from '../utils/orderKinds';
import type { PerpsPositionReport } from './DataLakeService';

/** The price may move while the discount is requested, so a slower answer is ignored. */
const FEE_RESOLUTION_LIMIT_MS = 2_000;
const POSITION_READ_LIMIT_MS = 1_000;
/** During a batch, these feeds would show a half-finished list. */
const PAUSED_CHANNELS = ['orders'];
/** The exchange's own wording. */
const NOT_OPEN = 'Order was never placed, already canceled, or filled.';

export type PerpsControllerDependencies = {
  rewardsIntegrationService: { resolveFee(): Promise<PerpsFeeResolution | undefined> };
};

type Infrastructure = Pick<
  PerpsPlatformDependencies,
  'logger' | 'debugLogger' | 'performance' | 'tracer' | 'metrics' | 'notifyOfOrder'
>;
type ReportOrder = (report: PerpsPositionReport) => Promise<void>;
type Request = { provider: PerpsProvider; context: PerpsServiceContext };
type WithParams<Params> = Request & { params: Params };

/**
 * Trades with the active provider, and handles discounts, statistics and reports. Returns the provider's result
 * unchanged.
 */
export class TradingService {
  readonly #infrastructure: Infrastructure;
  #dependencies: PerpsControllerDependencies | undefined;
  #feeContextChain: Promise<void> = Promise.resolve();
  #feeContexts = 0;

  constructor(infrastructure: Infrastructure) {
    this.#infrastructure = infrastructure;
  }

  setControllerDependencies(dependencies: PerpsControllerDependencies): void {
    this.#dependencies = dependencies;
  }

  async placeOrder({
    provider,
    params,
    context,
    reportOrderToDataLake,
  }: WithParams<PerpsOrderParams> & { reportOrderToDataLake: ReportOrder }): Promise<PerpsOrderResult> {
    const start = this.#infrastructure.performance.now();
    const result = await this.#trade(provider, context, () => provider.placeOrder(params));
    if (result.success) {
      this.#handleOrderSuccess({ params, context, reportOrderToDataLake });
      this.#notifyOfOrder(params, context, result);
    }
    this.#track('TradeTransaction', context, result, start, { ...describeOrder(params), ...attribute(params) });
    return result;
  }

  async editOrder({ provider, params, context }: WithParams<PerpsEditOrderParams>): Promise<PerpsOrderResult> {
    const start = this.#infrastructure.performance.now();
    const result = await this.#trade(provider, context, () => provider.editOrder(params));
    // The exchange gives a changed order a new id.
    if (result.success) this.#notifyOfOrder(params.newOrder, context, result);
    this.#track('TradeTransaction', context, result, start, {
      ...describeOrder(params.newOrder),
      ...attribute(params.newOrder),
    });
    return result;
  }

  async cancelOrder({
    provider,
    params,
    context,
  }: WithParams<PerpsCancelOrderParams>): Promise<PerpsCancelOrderResult> {
    const start = this.#infrastructure.performance.now();
    const result = await this.#act(context, () => provider.cancelOrder(params));
    const properties = { [PROPERTY.ASSET]: params.symbol, ...attribute(params) };
    this.#track('OrderCancelTransaction', context, result, start, properties);
    return result;
  }

  /** Orders that could not be read count as failed: each requested id, or one entry for all. */
  async cancelOrders({
    provider,
    params,
    context,
    withStreamPause,
  }: WithParams<PerpsCancelOrdersParams> & {
    withStreamPause<Result>(operation: () => Promise<Result>, channels: string[]): Promise<Result>;
  }): Promise<PerpsCancelOrdersResult> {
    const { getOpenOrders = async () => [] } = context;
    try {
      let missing: string | undefined;
      const open = await getOpenOrders({ mustBeComplete: true }).catch((error) => {
        missing = ensureError(error).message;
        return getOpenOrders();
      });
      const { orderIds, symbols } = params;
      const chosen = open.filter(
        (order) =>
          (orderIds ? orderIds.includes(order.orderId) : !isExitOrder(order)) &&
          (symbols?.includes(order.symbol) ?? true),
      );
      const orders = chosen.map(({ orderId, symbol }) => ({ orderId, symbol }));
      const gone = orderIds?.filter((orderId) => !open.some((order) => order.orderId === orderId));
      const results = await withStreamPause(() => this.#cancelEach(provider, context, orders), PAUSED_CHANNELS);
      for (const orderId of gone ?? []) {
        results.push({ orderId, symbol: '', success: false, error: missing ?? NOT_OPEN });
      }
      if (missing !== undefined && !orderIds) {
        results.push({ orderId: '', symbol: '', success: false, error: missing });
      }
      const successCount = results.filter(({ success }) => success).length;
      if (successCount > 0) stamp(context);
      return { success: successCount > 0, successCount, failureCount: results.length - successCount, results };
    } catch (error) {
      const message = error instanceof Error ? error.message : PERPS_ERROR_CODES.BATCH_CANCEL_FAILED;
      const results = [{ orderId: '', symbol: '', success: false, error: message }];
      return { success: false, successCount: 0, failureCount: 1, results };
    }
  }

  async #cancelEach(
    provider: PerpsProvider,
    { checkTrader }: PerpsServiceContext,
    orders: PerpsCancelOrderParams[],
  ): Promise<PerpsCancelOrdersResult['results']> {
    checkTrader?.();
    if (provider.cancelOrders) return [...(await provider.cancelOrders(orders)).results];
    const results: PerpsCancelOrdersResult['results'] = [];
    for (const order of orders) {
      checkTrader?.();
      const { success, error } = await provider.cancelOrder(order);
      results.push({ orderId: order.orderId, symbol: order.symbol, success, ...(error && { error }) });
    }
    return results;
  }

  async closePosition({
    provider,
    params,
    context,
    reportOrderToDataLake,
  }: WithParams<PerpsClosePositionParams> & { reportOrderToDataLake: ReportOrder }): Promise<PerpsOrderResult> {
    const start = this.#infrastructure.performance.now();
    const position = await this.#loadPositionData(params, context);
    const result = await this.#protect(provider, context, () => provider.closePosition(params));
    if (result.success) {
      const report = { action: 'close', symbol: params.symbol } as const;
      this.#report(report, context, reportOrderToDataLake, 'handleDataLakeReporting');
    }
    const { symbol, orderType } = params;
    if (result.success && position && orderType === 'limit') {
      const isBuy = Number(position.size) < 0;
      const size = params.size || position.size.replace('-', '');
      this.#notifyOfOrder({ symbol, isBuy, size, orderType }, context, result);
    }
    this.#track('PositionCloseTransaction', context, result, start, {
      [PROPERTY.ASSET]: params.symbol,
      ...(position && describeClose({ position, params, result })),
      ...attribute(params),
    });
    return result;
  }

  async closePositions({
    provider,
    params,
    context,
  }: WithParams<PerpsClosePositionsParams>): Promise<PerpsClosePositionsResult> {
    const start = this.#infrastructure.performance.now();
    const closed = await this.#protect(provider, context, () => provider.closePositions(params));
    const failed = (error: string) => ({
      successCount: 0,
      failureCount: 1,
      results: [{ symbol: '', success: false, error }],
    });
    const result = 'results' in closed ? closed : { success: false, ...failed(closed.error) };
    const outcome = { success: result.failureCount === 0 && result.success };
    this.#track('PositionCloseTransaction', context, outcome, start, attribute(params));
    return result;
  }

  async updatePositionTPSL({
    provider,
    params,
    context,
  }: WithParams<PerpsUpdateTpslParams>): Promise<PerpsOrderResult> {
    const start = this.#infrastructure.performance.now();
    const result = await this.#protect(provider, context, () => provider.updatePositionTPSL(params));
    this.#track('RiskManagement', context, result, start, {
      [PROPERTY.ASSET]: params.symbol,
      [PROPERTY.ORDER_HAS_TP]: Boolean(params.takeProfitPrice),
      [PROPERTY.ORDER_HAS_SL]: Boolean(params.stopLossPrice),
      ...attribute(params),
    });
    return result;
  }

  updateMargin({ provider, context, ...params }: Request & PerpsUpdateMarginParams): Promise<PerpsOutcome> {
    return this.#act(context, () => provider.updateMargin(params));
  }

  async flipPosition({ provider, context, ...params }: Request & PerpsFlipPositionParams): Promise<PerpsOrderResult> {
    const start = this.#infrastructure.performance.now();
    const result = await this.#trade(provider, context, () => provider.flipPosition(params));
    const { symbol, size } = params.position;
    this.#track('TradeTransaction', context, result, start, {
      [PROPERTY.ASSET]: symbol,
      [PROPERTY.ACTION]: Number(size) > 0 ? VALUE.ACTION.FLIP_LONG_TO_SHORT : VALUE.ACTION.FLIP_SHORT_TO_LONG,
      ...attribute(params),
    });
    return result;
  }

  /** Trades with the user's fee discount. */
  async #trade(
    provider: PerpsProvider,
    context: PerpsServiceContext,
    operation: () => Promise<PerpsOrderResult>,
  ): Promise<PerpsOrderResult> {
    const resolution = await this.#resolveFee();
    return this.#withFeeDiscount(provider, resolution, () => this.#act(context, operation));
  }

  /**
   * Closing a position must not wait for another order's forgotten signature; in that case it goes without a discount.
   */
  async #protect<Result extends { success: boolean }>(
    provider: PerpsProvider,
    context: PerpsServiceContext,
    operation: () => Promise<Result>,
  ): Promise<Result | { success: false; error: string }> {
    const act = () => this.#act(context, operation);
    const resolution = this.#feeContexts === 0 ? await this.#resolveFee() : undefined;
    return this.#feeContexts === 0 ? this.#withFeeDiscount(provider, resolution, act) : act();
  }

  /** Runs only for the account, network and provider that were selected when the operation began. */
  async #act<Result extends { success: boolean; error?: string }>(
    context: PerpsServiceContext,
    operation: () => Promise<Result>,
  ): Promise<Result | { success: false; error: string }> {
    try {
      context.checkTrader?.();
      const result = await operation();
      if (result.success) stamp(context);
      else noteError(context, result.error);
      return result;
    } catch (error) {
      const failed = createErrorResult(error, { success: false });
      noteError(context, failed.error);
      return failed;
    }
  }

  /**
   * Sets the user's discount in the provider during one operation. Another operation with a discount waits until it
   * ends.
   */
  async #withFeeDiscount<Result>(
    provider: PerpsProvider,
    resolution: PerpsFeeResolution | undefined,
    operation: () => Promise<Result>,
  ): Promise<Result> {
    const previous = this.#feeContextChain;
    let release = () => {};
    this.#feeContextChain = new Promise((resolve) => {
      release = resolve;
    });
    this.#feeContexts++;
    const install = (installed: PerpsFeeResolution | undefined) => {
      if (provider.setUserFeeResolution) provider.setUserFeeResolution(installed);
      else provider.setUserFeeDiscount?.(installed?.discountBips);
    };
    await previous;
    try {
      install(resolution);
      if (resolution) {
        const data = { feeDiscountBips: resolution.discountBips, feeSource: resolution.source };
        this.#log('TradingService: Fee resolution set in provider', data);
      }
      return await operation();
    } finally {
      try {
        install(undefined);
        this.#log('TradingService: Fee resolution cleared from provider');
      } finally {
        this.#feeContexts--;
        release();
      }
    }
  }

  async #resolveFee(): Promise<PerpsFeeResolution | undefined> {
    if (!this.#dependencies) {
      this.#log('TradingService: Controller dependencies not set, skipping fee discount');
      return undefined;
    }
    const { performance, tracer } = this.#infrastructure;
    const start = performance.now();
    try {
      const asked = this.#dependencies.rewardsIntegrationService.resolveFee();
      const resolution = await withTimeLimit(asked, FEE_RESOLUTION_LIMIT_MS, () => undefined);
      const elapsed = performance.now() - start;
      const name = PerpsMeasurementName.PerpsRewardsOrderExecutionFeeDiscountApiCall;
      tracer.setMeasurement(name, elapsed, 'millisecond');
      this.#log('TradingService: Fee discount API call completed', {
        discountBips: resolution?.discountBips,
        source: resolution?.source,
        duration: `${elapsed.toFixed(0)}ms`,
      });
      return resolution;
    } catch (error) {
      this.#log('TradingService: Fee discount not known', { error: ensureError(error).message });
      return undefined;
    }
  }

  #handleOrderSuccess({
    params: { symbol, leverage, stopLossPrice, takeProfitPrice },
    context,
    reportOrderToDataLake,
  }: {
    params: PerpsOrderParams;
    context: PerpsServiceContext;
    reportOrderToDataLake: ReportOrder;
  }): void {
    if (leverage) context.saveTradeConfiguration?.(symbol, leverage);
    const report = {
      action: 'open' as const,
      symbol,
      ...(stopLossPrice && { slPrice: Number.parseFloat(stopLossPrice) }),
      ...(takeProfitPrice && { tpPrice: Number.parseFloat(takeProfitPrice) }),
    };
    this.#report(report, context, reportOrderToDataLake, 'handleOrderSuccess');
  }

  /** Runs in the background, and a failure does not affect the trade. */
  #report(
    report: PerpsPositionReport,
    { errorContext, tracingContext }: PerpsServiceContext,
    send: ReportOrder,
    step: string,
  ): void {
    const { controller, method } = errorContext;
    const { provider, isTestnet } = tracingContext;
    send(report).catch((error) =>
      this.#infrastructure.logger.error(ensureError(error, `TradingService.${step}`), {
        tags: { feature: PERPS_CONSTANTS.FeatureName, provider, network: isTestnet ? 'testnet' : 'mainnet' },
        context: { name: controller, data: { method, operation: 'reportOrderToDataLake', symbol: report.symbol } },
      }),
    );
  }

  #notifyOfOrder(
    { symbol, isBuy, size, orderType }: Pick<PerpsOrderParams, 'symbol' | 'isBuy' | 'size' | 'orderType'>,
    { tracingContext: { isTestnet } }: PerpsServiceContext,
    { orderId }: Pick<PerpsOrderResult, 'orderId'>,
  ): void {
    if (orderId) this.#infrastructure.notifyOfOrder?.({ orderId, symbol, isBuy, size, orderType, isTestnet });
  }

  async #loadPositionData(
    { symbol, orderType }: PerpsClosePositionParams,
    context: PerpsServiceContext,
  ): Promise<PerpsPosition | undefined> {
    // The position is only needed for events, and for notifications about an order that may wait in the book.
    if (!this.#infrastructure.metrics.isEnabled() && orderType !== 'limit') return undefined;
    const { performance, tracer } = this.#infrastructure;
    const start = performance.now();
    try {
      // A trade must not wait long for data that only statistics need.
      const read = context.getPositions?.() ?? Promise.resolve([]);
      const positions = await withTimeLimit(read, POSITION_READ_LIMIT_MS, (): PerpsPosition[] => []);
      const elapsed = performance.now() - start;
      tracer.setMeasurement(PerpsMeasurementName.PerpsGetPositionsOperation, elapsed, 'millisecond');
      return positions.find((position) => position.symbol === symbol);
    } catch (error) {
      const { message } = ensureError(error);
      this.#log('TradingService: Could not get position data for tracking', { error: message });
      return undefined;
    }
  }

  #track(
    event: keyof typeof PerpsAnalyticsEvent,
    { attribution }: PerpsServiceContext,
    { success, error }: PerpsOutcome,
    start: number,
    properties: Record<string, unknown>,
  ): void {
    const { metrics, performance } = this.#infrastructure;
    metrics.trackPerpsEvent(PerpsAnalyticsEvent[event], {
      ...attribution,
      [PROPERTY.STATUS]: success ? VALUE.STATUS.SUCCESS : VALUE.STATUS.FAILED,
      ...(error && { [PROPERTY.ERROR_MESSAGE]: error }),
      [PROPERTY.COMPLETION_DURATION]: performance.now() - start,
      ...properties,
    });
  }

  #log(message: string, data?: object): void {
    this.#infrastructure.debugLogger.log(message, data);
  }
}

function stamp({ stateManager }: PerpsServiceContext): void {
  stateManager?.update((state) => {
    state.lastUpdateTimestamp = Date.now();
  });
}

function noteError({ stateManager }: PerpsServiceContext, error: string = PERPS_ERROR_CODES.UNKNOWN_ERROR): void {
  stateManager?.update((state) => {
    state.lastError = error;
    state.lastUpdateTimestamp = Date.now();
  });
}

const describeOrder = (order: PerpsOrderParams) => ({
  [PROPERTY.ASSET]: order.symbol,
  [PROPERTY.DIRECTION]: order.isBuy ? VALUE.DIRECTION.LONG : VALUE.DIRECTION.SHORT,
  [PROPERTY.ORDER_TYPE]: order.orderType,
  [PROPERTY.ORDER_SIZE]: Number(order.size),
  [PROPERTY.ORDER_HAS_TP]: Boolean(order.takeProfitPrice),
  [PROPERTY.ORDER_HAS_SL]: Boolean(order.stopLossPrice),
  ...(order.leverage && { [PROPERTY.LEVERAGE]: order.leverage }),
});

/** Describes a close for statistics, based on the position before it. */
export function describeClose({
  position,
  params,
  result,
}: {
  position: Pick<PerpsPosition, 'size'>;
  params: Pick<PerpsClosePositionParams, 'size' | 'orderType'>;
  result: { filledSize?: string; success?: boolean };
}) {
  const held = Math.abs(Number(position.size));
  const filledSize = Number.parseFloat(result.filledSize ?? '0') || 0;
  const requestedSize = params.size ? Number.parseFloat(params.size) : held;
  const closePercentage = params.size ? (requestedSize / held) * 100 : 100;
  return {
    [PROPERTY.DIRECTION]: Number(position.size) > 0 ? VALUE.DIRECTION.LONG : VALUE.DIRECTION.SHORT,
    [PROPERTY.FILLED_SIZE]: filledSize,
    [PROPERTY.IS_PARTIALLY_FILLED]: filledSize > 0 && filledSize < requestedSize,
    [PROPERTY.ORDER_TYPE]: params.orderType ?? VALUE.ORDER_TYPE.MARKET,
    [PROPERTY.CLOSE_PERCENTAGE]: closePercentage,
    [PROPERTY.CLOSE_TYPE]: closePercentage === 100 ? VALUE.CLOSE_TYPE.FULL : VALUE.CLOSE_TYPE.PARTIAL,
  };
}

function attribute({ trackingData }: { trackingData?: PerpsTrackingData }): Record<string, unknown> {
  const { source, entryPoint, discoverySource, perpDiscoverySource, hlFeeRate } = trackingData ?? {};
  const properties = {
    [PROPERTY.SOURCE]: source,
    [PROPERTY.ENTRY_POINT]: entryPoint,
    [PROPERTY.DISCOVERY_SOURCE]: discoverySource,
    [PROPERTY.PERP_DISCOVERY_SOURCE]: perpDiscoverySource,
    [PROPERTY.HL_FEE_RATE]: hlFeeRate,
  };
  return Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== undefined));
}

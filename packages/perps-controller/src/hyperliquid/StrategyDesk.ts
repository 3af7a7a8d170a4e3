/*
 * Places and cancels strategy orders. A placement first resolves the market and rounds the size,
 * then goes out either as one TWAP request or as a batch of limit orders; a chase is handed on
 * with that preparation as a callback. The id in the result is the handle for cancelling: a TWAP
 * order uses the exchange's own id, a scale order a generated one that stands for its child
 * orders. Those children are remembered only in this instance, so a scale order must be cancelled
 * through the instance that placed it.
 */
import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { TRADING_DEFAULTS } from '../constants/hyperLiquidConfig';
import type { PerpsStrategyOrderKind } from '../types/orderKinds';
import type {
  PerpsCancelOrderParams,
  PerpsCancelOrderResult,
  PerpsNetwork,
  PerpsOrderParams,
  PerpsOrderResult,
} from '../types/records';
import { formatHyperLiquidPrice, formatHyperLiquidSize } from '../utils/decimals';
import { perpsError } from '../utils/errors';
import { generatePerpsId } from '../utils/generatePerpsId';
import { computeScalePriceLadder, splitScaleSizes } from '../utils/orderCalculations';
import { classifyCancelStatus, isOutcomeUnknown } from './actionOutcome';
import type { ChaseDesk, PreparedStrategy } from './ChaseDesk';
import type { HyperLiquidMarkets } from './HyperLiquidMarkets';
import type { HyperLiquidSession, Trader } from './HyperLiquidSession';
import { mapError } from './mapError';
import type { OrderDesk } from './OrderDesk';
import type { Reports } from './reports';
import { isNonceUsed, sendOnce } from './sendOnce';
import { submitOrders } from './submitOrders';
import type { TradingSetup } from './TradingSetup';

/**
 * The user is kept because only the account that placed the orders may cancel them. After an
 * incomplete cancel, the ids shrink to the refused ones.
 */
type ScaleGroup = { user: Hex; symbol: string; orderIds: string[] };

type Options = {
  session: HyperLiquidSession;
  markets: HyperLiquidMarkets;
  orders: OrderDesk;
  chases: ChaseDesk;
  setup: TradingSetup;
  reports: Reports;
  /**
   * Read anew for each preparation, so a changed discount applies from the next order. Undefined
   * means the full fee.
   */
  getDiscountBips(): number | undefined;
};

/**
 * Strategy orders: TWAP orders run by the exchange, scale orders over a range of prices, and chase orders that follow
 * the best price.
 */
export class StrategyDesk {
  readonly #options: Options;
  readonly #scaleGroups = new Map<string, ScaleGroup>();

  constructor(options: Options) {
    this.#options = options;
  }

  /** Throws when no order was placed. */
  async placeStrategyOrder(
    trader: Trader,
    params: PerpsOrderParams,
    kind: PerpsStrategyOrderKind,
  ): Promise<PerpsOrderResult> {
    const { chases } = this.#options;
    // The preparation is passed as a function, so it runs when the chase desk calls it and not
    // before. The other two kinds prepare here, and nothing is sent if that throws.
    if (kind === 'chase') return chases.startChaseSession(trader, params, () => this.#prepare(trader, params));
    const prepared = await this.#prepare(trader, params);
    return kind === 'twap'
      ? this.#placeTwapOrder(trader, params, prepared)
      : this.#placeScaleOrder(trader, params, prepared);
  }

  async #prepare(trader: Trader, { symbol, size }: PerpsOrderParams): Promise<PreparedStrategy> {
    const { markets, setup, getDiscountBips } = this.#options;
    const builder = setup.getBuilderOrderContext(trader, getDiscountBips());
    const { assetInfo, currentPrice } = await markets.getAssetInfo(symbol);
    const { szDecimals } = assetInfo;
    const formattedSize = formatHyperLiquidSize({ size, szDecimals });
    // Checks the formatted size, since that is what gets sent and a tiny amount could round to 0.
    // Written as a negation, the test also refuses NaN, which a test for <= 0 would let through.
    if (!(Number(formattedSize) > 0)) throw perpsError(PERPS_ERROR_CODES.ORDER_SIZE_MIN);
    return { assetId: await markets.getAssetIdWithRepair(symbol), szDecimals, formattedSize, currentPrice, builder };
  }

  async #placeTwapOrder(
    trader: Trader,
    params: PerpsOrderParams,
    { assetId, formattedSize, currentPrice }: PreparedStrategy,
  ): Promise<PerpsOrderResult> {
    const { symbol, isBuy, reduceOnly = false, twapDuration: minutes = 0, twapRandomize = false } = params;
    const { orders, reports } = this.#options;
    // Unlike a scale order, this request has no place for the prepared builder, so it is sent
    // without a builder fee.
    const twap = { a: assetId, b: isBuy, s: formattedSize, r: reduceOnly, m: minutes, t: twapRandomize };
    reports.log('Submitting TWAP order', { symbol, ...twap });
    const order = { ...params, assetId, orderPrice: currentPrice, positionSize: Number(formattedSize) };
    const twapId = await orders.submitOrderWithRollback(trader, order, async () => {
      // A TWAP order has no client id: if the answer is lost, it is the entry that was not in the history before.
      const known = new Set((await trader.info.twapHistory({ user: trader.user })).map((entry) => entry.twapId));
      const result = await sendOnce(trader, {
        act: async () => (await trader.exchange.twapOrder({ twap })).response.data.status.running.twapId,
        // Matching the coin as well keeps out a TWAP order started meanwhile in another market. If
        // ids 5 and 6 were known and 7 now appears for this symbol, 7 is the answer; undefined
        // means no new entry was found.
        async look() {
          const history = await trader.info.twapHistory({ user: trader.user });
          return history.find((entry) => !known.has(entry.twapId) && entry.state.coin === symbol)?.twapId;
        },
        unknown: PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN,
      });
      return { result, isResting: true };
    });
    // #cancelTwapOrder parses this string back, so id 77 is returned as '77' and cancelled as 77.
    // The submitted size is the full amount, although the exchange fills it over time.
    return { success: true, orderId: String(twapId), submittedSize: formattedSize };
  }

  async #placeScaleOrder(
    trader: Trader,
    params: PerpsOrderParams,
    prepared: PreparedStrategy,
  ): Promise<PerpsOrderResult> {
    const { symbol, isBuy, reduceOnly = false } = params;
    const { assetId, szDecimals, formattedSize, builder } = prepared;
    const { orders, reports } = this.#options;
    // Built before anything is sent, so an invalid range or a rung that is too small throws with
    // no order placed.
    const ladder = buildScaleLadder({ params, szDecimals, size: Number(formattedSize), network: trader.network });
    const rungs = ladder.map(({ price, size }) => ({
      a: assetId,
      b: isBuy,
      p: price,
      s: size,
      r: reduceOnly,
      t: { limit: { tif: 'Gtc' as const } },
    }));
    reports.log('Submitting scale ladder', { symbol, assetId, rungs: rungs.length });
    // A ladder has many prices but the order record takes one. The highest keeps the order's value
    // from being understated: rungs of 1 at 90, 100 and 110 are passed on as 3 at 110.
    const orderPrice = Math.max(...ladder.map(({ price }) => Number(price)));
    const order = { ...params, assetId, orderPrice, positionSize: Number(formattedSize) };
    const outcomes = await orders.submitOrderWithRollback(trader, order, async () => {
      const result = await submitOrders({ trader, orders: rungs, grouping: 'na', builder });
      const refusal = result.find(({ error }) => error !== undefined)?.error;
      // Only a ladder without a single order id fails as a whole. Throwing inside the callback
      // lets submitOrderWithRollback see the failure. If two of three rungs are accepted, the
      // order goes on and the third one's error becomes a warning.
      if (result.every(({ orderId }) => orderId === undefined)) {
        throw new Error(refusal ?? `Scale order rejected: ${JSON.stringify(result)}`);
      }
      return { result, isResting: true };
    });
    // The index pairs each outcome with its rung, so sizes must be looked up before refused
    // entries are dropped. Filtering first would give later orders the sizes of earlier rungs.
    const placed = outcomes.flatMap(({ orderId, error }, index) =>
      orderId === undefined || error !== undefined ? [] : { orderId, size: ladder[index]?.size ?? '0' },
    );
    const orderIds = placed.map(({ orderId }) => orderId);
    const groupId = generatePerpsId('scale');
    // Stored after the submission, so a failed ladder leaves no group behind.
    this.#scaleGroups.set(groupId, { user: trader.user, symbol, orderIds });
    const warnings = outcomes.flatMap(({ error }) => (error === undefined ? [] : mapError(new Error(error)).message));
    if (warnings.length > 0) reports.log('Scale ladder only partly rested', { groupId, warnings });
    // Decimal arithmetic keeps 0.1 and 0.2 at '0.3', where plain numbers would give
    // 0.30000000000000004. The leading 0 makes the sum of an empty list 0.
    const submittedSize = BigNumber.sum(0, ...placed.map(({ size }) => size)).toFixed();
    return {
      success: true,
      orderId: groupId,
      childOrderIds: orderIds,
      submittedSize,
      ...(warnings.length > 0 && { warnings }),
    };
  }

  /**
   * Errors, including those from connecting, become a failed result instead of a rejection. Any
   * type other than twap and scale is treated as a chase.
   */
  async cancelStrategyOrder(params: PerpsCancelOrderParams): Promise<PerpsCancelOrderResult> {
    const { orderId, symbol, orderType } = params;
    this.#options.reports.log('Canceling strategy order:', { orderId, symbol, orderType });
    try {
      if (orderType === 'twap') await this.#cancelTwapOrder(params);
      else if (orderType === 'scale') await this.#cancelScaleOrder(params);
      else await this.#options.chases.cancelChaseOrder(orderId);
      return { success: true, orderId };
    } catch (error) {
      return { ...this.#options.orders.fail(error, 'cancelOrder', { orderId, symbol, orderType }), orderId };
    }
  }

  async #cancelTwapOrder({ orderId, symbol }: PerpsCancelOrderParams): Promise<void> {
    const trader = await this.#options.session.ensureReady();
    const a = await this.#options.markets.getAssetIdWithRepair(symbol);
    const t = Number.parseInt(orderId, 10);
    try {
      await trader.exchange.twapCancel({ a, t });
    } catch (error) {
      // Android may send a request twice, and the exchange refuses the second copy.
      if (!isOutcomeUnknown(error) && !isNonceUsed(error)) throw error;
      // Reached only when the cancel may have worked despite the error. A terminated entry for
      // this id proves that the order has ended, so the method returns normally; otherwise the
      // first error is thrown again.
      const history = await trader.info.twapHistory({ user: trader.user });
      const statuses = history.filter(({ twapId }) => twapId === t).map(({ status }) => status.status);
      // The history has one entry for each status change of the order.
      if (!statuses.includes('terminated')) throw error;
    }
  }

  /** Orders that cannot be cancelled stay in the group, under the same id. */
  async #cancelScaleOrder({ orderId }: PerpsCancelOrderParams): Promise<void> {
    const trader = await this.#options.session.ensureReady();
    const group = this.#scaleGroups.get(orderId);
    // A group of another account is reported like an unknown id, because the current trader cannot
    // cancel its orders.
    if (!group || group.user !== trader.user) throw perpsError(PERPS_ERROR_CODES.ORDER_STRATEGY_HANDLE_UNKNOWN);
    const { symbol, orderIds } = group;
    const children = orderIds.map((id) => ({ orderId: id, symbol }));
    const refusals = await this.#options.orders.cancelAll(trader, children);
    // Refusals are matched to the ids by index. If the second of three children is refused, only
    // that id remains, and the other two are not sent again.
    const remaining = orderIds.filter((_, index) => classifyCancelStatus(refusals[index]) === 'refused');
    if (remaining.length === 0) {
      this.#scaleGroups.delete(orderId);
      return;
    }
    // Must be set before the throw, so that a retry under the same id sends only what is left. The
    // local orderIds still holds the old list, which gives the total for the log.
    group.orderIds = remaining;
    const data = { groupId: orderId, remaining: remaining.length, total: orderIds.length };
    this.#options.reports.log('Scale group cancel left children resting', data);
    throw perpsError(PERPS_ERROR_CODES.ORDER_STRATEGY_CANCEL_INCOMPLETE);
  }
}

function buildScaleLadder({
  params: { scaleMinPrice, scaleMaxPrice, scaleNumOrders: count = 0 },
  szDecimals,
  size: totalSize,
  network,
}: {
  params: PerpsOrderParams;
  szDecimals: number;
  size: number;
  network: PerpsNetwork;
}): { price: string; size: string }[] {
  const prices = computeScalePriceLadder({
    minPrice: Number(scaleMinPrice),
    maxPrice: Number(scaleMaxPrice),
    count,
  }).map((price) => formatHyperLiquidPrice({ price, szDecimals }));
  // Rounding can merge neighbouring rungs in a narrow range: 100, 100 and 101 leave two distinct
  // prices out of three, and the ladder is refused.
  if (new Set(prices).size < prices.length) throw perpsError(PERPS_ERROR_CODES.ORDER_SCALE_RANGE_INVALID);
  const sizes = splitScaleSizes({ totalSize, count, szDecimals });
  const ladder = prices.map((price, index) => ({ price, size: sizes[index] ?? '0' }));
  // Each rung is an order of its own, so the smallest one must reach the network's minimum, not
  // the total. Sizes of 1 at 9 and at 11 are judged by 9, not by 20.
  const least = Math.min(...ladder.map(({ price, size }) => Number(price) * Number(size)));
  if (least < TRADING_DEFAULTS.amount[network]) throw perpsError(PERPS_ERROR_CODES.ORDER_SCALE_NOTIONAL_TOO_SMALL);
  return ladder;
}

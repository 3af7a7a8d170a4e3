import { Mutex } from '@nembra/controller-host';
import { isPositiveDecimal } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';
import { TRADING_DEFAULTS, USDC_DECIMALS } from '../constants/hyperLiquidConfig';
import { ORDER_SLIPPAGE_CONFIG } from '../constants/perpsConfig';
import type {
  PerpsClosePositionParams,
  PerpsClosePositionsParams,
  PerpsClosePositionsResult,
  PerpsFlipPositionParams,
  PerpsNetwork,
  PerpsOrderParams,
  PerpsOrderResult,
  PerpsOutcome,
  PerpsPosition,
  PerpsTriggerOrder,
  PerpsUpdateMarginParams,
  PerpsUpdateTpslParams,
  PerpsValidationResult,
} from '../types/records';
import { formatHyperLiquidPrice } from '../utils/decimals';
import { createErrorResult, perpsError } from '../utils/errors';
import { buildOrdersArray, calculateOrderPriceAndSize } from '../utils/orderCalculations';
import { summarize } from '../utils/summarize';
import { classifyCancelStatus } from './actionOutcome';
import { type HyperLiquidOrder, parseAssetName } from './adapters';
import type { HyperLiquidAccounts } from './HyperLiquidAccounts';
import type { HyperLiquidMarkets } from './HyperLiquidMarkets';
import type { HyperLiquidSession, Trader } from './HyperLiquidSession';
import { mapError } from './mapError';
import type { OrderDesk } from './OrderDesk';
import type { Reports } from './reports';
import { sendOnce, UnknownOutcomeError } from './sendOnce';
import { submitFlip } from './submitFlip';
import { type OrderOutcome, submitOrders } from './submitOrders';
import type { TradingSetup } from './TradingSetup';
import type { Treasury } from './Treasury';

type Options = {
  session: HyperLiquidSession;
  markets: HyperLiquidMarkets;
  accounts: HyperLiquidAccounts;
  orders: OrderDesk;
  treasury: Treasury;
  setup: TradingSetup;
  reports: Reports;
  getDiscountBips(): number | undefined;
};

/** Changes and closes positions. Each is read again first, as it may have changed since the screen showed it. */
export class PositionDesk {
  readonly #options: Options;
  /** Serializes operations that read a position and then change it as a whole. */
  readonly #turns = new Mutex();

  constructor(options: Options) {
    this.#options = options;
  }

  async close({ symbol, size, ...params }: PerpsClosePositionParams): Promise<PerpsOrderResult> {
    const { orders } = this.#options;
    try {
      const { trader, position } = await this.#open(symbol);
      // The minimum does not apply to a whole position, whose size only the exchange knows for certain.
      const asked = { ...params, symbol, size, currentPrice: undefined };
      const validation = validateClosePosition(asked, trader.network);
      if (!validation.isValid) throw perpsError(validation.error);
      const result = await orders.place(trader, toClosingOrder(position, { ...params, size }));
      void this.#returnMargins(trader, [position]);
      return result;
    } catch (error) {
      return orders.fail(error, 'closePosition', { symbol, size });
    }
  }

  /** Closes all positions with one signature. A DEX that does not answer is listed as failed. */
  async closeMany({ symbols, maxSlippageBps }: PerpsClosePositionsParams): Promise<PerpsClosePositionsResult> {
    const { session, accounts, orders } = this.#options;
    try {
      const trader = await session.ensureReady();
      const { results: answers, failedDexs } = await accounts.queryPositions({ accountId: trader.user });
      const isWanted = ({ symbol }: { symbol: string }) => !symbols || symbols.includes(symbol);
      const positions = answers.flatMap(({ data }) => data).filter(isWanted);
      const missing = (symbols ?? []).filter((symbol) => !positions.some((position) => position.symbol === symbol));
      const unread = symbols ? [] : failedDexs.map(({ dex }) => dex ?? 'main');
      const results: PerpsClosePositionsResult['results'] = [
        ...(await this.#closeAtOnce(trader, positions, maxSlippageBps)),
        ...missing.map((symbol) => ({ symbol, success: false, error: `No position found for ${symbol}` })),
        ...unread.map((symbol) => ({ symbol, success: false, error: PERPS_ERROR_CODES.POSITIONS_FAILED })),
      ];
      void this.#returnMargins(trader, positions);
      return summarize(results);
    } catch (error) {
      const { error: text } = orders.fail(error, 'closePositions', { symbols });
      const all = symbols?.length ? symbols : ['main'];
      return summarize(all.map((symbol) => ({ symbol, success: false, error: text })));
    }
  }

  /** Runs in the background: the positions are closed already, and a hardware wallet may ask for a signature. */
  async #returnMargins(trader: Trader, positions: readonly PerpsPosition[]): Promise<void> {
    for (const position of positions) {
      const { dex } = parseAssetName(position.symbol);
      if (dex !== null) await this.#options.treasury.autoTransferBackAfterClose(trader, { sourceDex: dex, position });
    }
  }

  async #closeAtOnce(
    trader: Trader,
    positions: readonly PerpsPosition[],
    maxSlippageBps: number | undefined,
  ): Promise<PerpsClosePositionsResult['results']> {
    const prepared = await Promise.allSettled(
      positions.map((position) => this.#buildClosingOrder(position, maxSlippageBps)),
    );
    const sent = prepared.flatMap((result) => (result.status === 'fulfilled' ? result.value : []));
    const builder = this.#options.setup.getBuilderOrderContext(trader, this.#options.getDiscountBips());
    const outcomes = sent.length > 0 ? await submitOrders({ trader, orders: sent, grouping: 'na', builder }) : [];
    return positions.map(({ symbol, size }, index) => {
      const order = prepared[index];
      const outcome: OrderOutcome =
        order?.status === 'fulfilled'
          ? (outcomes[sent.indexOf(order.value)] ?? { error: PERPS_ERROR_CODES.UNKNOWN_ERROR })
          : { error: mapError(order?.reason).message };
      const { filledSize } = outcome;
      if (outcome.error === undefined) {
        // The unfilled part of the position is still open.
        const isClosed = new BigNumber(filledSize ?? 0).gte(new BigNumber(size).abs());
        return {
          symbol,
          success: isClosed,
          filledSize,
          ...(!isClosed && { error: PERPS_ERROR_CODES.ORDER_NOT_MATCHED }),
        };
      }
      return { symbol, success: false, error: mapError(new Error(outcome.error)).message };
    });
  }

  async #buildClosingOrder(position: PerpsPosition, maxSlippageBps: number | undefined): Promise<HyperLiquidOrder> {
    const { markets } = this.#options;
    const params = toClosingOrder(position, { maxSlippageBps });
    const { assetInfo, currentPrice } = await markets.getAssetInfo(position.symbol);
    const { szDecimals } = assetInfo;
    const figures = calculateOrderPriceAndSize({
      ...params,
      finalPositionSize: Number(params.size),
      currentPrice,
      szDecimals,
    });
    const assetId = await markets.getAssetIdWithRepair(position.symbol);
    return buildOrdersArray({ ...params, ...figures, assetId, szDecimals }).orders[0]!;
  }

  flip(params: PerpsFlipPositionParams): Promise<PerpsOrderResult> {
    return this.#inTurn((ready) => this.#flip(params, ready));
  }

  async #flip(
    { position, currentPrice, maxSlippageBps }: PerpsFlipPositionParams,
    ready: Promise<Trader>,
  ): Promise<PerpsOrderResult> {
    const { orders } = this.#options;
    const { symbol, size: seen } = position;
    try {
      const { trader, position: held } = await this.#open(symbol, ready);
      const { size } = held;
      // A second call would flip the position back, or enlarge it.
      if (Number(size) > 0 !== Number(seen) > 0) throw new Error(`No position found for ${symbol}`);
      const order: PerpsOrderParams = {
        symbol,
        isBuy: Number(size) < 0,
        size: new BigNumber(size).abs().times(2).toFixed(),
        orderType: 'market',
        currentPrice,
        maxSlippageBps,
      };
      return await orders.place(trader, order, async (action) => {
        const outcomes = await submitFlip(action, held);
        // The reason for the refusal would mislead the user if a stop loss has closed the position meanwhile.
        if (outcomes[0]?.error !== undefined) await this.#find(trader, symbol);
        return outcomes;
      });
    } catch (error) {
      return orders.fail(error, 'flipPosition', { symbol });
    }
  }

  /**
   * Places the new take profit and stop loss before cancelling the old ones, so that the position is always protected.
   */
  updateTPSL(params: PerpsUpdateTpslParams): Promise<PerpsOrderResult> {
    return this.#inTurn((ready) => this.#updateTPSL(params, ready));
  }

  async #updateTPSL(
    { symbol, takeProfitPrice, stopLossPrice }: PerpsUpdateTpslParams,
    ready: Promise<Trader>,
  ): Promise<PerpsOrderResult> {
    const { markets, orders } = this.#options;
    try {
      for (const price of [takeProfitPrice, stopLossPrice]) {
        if (price && !isPositiveDecimal(price)) throw perpsError(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
      }
      const { trader, position } = await this.#open(symbol, ready);
      const { szDecimals } = (await markets.getAssetInfo(symbol)).assetInfo;
      const assetId = await markets.getAssetIdWithRepair(symbol);
      const planSide = (tpsl: 'tp' | 'sl', price: string | undefined, standing: readonly PerpsTriggerOrder[] = []) => {
        const triggerPx = price ? formatHyperLiquidPrice({ price, szDecimals }) : undefined;
        if (triggerPx !== undefined && !(Number(triggerPx) > 0))
          throw perpsError(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
        // Exits for a part of the position were placed separately by the user and stay.
        const whole = standing.filter(({ isPartial }) => !isPartial);
        const kept = whole.find(({ triggerPrice }) => triggerPx && Number(triggerPrice) === Number(triggerPx));
        return {
          old: whole.filter((order) => order !== kept),
          fresh: triggerPx && !kept ? buildExit({ position, assetId, szDecimals, tpsl, triggerPx }) : undefined,
        };
      };
      const sides = [
        planSide('tp', takeProfitPrice, position.takeProfitOrders),
        planSide('sl', stopLossPrice, position.stopLossOrders),
      ];
      const fresh = sides.flatMap((side) => side.fresh ?? []);
      const builder = this.#options.setup.getBuilderOrderContext(trader, this.#options.getDiscountBips());
      const action = { trader, orders: fresh, grouping: 'positionTpsl' as const, builder };
      const outcomes = fresh.length > 0 ? await submitOrders(action) : [];
      const errorOf = (order: HyperLiquidOrder | undefined) => order && outcomes[fresh.indexOf(order)]?.error;
      const replaced = sides.filter((side) => errorOf(side.fresh) === undefined).flatMap(({ old }) => old);
      const refusals = await orders.cancelAll(
        trader,
        replaced.map(({ orderId }) => ({ orderId, symbol })),
      );
      const failure =
        sides.map((side) => errorOf(side.fresh)).find(Boolean) ??
        refusals.find((text) => classifyCancelStatus(text) === 'refused');
      if (failure) throw new Error(failure);
      return { success: true, orderId: outcomes[0]?.orderId };
    } catch (error) {
      return orders.fail(error, 'updatePositionTPSL', { symbol });
    }
  }

  updateMargin(params: PerpsUpdateMarginParams): Promise<PerpsOutcome> {
    return this.#inTurn((ready) => this.#updateMargin(params, ready));
  }

  async #updateMargin({ symbol, amount }: PerpsUpdateMarginParams, ready: Promise<Trader>): Promise<PerpsOutcome> {
    const { accounts, markets, treasury, reports } = this.#options;
    try {
      const isRemoval = amount.startsWith('-');
      if (!isPositiveDecimal(isRemoval ? amount.slice(1) : amount)) throw new Error(`Invalid margin amount: ${amount}`);
      const { trader, position } = await this.#open(symbol, ready);
      const asset = await markets.getAssetIdWithRepair(symbol);
      const ntli = new BigNumber(amount).shiftedBy(USDC_DECIMALS).integerValue(BigNumber.ROUND_FLOOR).toNumber();
      if (!isRemoval) {
        const { spendableBalance } = await accounts.getAccountState({ accountId: trader.user });
        if (new BigNumber(spendableBalance).isLessThan(amount)) {
          const available = new BigNumber(spendableBalance).toFixed(2);
          throw new Error(`Insufficient balance for margin addition: need ${amount}, available ${available}`);
        }
      }
      const update = { asset, isBuy: Number(position.size) > 0, ntli };
      reports.log('Margin adjustment details', { symbol, ...update });
      const { dex: dexName } = parseAssetName(symbol);
      const getRequired = async () => [new BigNumber(amount)] as const;
      if (dexName === null && !isRemoval) await treasury.bringToMainDex(trader, getRequired);
      const transfer =
        dexName !== null && !isRemoval ? await treasury.bringCollateral(trader, dexName, getRequired) : undefined;
      try {
        await sendOnce(trader, {
          act: () => trader.exchange.updateIsolatedMargin(update),
          look: async () => hasMarginMoved(position, await this.#find(trader, symbol), ntli) || undefined,
          unknown: PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN,
        });
      } catch (error) {
        const isOpen = error instanceof UnknownOutcomeError;
        if (dexName !== null && transfer && !isOpen) {
          await treasury.handleHip3OrderRollback(trader, { dexName, transfer });
        }
        throw error;
      }
      return { success: true };
    } catch (error) {
      const mapped = mapError(error);
      reports.error(mapped, 'updateMargin', { symbol, amount });
      return createErrorResult(mapped, { success: false });
    }
  }

  /** Changes a position of the account that is selected now, even if another one is selected before its turn comes. */
  #inTurn<Result>(change: (ready: Promise<Trader>) => Promise<Result>): Promise<Result> {
    const ready = this.#options.session.ensureReady();
    // A failure is reported by the change itself.
    ready.catch(() => undefined);
    return this.#turns.run(() => change(ready));
  }

  async #open(
    symbol: string,
    ready = this.#options.session.ensureReady(),
  ): Promise<{ trader: Trader; position: PerpsPosition }> {
    const trader = await ready;
    return { trader, position: await this.#find(trader, symbol) };
  }

  async #find({ info, user }: Trader, symbol: string): Promise<PerpsPosition> {
    const { dex } = parseAssetName(symbol);
    const positions = await this.#options.accounts.queryDexPositions({ info, user, dex });
    const position = positions.find((one) => one.symbol === symbol);
    if (!position) throw new Error(`No position found for ${symbol}`);
    return position;
  }
}

function hasMarginMoved(before: PerpsPosition, after: PerpsPosition, ntli: number): boolean {
  const moved = new BigNumber(after.leverage.rawUsd ?? 0).minus(before.leverage.rawUsd ?? 0).shiftedBy(USDC_DECIMALS);
  // An hourly funding payment may have changed the margin too.
  return moved
    .minus(ntli)
    .abs()
    .isLessThan(Math.abs(ntli) / 2);
}

function toClosingOrder(
  { symbol, size: held }: PerpsPosition,
  params: Omit<PerpsClosePositionParams, 'symbol'>,
): PerpsOrderParams {
  const { orderType = 'market', price, currentPrice, maxSlippageBps, slippage } = params;
  const isBuy = Number(held) < 0;
  // An empty string means an empty form field.
  const size = params.size || new BigNumber(held).abs().toFixed();
  return { symbol, isBuy, size, orderType, price, currentPrice, maxSlippageBps, slippage, reduceOnly: true };
}

/** A stop loss sells at the market price, a take profit at its own. */
function buildExit({
  position,
  assetId,
  szDecimals,
  tpsl,
  triggerPx,
}: {
  position: PerpsPosition;
  assetId: number;
  szDecimals: number;
  tpsl: 'tp' | 'sl';
  triggerPx: string;
}): HyperLiquidOrder {
  const isBuy = Number(position.size) < 0;
  const { formattedPrice, formattedSize } = calculateOrderPriceAndSize({
    orderType: tpsl === 'sl' ? 'stop_market' : 'take_profit_limit',
    isBuy,
    finalPositionSize: Math.abs(Number(position.size)),
    currentPrice: Number(triggerPx),
    limitPrice: triggerPx,
    triggerPrice: triggerPx,
    maxSlippageBps: ORDER_SLIPPAGE_CONFIG.DefaultTpslSlippageBps,
    szDecimals,
  });
  return {
    a: assetId,
    b: isBuy,
    p: formattedPrice,
    s: formattedSize,
    r: true,
    t: { trigger: { isMarket: tpsl === 'sl', triggerPx, tpsl } },
  };
}

/** Checks that need no knowledge of the position. */
export function validateClosePosition(
  { symbol, size, orderType, price, currentPrice }: PerpsClosePositionParams,
  network: PerpsNetwork,
): PerpsValidationResult {
  const invalid = (error: PerpsErrorCode): PerpsValidationResult => ({ isValid: false, error });
  if (!symbol) return invalid(PERPS_ERROR_CODES.ORDER_COIN_REQUIRED);
  if (orderType === 'limit' && !price) return invalid(PERPS_ERROR_CODES.ORDER_LIMIT_PRICE_REQUIRED);
  if (price && !isPositiveDecimal(price)) return invalid(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
  if (!size) return { isValid: true };
  const isTooSmall = currentPrice !== undefined && Number(size) * currentPrice < TRADING_DEFAULTS.amount[network];
  return !isPositiveDecimal(size) || isTooSmall ? invalid(PERPS_ERROR_CODES.ORDER_SIZE_MIN) : { isValid: true };
}

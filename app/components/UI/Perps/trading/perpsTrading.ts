import {
  ARBITRUM_MAINNET_CHAIN_ID,
  encodeUsdcTransfer,
  getPerpsNetwork,
  HYPERLIQUID_ASSET_CONFIGS,
  PERPS_ERROR_CODES,
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  type PerpsCancelOrdersResult,
  type PerpsClosePositionsResult,
  type PerpsController,
  type PerpsEditOrderParams,
  type PerpsOrder,
  type PerpsOrderParams,
  type PerpsOrderResult,
  type PerpsPosition,
  type PerpsStartedDeposit,
  type PerpsTrackingData,
  perpsError,
  USDC_ARBITRUM_MAINNET_ADDRESS,
} from '@nembra/perps-controller';
import { type Hex, ORIGIN_NEMBRA, toHex } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { withPendingTransactionActiveAbTests } from '~/core/ABTests';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureNetworkExists } from '~/core/Networks';
import {
  armPerpsPlaceOrderCuf,
  endPerpsCufTrace,
  getPerpsAddress,
  PERPS_CUF_END_REASON,
  PERPS_CUF_STREAM_TIMEOUT_MS,
  PERPS_CUF_TAG,
  startPerpsCufTrace,
  waitForPerpsPlaceOrderPositionRendered,
  watchPerpsCufOrderAbsent,
  watchPerpsCufOrderPresentOrFilled,
  watchPerpsCufOrderPriceUpdated,
  watchPerpsCufPositionClosed,
  watchPerpsCufTpslChanged,
} from '~/core/Perps';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { untilUnderWay } from '~/screens/Confirmations';
import type { PayToken } from '~/selectors/payTokens';
import { selectPaymentMethods } from '~/selectors/rampsController';
import { eventTracker } from '~/util/analytics';
import { formatPerpsFiat, handlePerpsError } from '~/util/perps';
import { TraceName } from '~/util/trace';
import { addTransaction } from '~/util/transaction-controller';
import type { ActiveAbTests } from '../frame/usePerpsNavigation';
import { getRefilledMargin } from '../maths/liquidation';
import { formatOrderLabel } from '../orders/orderDisplay';
import { getOrderPositionDirection, getPositionDirection, willFlipPosition } from '../orders/orderRules';
import { recordOrder } from './orderRecords';
import { PerpsToastOptions, showPerpsFailure, showPerpsToast } from './perpsToasts';
import { sideWord } from './sideWord';
import { actAs, type Gate, type Outcome, once, readTrader, withTrace } from './tradeSteps';

export type PerpsCloseRequest = {
  position: PerpsPosition;
  /** In coins. '' closes the whole position. */
  size: string;
  orderType: 'market' | 'limit';
  limitPrice?: string;
  marketPrice?: number;
  slippage?: { usdAmount?: string; priceAtCalculation?: number; maxSlippageBps?: number };
  trackingData?: PerpsTrackingData;
};

type Origin = {
  /** The account that opened the form. Another one, selected just before the press, may have a position there too. */
  trader?: string;
};
type OrderOrigin = Origin & {
  /** What the user typed, see `readWish`. */
  wish?: string;
};

/**
 * All operations on orders, positions and money at the exchange. Each one checks that the user may trade, sends the
 * request once and shows the result in a toast, even after the screen has closed. None rejects; see `success`.
 */
export type PerpsTrading = {
  placeOrder(order: PerpsOrderParams, origin?: OrderOrigin & { position?: PerpsPosition }): Promise<PerpsOrderResult>;
  editOrder(params: PerpsEditOrderParams, origin?: Origin): Promise<PerpsOrderResult>;
  cancelOrder(order: PerpsOrder, trackingData?: PerpsTrackingData): Promise<Outcome>;
  /** Cancels all orders except the exits of positions. */
  cancelAllOrders(origin?: Origin): Promise<PerpsCancelOrdersResult & Outcome>;
  closePosition(request: PerpsCloseRequest, origin?: Origin): Promise<PerpsOrderResult>;
  closeAllPositions(origin?: Origin): Promise<PerpsClosePositionsResult & Outcome>;
  /** The slippage limit counts from the price that the user saw. */
  flipPosition(
    position: PerpsPosition,
    seen: Pick<PerpsOrderParams, 'currentPrice' | 'maxSlippageBps'>,
    origin?: Origin,
  ): Promise<PerpsOrderResult>;
  /** A positive amount adds margin, a negative one removes it. */
  updateMargin(position: PerpsPosition, amount: string, origin?: Origin): Promise<Outcome>;
  /** An absent price removes that exit. */
  handleUpdateTPSL(
    position: PerpsPosition,
    takeProfitPrice: string | undefined,
    stopLossPrice: string | undefined,
    trackingData?: PerpsTrackingData,
    origin?: Origin,
  ): Promise<Outcome>;
  /** Opens a deposit, in regions where trading is allowed. Resolves to whether the user has paid. */
  deposit(): Promise<boolean>;
  /** Opens a deposit for an order, which is placed once when the money arrives. `payToken` is the token chosen to pay. */
  depositWithOrder(
    amount: string,
    order: PerpsOrderParams,
    origin?: OrderOrigin & { payToken?: PayToken; transactionActiveAbTests?: ActiveAbTests },
  ): Promise<boolean>;
  /** Withdraws dollars to the user's own address. Allowed in every region. */
  withdraw(amount: string, origin?: Origin): Promise<Outcome>;
  /** Withdraws as another token or on another network. The user enters the amount in the confirmation. */
  withdrawWithConfirmation(): Promise<Outcome>;
};

const { accountManagement, orderManagement, positionManagement } = PerpsToastOptions;

const reasonOf = (error: string) => handlePerpsError({ error });

export function createPerpsTrading(gate: Gate): PerpsTrading {
  const start = (regionSource?: string, trader = readTrader()) => ({ gate, trader, regionSource });

  return {
    placeOrder: async (order, { trader = readTrader(), wish, position } = {}) => {
      const removeRecord = recordOrder({ order, trader, wish });
      const result: PerpsOrderResult = await actAs(start('trade_action', trader), (controller) =>
        placeTraced(order, position, () => controller.placeOrder(order)),
      );
      removeRecord();
      if (result.success) tellPlaced(order, result, position);
      else if (result.error) {
        const moved = (await hasMovedMargin(order, position)) ? [strings('perps.order.margin_moved')] : [];
        showPerpsFailure(result.error, (reason) => orderManagement.orderFailed([reason, ...moved].join(' ')));
      }
      return result;
    },

    editOrder: (params, { trader } = {}) =>
      once('edit', params, async () => {
        const result: PerpsOrderResult = await actAs(start('trade_action', trader), (controller) =>
          editPerpsOrderTraced({ ...params, edit: (edit) => controller.editOrder(edit) }),
        );
        const [warning] = result.warnings ?? [];
        if (result.success) {
          const edited = warning
            ? orderManagement.orderPlacedWithWarning(reasonOf(warning))
            : orderManagement.orderEdited();
          showPerpsToast(edited);
        } else if (result.error) showPerpsFailure(result.error, orderManagement.editFailed);
        return result;
      }),

    cancelOrder: (order, trackingData) =>
      once('cancel', order.orderId, async () => {
        const { orderId, symbol, size, reduceOnly } = order;
        const direction = sideWord(getOrderPositionDirection(order) === 'long');
        const label = formatOrderLabel(order);
        const result = await actAs(start(), (controller) => {
          showPerpsToast(orderManagement.shared.cancellationInProgress(direction, size, symbol, label));
          return withTrace(
            TraceName.PerpsCancelOrderToConfirmation,
            (id) => watchPerpsCufOrderAbsent(id, orderId),
            () => controller.cancelOrder({ orderId, symbol, ...(trackingData && { trackingData }) }),
          );
        });
        if (result.success) {
          showPerpsToast(orderManagement.shared.cancellationSuccess(reduceOnly, label, direction, size, symbol));
        } else if (result.error) showPerpsFailure(result.error, () => orderManagement.shared.cancellationFailed);
        return result;
      }),

    cancelAllOrders: ({ trader } = {}) =>
      once('cancelAll', undefined, async () => {
        const result = await actAs(start(undefined, trader), (controller) =>
          controller.cancelOrders({ cancelAll: true }),
        );
        return 'results' in result ? result : { ...result, successCount: 0, failureCount: 0, results: [] };
      }),

    closePosition: (request, { trader } = {}) => closePosition(start('trade_action', trader), request),

    closeAllPositions: ({ trader } = {}) =>
      once('closeAll', undefined, async () => {
        const result = await actAs(start('trade_action', trader), (controller) =>
          controller.closePositions({ closeAll: true }),
        );
        return 'results' in result ? result : { ...result, successCount: 0, failureCount: 0, results: [] };
      }),

    flipPosition: (position, seen, { trader } = {}) =>
      once('flip', [position.symbol, position.size], async () => {
        const { symbol, size } = position;
        const result: PerpsOrderResult = await actAs(start('trade_action', trader), (controller) =>
          controller.flipPosition({ position, ...seen }),
        );
        // A flip trades twice the size: if it was filled partly, the position may only be closed.
        const asked = result.submittedSize ?? new BigNumber(size).abs().times(2).toFixed();
        const filled = result.filledSize ?? asked;
        const [warning] = result.warnings ?? [];
        if (result.success && warning && Number(filled) >= Math.abs(Number(size))) {
          showPerpsToast(positionManagement.flip.onlyClosed(reasonOf(warning)));
        } else if (result.success && Number(filled) < Number(asked)) {
          showPerpsToast(orderManagement.orderFilled({ direction: '', filled, asked, symbol }));
        } else if (result.success) {
          showPerpsToast(positionManagement.flip.success(sideWord(Number(size) < 0), symbol));
        } else if (result.error) showPerpsFailure(result.error, positionManagement.flip.failed);
        return result;
      }),

    updateMargin: async ({ symbol }, amount, { trader } = {}) => {
      const result = await actAs(start('trade_action', trader), (controller) =>
        controller.updateMargin({ symbol, amount }),
      );
      const { added, removed, failed } = positionManagement.margin;
      const dollars = formatPerpsFiat(Math.abs(Number(amount)));
      if (result.success) showPerpsToast(Number(amount) > 0 ? added(dollars) : removed(dollars));
      else if (result.error) showPerpsFailure(result.error, failed);
      return result;
    },

    handleUpdateTPSL: (position, takeProfitPrice, stopLossPrice, trackingData, { trader } = {}) =>
      once('tpsl', [position.symbol, takeProfitPrice, stopLossPrice], async () => {
        const { symbol } = position;
        const params = {
          symbol,
          ...(takeProfitPrice && { takeProfitPrice }),
          ...(stopLossPrice && { stopLossPrice }),
          ...(trackingData && { trackingData }),
        };
        const result = await actAs(start(trackingData?.source ?? 'trade_action', trader), (controller) =>
          withTrace(
            TraceName.PerpsUpdateTPSLToConfirmation,
            (id) => watchPerpsCufTpslChanged(id, position),
            () => controller.updatePositionTPSL(params),
          ),
        );
        if (result.success) showPerpsToast(positionManagement.tpsl.updated);
        else if (result.error) showPerpsFailure(result.error, positionManagement.tpsl.failed);
        return result;
      }),

    deposit: () =>
      once('deposit', undefined, () =>
        pay(
          start('trade_action'),
          (controller) => controller.depositWithConfirmation(),
          accountManagement.deposit.failed(strings('perps.deposit.not_begun')),
        ),
      ),

    depositWithOrder: (amount, order, { trader = readTrader(), wish, payToken, transactionActiveAbTests } = {}) =>
      pay(start('trade_action', trader), async (controller) => {
        const deposit = await withPendingTransactionActiveAbTests(transactionActiveAbTests, () =>
          controller.depositWithOrder({ amount, order }),
        );
        const { transactionId } = deposit;
        const request = controller.state.depositRequests.find((one) => one.transactionId === transactionId);
        if (request) recordOrder({ order, trader, wish, deposit: { id: request.id, transactionId } });
        if (payToken) {
          const { address: tokenAddress, chainId, symbol, decimals } = payToken;
          const choice = { transactionId, tokenAddress, chainId, tokenInfo: { symbol, decimals } };
          EngineHolder.context.TransactionPayController.updatePaymentToken(choice);
        }
        return deposit;
      }),

    withdrawWithConfirmation: () =>
      once('withdrawWithConfirmation', undefined, async () => {
        const result = await actAs(start(), openWithdrawal);
        if (result.error) showPerpsFailure(result.error, accountManagement.withdrawal.withdrawalFailed);
        return result;
      }),

    withdraw: async (amount, { trader } = {}) => {
      const { withdrawalInProgress, withdrawalFailed } = accountManagement.withdrawal;
      const result = await actAs(start(undefined, trader), (controller) => {
        showPerpsToast(withdrawalInProgress);
        const assetId = HYPERLIQUID_ASSET_CONFIGS.usdc![getPerpsNetwork(controller.state)];
        return controller.withdraw({ amount, assetId });
      });
      if (result.error) showPerpsFailure(result.error, withdrawalFailed);
      return result;
    },
  };
}

/** The exchange takes and pays out dollars on Arbitrum, which the user may have removed from the wallet. */
const ensureArbitrum = () => ensureNetworkExists(`eip155:${ARBITRUM_MAINNET_CHAIN_ID}`);

/** Creates a transaction that represents the exchange's payout. The wallet never sends it itself. */
async function openWithdrawal(controller: PerpsController): Promise<Outcome> {
  // Updates the balance, which limits the withdrawal.
  await controller.getAccountState();
  const from = getPerpsAddress() as Hex | undefined;
  if (!from) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
  const { transactionMeta, result } = await addTransaction(
    {
      from,
      to: USDC_ARBITRUM_MAINNET_ADDRESS,
      value: toHex(0),
      data: encodeUsdcTransfer({ recipient: from, amount: '0' }),
    },
    {
      networkClientId: await ensureArbitrum(),
      origin: ORIGIN_NEMBRA,
      type: TransactionType.perpsWithdraw,
    },
  );
  untilUnderWay(transactionMeta.id, result).then(
    () => showPerpsToast(accountManagement.withdrawal.withdrawalInProgress),
    // The confirmation has shown the failure.
    () => {},
  );
  return { success: true };
}

/**
 * Waits for the user, who may change the amount or reject the payment, and not for the money: a payment service may
 * take minutes.
 */
async function pay(
  as: Parameters<typeof actAs>[0],
  begin: (controller: PerpsController) => Promise<PerpsStartedDeposit>,
  failure = accountManagement.oneClickTrade.txCreationFailed,
): Promise<boolean> {
  let deposit: PerpsStartedDeposit | undefined;
  const { error }: Outcome = await actAs(as, async (controller) => {
    await ensureArbitrum();
    deposit = await begin(controller);
    return { success: true };
  });
  if (error) {
    showPerpsToast(failure);
    eventTracker.track(KestlyticsEvents.PERPS_ERROR, {
      [PERPS_EVENT_PROPERTY.ERROR_TYPE]: PERPS_EVENT_VALUE.ERROR_TYPE.BACKEND,
      [PERPS_EVENT_PROPERTY.ERROR_MESSAGE]: error,
      [PERPS_EVENT_PROPERTY.SOURCE]: PERPS_EVENT_VALUE.SOURCE.TRADE_ACTION,
    });
  }
  if (!deposit) return false;
  const { transactionId, result } = deposit;
  try {
    await untilUnderWay(transactionId, result);
    showPerpsToast(accountManagement.deposit.inProgress(estimateSeconds(transactionId), transactionId));
    return true;
  } catch {
    // Either the user rejected the payment, or `usePerpsDepositStatus` reports the failure.
    return false;
  }
}

/** How long a deposit may take. If a card or bank account pays, the quote tells only how long the rest takes. */
function estimateSeconds(transactionId: string): number {
  const { fiatPayment, quotes = [] } =
    EngineHolder.context.TransactionPayController.state.transactionData[transactionId] ?? {};
  const { data: methods } = selectPaymentMethods(ReduxService.store.getState());
  const method = methods.find(({ id }) => id === fiatPayment?.selectedPaymentMethodId);
  const [, slowestMinutes = 0] = method?.delay ?? [];
  return Math.max(slowestMinutes * 60, ...quotes.map(({ estimatedDuration }) => estimatedDuration));
}

function tellPlaced(
  params: PerpsOrderParams,
  { filledSize, submittedSize, averagePrice, warnings = [] }: PerpsOrderResult,
  position: PerpsPosition | undefined,
): void {
  const { symbol, isBuy, size, orderType } = params;
  const direction = sideWord(isBuy !== (params.reduceOnly === true));
  const asked = submittedSize ?? size;
  const [warning] = warnings;
  const isFilled = Number(filledSize) > 0;
  const isWhole = isFilled && Number(filledSize) >= Number(asked);
  if (warning) {
    showPerpsToast(orderManagement.orderPlacedWithWarning(reasonOf(warning)));
  } else if (isWhole && position && willFlipPosition(position, params)) {
    showPerpsToast(positionManagement.flip.success(sideWord(isBuy), symbol));
  } else if (isWhole && position && params.reduceOnly) {
    const { closeFullPositionSuccess, closePartialPositionSuccess } = positionManagement.closePosition;
    const isAll = new BigNumber(filledSize!).gte(new BigNumber(position.size).abs());
    const tell = isAll ? closeFullPositionSuccess : closePartialPositionSuccess;
    showPerpsToast(tell(position, Number(averagePrice) || undefined));
  } else if (isFilled && !isWhole && orderType === 'market' && params.reduceOnly) {
    showPerpsToast(positionManagement.closePosition.closeFilledInPart({ filled: filledSize!, asked, symbol }));
  } else if (isWhole || (isFilled && orderType === 'market')) {
    showPerpsToast(orderManagement.orderFilled({ direction, filled: filledSize!, asked, symbol }));
  } else showPerpsToast(orderManagement.orderPlaced({ direction, amount: asked, symbol }));
}

/**
 * Whether a refused order has moved money into the position. Its leverage is set before the exchange sees the order, and
 * a position that has lost margin then gets more.
 */
async function hasMovedMargin(
  { symbol, leverage }: PerpsOrderParams,
  position: PerpsPosition | undefined,
): Promise<boolean> {
  if (!leverage || getRefilledMargin(position, leverage) === 0) return false;
  const positions = await EngineHolder.context.PerpsController.getPositions().catch(() => []);
  return positions.some((one) => one.symbol === symbol && one.leverage.value === leverage);
}

/** Measures a market order until its position is shown, and any other order until it is listed. */
async function placeTraced(
  { symbol, orderType }: PerpsOrderParams,
  position: PerpsPosition | undefined,
  place: () => Promise<PerpsOrderResult>,
): Promise<PerpsOrderResult> {
  const isMarket = orderType === 'market';
  const name = isMarket ? TraceName.PerpsPlaceOrderToPositionRendered : TraceName.PerpsPlaceLimitOrderToOrderRendered;
  const id = startPerpsCufTrace({ name, tags: { [PERPS_CUF_TAG.ORDER_TYPE]: orderType } });
  const fail = (reason: string) => endPerpsCufTrace({ id, data: { success: false, reason } });
  if (isMarket) armPerpsPlaceOrderCuf(id, symbol, position);
  try {
    const result = await place();
    if (!result.success) fail(PERPS_CUF_END_REASON.ORDER_FAILED);
    else if (!isMarket && result.orderId) {
      watchPerpsCufOrderPresentOrFilled(id, { orderId: result.orderId, symbol, position });
      setTimeout(() => fail(PERPS_CUF_END_REASON.STREAM_TIMEOUT), PERPS_CUF_STREAM_TIMEOUT_MS);
    } else {
      const toldAt = Date.now();
      void waitForPerpsPlaceOrderPositionRendered(PERPS_CUF_STREAM_TIMEOUT_MS, id).then((rendered) => {
        if (!rendered) fail(PERPS_CUF_END_REASON.STREAM_TIMEOUT);
        else {
          const delta = rendered.renderedAt - toldAt;
          endPerpsCufTrace({ id, data: { success: true, [PERPS_CUF_TAG.TOAST_POSITION_DELTA_MS]: delta } });
        }
      });
    }
    return result;
  } catch (error) {
    fail(PERPS_CUF_END_REASON.EXCEPTION);
    throw error;
  }
}

/** Changes an order, and measures the time until its new price is shown. */
export function editPerpsOrderTraced({
  watchPriceUpdate,
  edit,
  ...params
}: PerpsEditOrderParams & {
  watchPriceUpdate?: boolean;
  edit(params: PerpsEditOrderParams): Promise<PerpsOrderResult>;
}): Promise<PerpsOrderResult> {
  const { price } = params.newOrder;
  const isWatched = price !== undefined && (watchPriceUpdate ?? true);
  const watch = isWatched ? (id: string) => watchPerpsCufOrderPriceUpdated(id, params.orderId, price) : undefined;
  return withTrace(TraceName.PerpsEditOrder, watch, () => edit(params));
}

async function closePosition(
  as: Parameters<typeof actAs>[0],
  { position, size, orderType, limitPrice, marketPrice, slippage, trackingData }: PerpsCloseRequest,
): Promise<PerpsOrderResult> {
  const { symbol } = position;
  const isWhole = size === '';
  const isMarket = orderType === 'market';
  const asked = size || new BigNumber(position.size).abs().toFixed();
  const { closePosition: toasts } = positionManagement;
  const maxSlippageBps = slippage?.maxSlippageBps;
  const result: PerpsOrderResult = await actAs(as, (controller) => {
    const tell = isWhole ? toasts.closeFullPositionInProgress : toasts.closePartialPositionInProgress;
    showPerpsToast(tell(sideWord(getPositionDirection(position.size) !== 'short'), asked, symbol));
    return withTrace(
      TraceName.PerpsClosePositionToConfirmation,
      isMarket ? (id) => watchPerpsCufPositionClosed(id, position) : undefined,
      () =>
        controller.closePosition({
          symbol,
          orderType,
          ...(size && { size }),
          ...(limitPrice && !isMarket && { price: limitPrice }),
          ...(marketPrice !== undefined && { currentPrice: marketPrice }),
          ...(maxSlippageBps !== undefined && { maxSlippageBps }),
          ...(trackingData && { trackingData }),
        }),
    );
  });
  if (!result.success) {
    if (result.error) showPerpsFailure(result.error, () => pickFailure({ isMarket, isWhole }));
    return result;
  }
  const filled = result.filledSize ?? '0';
  const isFilled = new BigNumber(filled).gte(result.submittedSize ?? asked);
  if (!isMarket && !isFilled) showPerpsToast(toasts.limitClose.full.fullPositionCloseSubmitted);
  else if (!isFilled) showPerpsToast(toasts.closeFilledInPart({ filled, asked, symbol }));
  else {
    const tell = isWhole ? toasts.closeFullPositionSuccess : toasts.closePartialPositionSuccess;
    showPerpsToast(tell(position, Number(result.averagePrice) || undefined));
  }
  return result;
}

function pickFailure({ isMarket, isWhole }: { isMarket: boolean; isWhole: boolean }) {
  const { marketClose, limitClose } = positionManagement.closePosition;
  if (isMarket) {
    return isWhole ? marketClose.full.closeFullPositionFailed : marketClose.partial.closePartialPositionFailed;
  }
  return isWhole ? limitClose.full.fullPositionCloseFailed : limitClose.partial.partialPositionCloseFailed;
}

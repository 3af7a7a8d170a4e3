import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import { KeyringControllerError } from '@nembra/keyring-controller';
import { type Hex, isSameAddress, providerErrors, toErrorMessage } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import type { AccountReads } from '../AccountReads';
import { PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import { MINIMUM_BET, PREDICT_BALANCE_PLACEHOLDER_ADDRESS } from '../constants';
import { PREDICT_ERROR_CODES } from '../errors';
import { findByAddress, type PredictHost, setByAddress } from '../host';
import { log } from '../polymarket/platform';
import { getBuyAllInCostInCents, getBuyPaymentInCents } from '../polymarket/previews';
import type { LateOrder } from '../polymarket/unsettledOrders';
import { type ActiveBuyOrder, ActiveOrderState, type OrderPreview, Side } from '../types/account';
import type { PredictTransactionStatusChange } from '../types/events';
import type { PlacedOrder, PreviewMaxBuyOrderParams, PreviewOrderParams } from '../types/provider';
import type { PredictSigner } from '../types/signer';
import { BuyAttempts } from './BuyAttempts';
import type {
  PayWithAnyTokenResult,
  PlacePredictOrderParams,
  PredictBuyAttempt,
  PredictOrderResult,
  PredictTradeEvent,
  StartedTransaction,
  StartPredictBuyAttemptParams,
} from './records';
import { submitCalls } from './submitCalls';
import { isUserCancelledTransactionError, TradeReports } from './TradeReports';

type PendingOrder = PlacePredictOrderParams & { depositedAmount?: number };

const IN_FLIGHT: readonly string[] = [ActiveOrderState.DEPOSITING, ActiveOrderState.PLACING_ORDER];
const WITHOUT_PAYMENT: readonly string[] = [
  TransactionStatus.dropped,
  TransactionStatus.failed,
  TransactionStatus.rejected,
];
const RETRYABLE: readonly string[] = [
  PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED,
  PREDICT_ERROR_CODES.SELL_ORDER_NOT_FULLY_FILLED,
];

/** Buy sheets refresh their preview far more often, but not in the background or while the venue does not answer. */
const PREVIEW_LIFE_MS = 60_000;
/** For how long an order waits for the wallet to be unlocked once its deposit has arrived. */
const UNLOCK_MS = 600_000;

const isWalletLockedError = (error: unknown) => error instanceof KeyringControllerError && error.code === 'locked';

/** Purchases and sales, from the preview to the report of their result. */
export class OrderFlow {
  readonly reports: TradeReports;
  readonly #attempts: BuyAttempts;
  /** By account, the orders that wait for their deposit. */
  readonly #pendingOrderPreviews = new Map<string, PendingOrder>();
  /** By account and order, so that a second press does not place a second order. */
  readonly #placing = new Map<string, Promise<PredictOrderResult>>();
  /** Accounts whose buy sheet was closed while their order was being placed. */
  readonly #left = new Set<string>();
  readonly #initialising = new Map<string, Promise<PayWithAnyTokenResult>>();
  /** Payments since the app started. The orders that earlier payments were for are no longer known. */
  readonly #ownPayments = new Set<string>();

  constructor(
    readonly host: PredictHost,
    readonly accounts: AccountReads,
  ) {
    this.reports = new TradeReports(host);
    this.#attempts = new BuyAttempts(this.reports);
  }

  async previewOrder(params: PreviewOrderParams): Promise<OrderPreview> {
    const { side, marketId, outcomeId } = params;
    return this.#reportPreview('previewOrder', { side, marketId, outcomeId }, () =>
      this.host.provider.previewOrder({ ...params, signer: this.accounts.getSigner() }),
    );
  }

  /** Null when the balance is too low to buy anything. */
  async previewMaxBuyOrder(params: PreviewMaxBuyOrderParams): Promise<OrderPreview | null> {
    const { marketId, outcomeId } = params;
    return this.#reportPreview('previewMaxBuyOrder', { side: Side.BUY, marketId, outcomeId }, () =>
      this.host.provider.previewMaxBuyOrder({ ...params, signer: this.accounts.getSigner() }),
    );
  }

  async #reportPreview<Result>(method: string, extras: Record<string, unknown>, run: () => Promise<Result>) {
    try {
      return await run();
    } catch (error) {
      this.host.reportError(error, method, { providerId: this.host.provider.providerId, ...extras });
      throw error;
    }
  }

  startPredictBuyAttempt(params: StartPredictBuyAttemptParams): PredictBuyAttempt {
    this.cancelRetryablePredictBuyAttempt('User started a new attempt after a retryable order failure');
    return this.#attempts.start(this.accounts.requireEvmAccountAddress(), params);
  }

  /** Returns false when there is no such attempt. */
  cancelRetryablePredictBuyAttempt(failureReason = 'User cancelled after a retryable order failure'): boolean {
    const address = this.accounts.getEvmAccountAddress();
    return address !== undefined && this.#attempts.cancelRetryable(address, failureReason);
  }

  trackPredictBuyTerminalEvent(event: PredictTradeEvent & { attemptId: string }): void {
    this.#attempts.end(event);
  }

  /** Resolves when the order has ended, or waits for its deposit. Never rejects: the result holds the error. */
  placeOrder(order: PlacePredictOrderParams): Promise<PredictOrderResult> {
    let signer: PredictSigner;
    try {
      // The account that pays also buys, even if another one has been selected since.
      signer = this.accounts.getSigner(this.#findPayment(order.transactionId)?.txParams.from as Hex | undefined);
    } catch (error) {
      return Promise.resolve({ status: 'error', error: toErrorMessage(error) });
    }
    const { outcomeTokenId, side, maxAmountSpent } = order.preview;
    const key = [signer.address.toLowerCase(), outcomeTokenId, side, maxAmountSpent].join();
    const placing = this.#placing.get(key) ?? this.#placeOrder(order, signer);
    this.#placing.set(key, placing);
    const forget = () => this.#placing.get(key) === placing && this.#placing.delete(key);
    placing.then(forget, forget);
    return placing;
  }

  async #placeOrder(order: PlacePredictOrderParams, signer: PredictSigner): Promise<PredictOrderResult> {
    const { preview, title, transactionId } = order;
    const { address } = signer;
    if (!this.host.isAllowed()) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
    if (preview.side === Side.BUY) {
      // Only one order is shown for each account, and a second would hide the result of the first.
      if (this.#isInFlight(address)) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
      this.#left.delete(address.toLowerCase());
      this.#changeActiveOrder(address, { title });
      if (transactionId) {
        this.#ownPayments.add(transactionId);
        this.#pendingOrderPreviews.set(address.toLowerCase(), order);
        this.#changeActiveOrder(address, { state: ActiveOrderState.DEPOSITING, transactionId });
        const payment = this.#findPayment(transactionId);
        if (!payment || WITHOUT_PAYMENT.includes(payment.status)) {
          const error = payment?.error?.message ?? PREDICT_ERROR_CODES.DEPOSIT_FAILED;
          this.failPendingPayment(address, transactionId, error, !payment);
          return { status: 'error', error };
        }
        // The deposit was already confirmed, and no further event will follow.
        if (payment.status === TransactionStatus.confirmed) {
          this.placePendingOrder(address, transactionId).catch((error) => this.host.reportError(error, 'placeOrder'));
        }
        return { status: 'depositing' };
      }
    }
    return this.#sendOrder(order, signer);
  }

  async #sendOrder(order: PendingOrder, signer: PredictSigner): Promise<PredictOrderResult> {
    const { preview } = order;
    const { address } = signer;
    const isBuy = preview.side === Side.BUY;
    if (isBuy) this.#changeActiveOrder(address, { state: ActiveOrderState.PLACING_ORDER });
    let placed: PlacedOrder;
    try {
      const isOld = !isYoungerThan(PREVIEW_LIFE_MS, preview.timestamp, correctedNow());
      const isPaidFor = order.depositedAmount !== undefined;
      const present = isBuy && (isPaidFor || isOld) ? await this.#previewAgain(preview, signer) : undefined;
      const due = present && isPaidFor ? await this.#fitToDeposit(preview, present, signer) : preview;
      placed = await this.host.provider.placeOrder({ signer, preview: due });
    } catch (error) {
      // Nothing was sent, and the order is already paid for: it waits for the next unlock.
      if (order.depositedAmount !== undefined && isWalletLockedError(error)) throw error;
      return this.#failOrder(order, address, error);
    }
    if (isBuy) this.#removeActiveOrder(address);
    const { spentAmount, receivedAmount } = placed;
    const amountUsd = isBuy ? spentAmount : receivedAmount;
    this.#reportEnd(order, { amountUsd, status: PredictTradeStatus.SUCCEEDED });
    this.#tellOfFill(address, preview, amountUsd);
    return { status: 'success', spentAmount, receivedAmount };
  }

  #failOrder(order: PendingOrder, address: Hex, error: unknown): PredictOrderResult & { status: 'error' } {
    const { marketId, side } = order.preview;
    const message = toErrorMessage(error) || PREDICT_ERROR_CODES.PLACE_ORDER_FAILED;
    log('PredictController: Order failed', { error: message });
    this.host.reportError(error, 'placeOrder', { marketId, side });
    this.#reportFailure(order, error, message);
    if (side === Side.BUY) {
      this.#changeActiveOrder(address, { state: ActiveOrderState.PREVIEW, error: message, errorStage: 'order' });
      this.#removeLeftOrder(address);
    }
    return { status: 'error', error: message };
  }

  /**
   * Checks the price again after a long wait for the deposit or in an open sheet. At less than half the price the bet
   * is probably lost, and the venue may still sell it until the result is recorded.
   */
  async #previewAgain(seen: OrderPreview, signer: PredictSigner): Promise<OrderPreview | undefined> {
    const { marketId, outcomeId, outcomeTokenId, side, maxAmountSpent: size } = seen;
    const token = { marketId, outcomeId, outcomeTokenId };
    // If the preview fails, the venue will probably refuse the order too.
    const present = await this.host.provider.previewOrder({ ...token, side, size, signer }).catch(() => undefined);
    if (present && present.minAmountReceived > 2 * seen.minAmountReceived) {
      throw new Error(PREDICT_ERROR_CODES.BUY_ORDER_NOT_FULLY_FILLED);
    }
    return present;
  }

  /**
   * The venue's fee changes with the price, and the deposit only covers the fee of the agreed price. If the fee has
   * grown, the stake is the little less that the deposit covers.
   */
  async #fitToDeposit(agreed: OrderPreview, present: OrderPreview, signer: PredictSigner): Promise<OrderPreview> {
    const depositedCents = getBuyPaymentInCents(agreed);
    if (getBuyAllInCostInCents(present) <= depositedCents) return agreed;
    const { marketId, outcomeId, outcomeTokenId, maxAmountSpent, minAmountReceived } = agreed;
    const token = { marketId, outcomeId, outcomeTokenId };
    const availableBalance = depositedCents / 100;
    const most = await this.host.provider.previewMaxBuyOrder({ ...token, availableBalance, signer }).catch(() => null);
    if (!most) return agreed;
    const stake = Math.max(MINIMUM_BET, Math.min(maxAmountSpent, most.maxAmountSpent));
    // The highest price stays the agreed one.
    const shares = (minAmountReceived * stake) / maxAmountSpent;
    const fitted = { maxAmountSpent: stake, minAmountReceived: shares, fees: most.fees };
    return { ...agreed, ...fitted, agreedAmount: maxAmountSpent };
  }

  /** Reports the result of an order that was sent before the app restarted. */
  tellOfLateOrder({ ownerAddress: senderAddress, preview, spentAmount, receivedAmount }: LateOrder): void {
    const { marketId, side } = preview;
    if (receivedAmount > 0) {
      this.#tellOfFill(senderAddress, preview, side === Side.BUY ? spentAmount : receivedAmount);
      return;
    }
    const change = { type: 'order', status: 'failed', senderAddress, marketId, side } as const;
    this.host.messenger.publish('PredictController:transactionStatusChanged', change);
  }

  #tellOfFill(address: Hex, preview: LateOrder['preview'], amountUsd: number): void {
    const { fees, marketId, minAmountReceived, side } = preview;
    // The venue takes its fee from the proceeds of a sale; the preview's fee is that of the whole order.
    const fee = (fees?.marketFee ?? 0) * Math.min(1, amountUsd / minAmountReceived);
    const amount = side === Side.BUY ? amountUsd : Math.max(0, amountUsd - fee);
    this.host.update((state) => {
      setByAddress(state.balances, address, undefined);
      state.lastError = null;
      state.lastUpdateTimestamp = Date.now();
    });
    const change = { type: 'order', status: 'confirmed', senderAddress: address, marketId, side, amount } as const;
    this.host.messenger.publish('PredictController:transactionStatusChanged', change);
  }

  /** Sales, and purchases without an attempt, are reported with a single event. */
  #reportEnd({ attempt, analyticsProperties, preview }: PendingOrder, event: PredictTradeEvent): void {
    const { orderType, sharePrice } = preview;
    if (attempt) this.#attempts.end({ ...this.#attempts.describe(attempt), ...event });
    else this.reports.trackPredictOrderEvent({ analyticsProperties, orderType, sharePrice, ...event });
  }

  #reportFailure(order: PendingOrder, error: unknown, message: string): void {
    const { attempt, depositedAmount } = order;
    const isAfterDeposit = depositedAmount !== undefined;
    if (attempt && !isAfterDeposit && RETRYABLE.includes(message)) {
      this.#attempts.keepForRetry(attempt.attemptId);
      return;
    }
    this.#reportEnd(order, {
      status: isUserCancelledTransactionError(error) ? PredictTradeStatus.CANCELLED : PredictTradeStatus.FAILED,
      failureStage: PredictEventValues.FAILURE_STAGE.ORDER,
      failureReason: message,
    });
  }

  /** Call it when the deposit for an order has arrived. The order waits until the wallet is unlocked. */
  async placePendingOrder(address: string, transactionId: string, depositedAmount?: number): Promise<void> {
    const order = this.#takePendingOrder(address, transactionId);
    if (!order) {
      // The app was restarted in between, so the user has to be told that nothing was bought.
      if (!this.#ownPayments.has(transactionId)) this.#tellOfKeptMoney({ address, amount: depositedAmount });
      return;
    }
    const { preview } = order;
    const pendingOrder = { ...order, depositedAmount: depositedAmount ?? preview.maxAmountSpent };
    const result = await this.#sendOnceUnlocked(pendingOrder, this.accounts.getSigner(address as Hex));
    if (result?.status !== 'error') return;
    this.handlePostDepositOrderFailure({
      activeOrderAddress: address,
      errorMessage: result.error,
      pendingOrder,
      preview,
      marketId: preview.marketId,
    });
  }

  /** Resolves to undefined if the wallet was erased in the meantime. */
  async #sendOnceUnlocked(order: PendingOrder, signer: PredictSigner): Promise<PredictOrderResult | undefined> {
    const { messenger } = this.host;
    const arrivedAt = Date.now();
    for (;;) {
      if (!messenger.call('KeyringController:getState').isUnlocked) {
        await messenger.waitUntil('KeyringController:unlock');
        // The next wallet must not hear of this one's orders.
        if (!this.getActiveOrder(signer.address)) return undefined;
      }
      if (!isYoungerThan(UNLOCK_MS, arrivedAt)) {
        return this.#failOrder(order, signer.address, new Error(PREDICT_ERROR_CODES.WALLET_LOCKED));
      }
      try {
        return await this.#sendOrder(order, signer);
      } catch (error) {
        if (!isWalletLockedError(error)) throw error;
      }
    }
  }

  /** Call it when the deposit for an order has failed: the order is not sent. */
  failPendingPayment(address: string, transactionId: string, errorMessage: string, isCancelled: boolean): void {
    const order = this.#takePendingOrder(address, transactionId);
    if (!this.getActiveOrder(address)) return;
    if (!order) {
      this.host.update(({ activeBuyOrders }) => {
        const active = findByAddress(activeBuyOrders, address);
        if (active?.transactionId === transactionId) delete active.transactionId;
      });
      return;
    }
    this.#changeActiveOrder(address, {
      state: ActiveOrderState.PAY_WITH_ANY_TOKEN,
      error: errorMessage,
      errorStage: 'payment',
    });
    this.#removeLeftOrder(address);
    this.#reportEnd(order, {
      status: isCancelled ? PredictTradeStatus.CANCELLED : PredictTradeStatus.FAILED,
      failureStage: 'payment',
      failureReason: errorMessage,
    });
  }

  #takePendingOrder(address: string, transactionId: string): PendingOrder | undefined {
    const key = address.toLowerCase();
    const order = this.#pendingOrderPreviews.get(key);
    if (order?.transactionId !== transactionId) return undefined;
    this.#pendingOrderPreviews.delete(key);
    return order;
  }

  /** The deposit has arrived and stays in the balance. */
  handlePostDepositOrderFailure({
    activeOrderAddress: address,
    errorMessage,
    pendingOrder,
    preview,
    marketId,
  }: {
    activeOrderAddress: string;
    errorMessage: string;
    pendingOrder: { depositedAmount?: number };
    preview: OrderPreview;
    marketId: string;
  }): void {
    this.host.update((state) => {
      state.lastError = errorMessage;
      state.lastUpdateTimestamp = Date.now();
      const active = findByAddress(state.activeBuyOrders, address);
      if (active) {
        active.state = ActiveOrderState.PREVIEW;
        delete active.error;
        delete active.errorStage;
      }
      state.selectedPaymentToken = null;
    });
    this.host.provider.clearOptimisticPosition(address, preview.outcomeTokenId);
    const amount = pendingOrder.depositedAmount ?? preview.maxAmountSpent;
    this.#tellOfKeptMoney({ address, amount, marketId, errorMessage });
    if (!this.getActiveOrder(address)?.transactionId) return;
    this.#changeActiveOrder(address, { transactionId: undefined });
    // Another account's buy sheet needs no new payment for this one.
    if (!isSameAddress(address, this.accounts.getEvmAccountAddress() ?? '')) return;
    this.initPayWithAnyToken().then((result) => {
      if (result.success) return;
      this.host.reportError(new Error(result.error), 'placeOrder', { operation: 'initPayWithAnyToken' });
    });
  }

  #tellOfKeptMoney({
    address,
    ...rest
  }: { address: string } & Pick<PredictTransactionStatusChange, 'amount' | 'errorMessage' | 'marketId'>): void {
    this.host.messenger.publish('PredictController:transactionStatusChanged', {
      type: 'order',
      status: 'failed',
      senderAddress: address,
      ...rest,
      isPostDepositOrderFailure: true,
    });
  }

  /**
   * Starts the order of a buy sheet, with a payment that waits for its amount. Never rejects. Returns the existing
   * payment if one is waiting.
   */
  initPayWithAnyToken(): Promise<PayWithAnyTokenResult> {
    const key = this.accounts.getEvmAccountAddress() ?? '';
    // A second sheet takes over the order of the first.
    if (key && !this.getActiveOrder(key)) this.#changeActiveOrder(key, { state: ActiveOrderState.PREVIEW });
    const initialising = this.#initialising.get(key) ?? this.#initPayWithAnyToken();
    this.#initialising.set(key, initialising);
    initialising.finally(() => this.#initialising.delete(key));
    return initialising;
  }

  async #initPayWithAnyToken(): Promise<PayWithAnyTokenResult> {
    try {
      const signer = this.accounts.getSigner();
      const { address } = signer;
      // A new payment would take the place of the one that the order in flight waits for.
      if (this.#isInFlight(address)) return { success: false, error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
      const waiting = this.#findWaitingPayment(address);
      if (waiting) return { success: true, response: waiting };
      const { transactions } = await this.host.provider.prepareDeposit({ signer });
      const response = await submitCalls(this.host, {
        from: address,
        transactions: transactions.map((call, index) =>
          index === transactions.length - 1 ? { ...call, type: TransactionType.predictDepositAndOrder } : call,
        ),
      });
      const { transactionId } = response;
      this.#ownPayments.add(transactionId);
      if (!this.getActiveOrder(address)) {
        // The sheet was closed in between, and no other screen shows this request.
        this.host.messenger.call(
          'ApprovalController:rejectRequest',
          transactionId,
          providerErrors.userRejectedRequest(),
        );
        return { success: false, error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
      }
      this.#changeActiveOrder(address, { transactionId });
      return { success: true, response };
    } catch (error) {
      const transactionType = PredictEventValues.TRANSACTION_TYPE.QX_PREDICT_DEPOSIT;
      this.reports.trackFlowSubmissionFailureMetric({ transactionType, error });
      return { success: false, error: toErrorMessage(error) };
    }
  }

  #findWaitingPayment(address: string): StartedTransaction | undefined {
    const payment = this.#findPayment(this.getActiveOrder(address)?.transactionId);
    const isWaiting = payment?.status === TransactionStatus.unapproved && payment.batchId;
    return isWaiting ? { batchId: isWaiting, transactionId: payment.id } : undefined;
  }

  #findPayment(id: string | undefined): TransactionMeta | undefined {
    const search = { searchCriteria: { id } };
    return id ? this.host.messenger.call('TransactionController:getTransactions', search)[0] : undefined;
  }

  clearOrderError(): void {
    this.#changeKnownOrder({ error: undefined, errorStage: undefined });
  }

  clearActiveOrderTransactionId(): void {
    this.#changeKnownOrder({ transactionId: undefined });
  }

  /**
   * Call it when the buy sheet closes, also because another account was selected. An order that was already sent
   * continues.
   */
  clearActiveOrder(address: string | undefined = this.accounts.getEvmAccountAddress()): void {
    if (!address) return;
    if (this.#isInFlight(address)) this.#left.add(address.toLowerCase());
    else this.#removeActiveOrder(address);
  }

  #removeActiveOrder(address: string): void {
    this.host.update(({ activeBuyOrders }) => setByAddress(activeBuyOrders, address, undefined));
  }

  /** With the sheet closed, there is nobody to see the error or to retry. */
  #removeLeftOrder(address: string): void {
    if (this.#left.delete(address.toLowerCase())) this.#removeActiveOrder(address);
  }

  selectPaymentToken(token: { address: string; chainId?: string; symbol: string } | null): void {
    const isBalance = !token || token.address.toLowerCase() === PREDICT_BALANCE_PLACEHOLDER_ADDRESS;
    this.cancelRetryablePredictBuyAttempt('User changed payment method after a retryable order failure');
    const selected = isBalance ? null : { address: token.address, chainId: token.chainId ?? '', symbol: token.symbol };
    this.host.update((state) => {
      state.selectedPaymentToken = selected;
    });
    const address = this.accounts.getEvmAccountAddress();
    const active = address && this.getActiveOrder(address);
    if (!active) return;
    const { PREVIEW, PAY_WITH_ANY_TOKEN } = ActiveOrderState;
    const isChanged = active.state === (isBalance ? PAY_WITH_ANY_TOKEN : PREVIEW);
    this.#changeActiveOrder(address, {
      error: undefined,
      errorStage: undefined,
      ...(isChanged && { state: isBalance ? PREVIEW : PAY_WITH_ANY_TOKEN }),
      paymentTokenAddress: selected?.address,
      paymentTokenSymbol: selected?.symbol,
    });
  }

  getActiveOrder(address: string): ActiveBuyOrder | undefined {
    return findByAddress(this.host.state.activeBuyOrders, address);
  }

  #isInFlight(address: string): boolean {
    return IN_FLIGHT.includes(this.getActiveOrder(address)?.state ?? '');
  }

  #changeKnownOrder(change: Partial<ActiveBuyOrder>): void {
    const address = this.accounts.getEvmAccountAddress();
    if (address && this.getActiveOrder(address)) this.#changeActiveOrder(address, change);
  }

  /** Undefined values remove their entry. A new state without an error clears the last error. */
  #changeActiveOrder(address: string, change: Partial<ActiveBuyOrder>): void {
    const { error: _, errorStage: __, ...rest } = this.getActiveOrder(address) ?? { state: ActiveOrderState.PREVIEW };
    const before = change.state ? rest : this.getActiveOrder(address);
    const changed = Object.entries({ ...rest, ...before, ...change }).filter(([, value]) => value !== undefined);
    this.host.update(({ activeBuyOrders }) =>
      setByAddress(activeBuyOrders, address, Object.fromEntries(changed) as ActiveBuyOrder),
    );
  }
}

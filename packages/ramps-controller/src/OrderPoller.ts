import { HttpError } from '@nembra/controller-host';
import { lastStep } from './getInternalOrderCode';
import { isTerminalOrderStatus, type RampsOrder, RampsOrderStatus } from './orders';
import type { OrderStatusChange } from './types';

const POLLING_INTERVAL_MS = 10_000;
const MAX_BACKOFF_MS = 300_000;
const MAX_ERROR_COUNT = 10;
/** A checkout that the provider does not know after this time was abandoned. */
const CHECKOUT_MS = 86_400_000;
const SURE_AFTER_ERRORS = 3;

type OrderPollState = { lastTimeFetched: number; errorCount: number };

type Orders = {
  list(): readonly RampsOrder[];
  /** Fetches the order again and stores it. */
  refresh(order: { provider: string; code: string; wallet: string }): Promise<RampsOrder>;
  /** Stores the order as an abandoned checkout. */
  expire(order: RampsOrder): RampsOrder;
  tellOfChange(change: OrderStatusChange): void;
};

/** Polls every unfinished order until it ends, each at its own interval. */
export class OrderPoller {
  readonly #orders: Orders;
  /** By provider and order code. */
  readonly #polls = new Map<string, OrderPollState>();
  /** The orders that were unfinished at the last check, with their status. */
  readonly #unfinished = new Map<string, RampsOrderStatus>();
  #timer: ReturnType<typeof setInterval> | undefined;
  #isPassRunning = false;

  constructor(orders: Orders) {
    this.#orders = orders;
  }

  start(): void {
    if (this.#timer !== undefined) return;
    this.#timer = setInterval(() => this.#pass(), POLLING_INTERVAL_MS);
    this.#pass();
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  /** Call this when the orders are removed. */
  forget(): void {
    this.#polls.clear();
    this.#unfinished.clear();
  }

  async #pass(): Promise<void> {
    if (this.#isPassRunning) return;
    this.#isPassRunning = true;
    const now = Date.now();
    const orders = this.#orders.list();
    const due = orders.filter((order) => !isTerminalOrderStatus(order.status) && this.#isDue(order, now));
    await Promise.allSettled([
      ...orders.map(async (order) => this.#watchEnd(order)),
      ...due.map((order) => this.#refresh(order)),
    ]);
    this.#isPassRunning = false;
  }

  /**
   * Reports the end of an order even if another caller fetched it first, such as a payment that waits for its purchase.
   */
  #watchEnd(order: RampsOrder): void {
    const key = keyOf(order);
    const previousStatus = this.#unfinished.get(key);
    if (!isTerminalOrderStatus(order.status)) this.#unfinished.set(key, order.status);
    else if (previousStatus && this.#unfinished.delete(key)) this.#orders.tellOfChange({ order, previousStatus });
  }

  #isDue(order: RampsOrder, now: number): boolean {
    const { pollingSecondsMinimum = 0 } = order;
    const poll = this.#polls.get(keyOf(order));
    if (!poll) return true;
    const { errorCount, lastTimeFetched } = poll;
    const backoffMs = errorCount && Math.min(POLLING_INTERVAL_MS * 2 ** (errorCount - 1), MAX_BACKOFF_MS);
    const elapsedMs = now - lastTimeFetched;
    // A negative time means that the phone's clock was set back.
    return elapsedMs < 0 || elapsedMs >= Math.max(backoffMs, pollingSecondsMinimum * 1000);
  }

  async #refresh(known: RampsOrder): Promise<void> {
    const { provider, providerOrderId: code, walletAddress: wallet, status } = known;
    if (!provider?.id || !code || !wallet) return;
    const key = keyOf(known);
    let order: RampsOrder;
    try {
      order = await this.#orders.refresh({ provider: provider.id, code, wallet });
    } catch (error) {
      const isUnknown = error instanceof HttpError && error.httpStatus === 404;
      const isLeft = status === RampsOrderStatus.Precreated && Date.now() - known.createdAt > CHECKOUT_MS;
      // An expired checkout is never polled again, so a single wrong answer must not expire it.
      const isSure = (this.#polls.get(key)?.errorCount ?? 0) >= SURE_AFTER_ERRORS;
      if (!isUnknown || !isLeft || !isSure) {
        this.#note(key, true);
        return;
      }
      order = this.#orders.expire(known);
    }
    this.#note(key, order.status === RampsOrderStatus.Unknown);
    // The provider has given the order another code, and it is now polled under that one.
    const isRenamed = order.providerOrderId !== code;
    if (isRenamed || isTerminalOrderStatus(order.status)) {
      this.#polls.delete(key);
      this.#unfinished.delete(key);
    }
    if (isRenamed) return;
    if (status && status !== order.status) this.#orders.tellOfChange({ order, previousStatus: status });
  }

  #note(key: string, hasFailed: boolean): void {
    const errorCount = hasFailed ? Math.min((this.#polls.get(key)?.errorCount ?? 0) + 1, MAX_ERROR_COUNT) : 0;
    this.#polls.set(key, { lastTimeFetched: Date.now(), errorCount });
  }
}

const keyOf = ({ provider, providerOrderId }: RampsOrder) => `${lastStep(provider?.id)}/${providerOrderId}`;

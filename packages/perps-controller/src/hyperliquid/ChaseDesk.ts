/*
 * Keeps post-only orders at the best price of their side by cancelling and placing them again on a
 * timer. Starting a chase checks the limit, registers a session and places the first order; each
 * later tick reads the book and replaces the order when the wanted price differs from the resting
 * one. Ticks, cancellation and shutdown share the session object, so code that has waited checks
 * whether the chase was stopped meanwhile. A cancellation that fails leaves the session in the
 * map, so it can be repeated.
 */
import type { Hex } from '@nembra/primitives';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { CHASE_ORDER_CONFIG } from '../constants/perpsConfig';
import type { PerpsOrderParams, PerpsOrderResult } from '../types/records';
import { ensureError, perpsError } from '../utils/errors';
import { generatePerpsId } from '../utils/generatePerpsId';
import { computeChaseQuotePrice } from '../utils/orderCalculations';
import { classifyCancelStatus } from './actionOutcome';
import type { HyperLiquidSession, Trader } from './HyperLiquidSession';
import { mapError } from './mapError';
import type { OrderDesk } from './OrderDesk';
import type { Reports } from './reports';
import { UnknownOutcomeError } from './sendOnce';
import { createClientOrderId, findOrder, submitOrders } from './submitOrders';

/** Attempts to place the order again when the market moved past its price. */
const MAX_ATTEMPTS = 3;

/** The market data that every strategy needs before it starts. */
export type PreparedStrategy = {
  assetId: number;
  szDecimals: number;
  formattedSize: string;
  currentPrice: number;
  builder: { b: Hex; f: number } | undefined;
};

type ChaseSession = {
  trader: Trader;
  prepared: PreparedStrategy;
  symbol: string;
  isBuy: boolean;
  reduceOnly: boolean;
  /**
   * False once the chase is to end. The session may stay in the map after that, until its order is
   * dealt with.
   */
  active: boolean;
  /** The id of the order in the book, or null when there is none. */
  orderId: string | null;
  /** The client id of an order whose answer was lost, so it may be in the book. */
  lostOrder?: Hex;
  restingPrice: string;
  /**
   * The size last placed. After a move it is what was left of the earlier order, not the size
   * first asked for.
   */
  size: string;
  intervalMs: number;
  endsAt: number;
  repricingsLeft: number;
  timer?: ReturnType<typeof setTimeout>;
  pendingReplacement?: Promise<void>;
};

type BookLevel = { px: string; sz: string };

type Options = {
  session: HyperLiquidSession;
  orders: OrderDesk;
  reports: Reports;
};

/**
 * Orders that follow the best price of their side until they are filled. The app itself moves them, so a chase does not
 * outlive it: the order is cancelled at the end, and after a restart it is a plain limit order.
 */
export class ChaseDesk {
  readonly #options: Options;
  readonly #reports: Reports;
  readonly #chaseSessions = new Map<string, ChaseSession>();
  #pendingChaseStarts = 0;

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
  }

  async startChaseSession(
    trader: Trader,
    params: PerpsOrderParams,
    prepare: () => Promise<PreparedStrategy>,
  ): Promise<PerpsOrderResult> {
    const running = [...this.#chaseSessions.values()].filter(({ active }) => active).length;
    // Starts still in prepare have no session yet, so they are counted separately. The counter
    // rises before the first await, which keeps simultaneous calls from passing the limit
    // together.
    if (running + this.#pendingChaseStarts >= CHASE_ORDER_CONFIG.MaxActiveSessions) {
      throw perpsError(PERPS_ERROR_CODES.ORDER_CHASE_LIMIT_REACHED);
    }
    this.#pendingChaseStarts++;
    try {
      return await this.#start(trader, params, await prepare());
    } finally {
      this.#pendingChaseStarts--;
    }
  }

  async #start(trader: Trader, params: PerpsOrderParams, prepared: PreparedStrategy): Promise<PerpsOrderResult> {
    const { symbol, isBuy, reduceOnly = false } = params;
    const { formattedSize, assetId, currentPrice } = prepared;
    const id = generatePerpsId('chase');
    const session: ChaseSession = {
      trader,
      prepared,
      symbol,
      isBuy,
      reduceOnly,
      active: true,
      orderId: null,
      restingPrice: '',
      size: formattedSize,
      intervalMs: params.chaseIntervalMs ?? CHASE_ORDER_CONFIG.DefaultIntervalMs,
      endsAt: Date.now() + (params.chaseMaxDurationMs ?? CHASE_ORDER_CONFIG.DefaultMaxDurationMs),
      repricingsLeft: params.chaseMaxRepricings ?? CHASE_ORDER_CONFIG.DefaultMaxRepricings,
    };
    // Registered before the order is placed, so that endAll can stop a chase that is still
    // starting.
    this.#chaseSessions.set(id, session);
    try {
      const order = { ...params, assetId, orderPrice: currentPrice, positionSize: Number(formattedSize) };
      await this.#options.orders.submitOrderWithRollback(trader, order, async () => {
        await this.#restChaseOrder(session);
        return { result: undefined, isResting: true };
      });
    } catch (error) {
      this.#chaseSessions.delete(id);
      throw error;
    }
    // Stopped while its first order was being placed. The order is taken back with the trader that
    // placed it, and the caller gets an error instead of an id.
    if (!session.active) {
      await this.#retractOrphanedChaseOrder(session);
      this.#chaseSessions.delete(id);
      throw perpsError(PERPS_ERROR_CODES.ACCOUNT_CHANGED);
    }
    this.#scheduleChaseTick(id);
    // The chase's own id, which stays valid when the order in the book is replaced.
    // cancelChaseOrder expects this one.
    return { success: true, orderId: id, submittedSize: formattedSize };
  }

  async cancelChaseOrder(id: string): Promise<void> {
    const session = this.#chaseSessions.get(id);
    if (!session) throw perpsError(PERPS_ERROR_CODES.ORDER_STRATEGY_HANDLE_UNKNOWN);
    this.#stopChaseSession(session);
    // A move in progress may still place an order. Waiting for it settles orderId before the
    // cancellation, and its failure does not matter here.
    await session.pendingReplacement?.catch(() => {});
    await this.#findLostOrder(session);
    // An order that is already gone counts as success. After a refusal the session is kept, so
    // calling again can try once more.
    if (session.orderId !== null && (await this.#cancelChaseChild(session)) === 'refused') {
      this.#reports.log('Chase cancel left its order resting', { id, orderId: session.orderId });
      throw perpsError(PERPS_ERROR_CODES.ORDER_STRATEGY_CANCEL_INCOMPLETE);
    }
    this.#chaseSessions.delete(id);
  }

  /** Ends all chases and cancels their orders, which nothing would move any more. Never rejects. */
  async endAll(): Promise<void> {
    const ids = [...this.#chaseSessions.keys()];
    for (const session of this.#chaseSessions.values()) this.#stopChaseSession(session);
    await Promise.all(ids.map((id) => this.#end(id)));
  }

  async #end(id: string): Promise<void> {
    await this.cancelChaseOrder(id).catch((error) => {
      const text = 'Could not retract abandoned chase order';
      this.#reports.log(text, { id, error: ensureError(error).message });
    });
  }

  #stopChaseSession(session: ChaseSession): void {
    session.active = false;
    clearTimeout(session.timer);
  }

  #scheduleChaseTick(id: string): void {
    const session = this.#chaseSessions.get(id);
    if (!session?.active) return;
    // The next timer is set only after the step ends, so steps of a chase do not overlap. With an
    // interval of 1000 ms and a step of 300 ms, steps begin 1300 ms apart.
    session.timer = setTimeout(() => {
      this.#runChaseTick(id, session).catch((error) => {
        this.#reports.log('Chase tick failed', { id, error: ensureError(error).message });
        this.#recoverFailedChaseTick(id);
      });
    }, session.intervalMs);
  }

  /** Continues after a failed step while the order may still be in the book. */
  #recoverFailedChaseTick(id: string): void {
    const session = this.#chaseSessions.get(id);
    if (!session?.active) return;
    if (session.orderId !== null || session.lostOrder) {
      this.#scheduleChaseTick(id);
      return;
    }
    // Reached, for example, when the old order was cancelled but the new one was refused, so there
    // is no order left to follow.
    session.active = false;
    this.#chaseSessions.delete(id);
    this.#reports.log('Chase ended with nothing resting', { id });
  }

  async #runChaseTick(id: string, session: ChaseSession): Promise<void> {
    const isOver = Date.now() >= session.endsAt || session.repricingsLeft <= 0;
    if (isOver || !this.#options.session.isCurrent(session.trader)) {
      this.#stopChaseSession(session);
      await this.#end(id);
      return;
    }
    await this.#findLostOrder(session);
    const quote = session.orderId === null ? 'gone' : await this.#getChaseQuotePrice(session);
    // Stopped during the requests above. Whoever stopped it handles the order and the session.
    if (!session.active) return;
    if (quote === 'gone') {
      this.#stopChaseSession(session);
      this.#chaseSessions.delete(id);
      return;
    }
    // Compared as numbers, so '100.0' and '100' do not cost a repricing or the place in the queue.
    if (Number(quote) !== Number(session.restingPrice)) {
      session.repricingsLeft--;
      session.pendingReplacement = this.#replace(session).finally(() => {
        session.pendingReplacement = undefined;
      });
      await session.pendingReplacement;
      if (session.orderId === null && session.active) {
        this.#stopChaseSession(session);
        this.#chaseSessions.delete(id);
      }
    }
    this.#scheduleChaseTick(id);
  }

  /** Moves the order to the new price. Afterwards there may be none, if it was filled or cancelled elsewhere. */
  async #replace(session: ChaseSession): Promise<void> {
    const { orderId, trader } = session;
    if (orderId === null) return;
    const outcome = await this.#cancelChaseChild(session);
    if (outcome === 'refused') throw new Error('The chase order could not be moved');
    // The order was cancelled elsewhere, so it must not be placed again.
    if (outcome === 'gone') return;
    // Read after the cancellation, because the order could fill until then. If 4 of 10 were
    // filled, only the remaining 6 are placed again. The captured orderId is needed, since the
    // cancellation has cleared the one in the session.
    const answer = await trader.info.orderStatus({ user: trader.user, oid: Number(orderId) });
    const remainder = answer.status === 'order' ? answer.order.order.sz : '0';
    if (!(Number(remainder) > 0) || !session.active) return;
    session.size = remainder;
    await this.#restChaseOrder(session);
    // Stopped during the placing, so the new order is withdrawn at once. If that is refused,
    // orderId stays set and the waiting cancellation tries again.
    if (!session.active) await this.#retractOrphanedChaseOrder(session);
  }

  /** Places the order as post-only: it waits in the book and never trades at once. */
  async #restChaseOrder(session: ChaseSession): Promise<void> {
    const { trader, prepared, isBuy, reduceOnly, size } = session;
    const { assetId, builder } = prepared;
    for (let attempt = 1; ; attempt++) {
      // The session has no order at this point, so the quote cannot be 'gone'. The book is read
      // again for each attempt, since the market has moved past the last price.
      const price = await this.#getChaseQuotePrice(session);
      const c = createClientOrderId();
      const t = { limit: { tif: 'Alo' as const } };
      const orders = [{ a: assetId, b: isBuy, p: price, s: size, r: reduceOnly, t, c }];
      const [outcome] = await submitOrders({ trader, orders, grouping: 'na', builder }).catch((error) => {
        // The order may have been accepted, so it is not sent again: that could double it. The
        // client id is kept so that #findLostOrder can look it up in the next step.
        if (error instanceof UnknownOutcomeError) Object.assign(session, { lostOrder: c, restingPrice: price });
        throw error;
      });
      if (outcome?.orderId !== undefined && outcome.error === undefined) {
        Object.assign(session, { orderId: outcome.orderId, restingPrice: price });
        return;
      }
      const refusal = outcome?.error ?? `Chase order rejected: ${JSON.stringify(outcome)}`;
      // Only a post-only refusal is worth a new price. Two of them lead to a third attempt; a
      // third one, or any other reason, is thrown.
      if (attempt === MAX_ATTEMPTS || !/immediately matched/.test(refusal)) throw new Error(refusal);
    }
  }

  async #findLostOrder(session: ChaseSession): Promise<void> {
    if (!session.lostOrder) return;
    const found = await findOrder(session.trader, session.lostOrder);
    // Cleared after the lookup, so a failed request keeps the client id for another try.
    session.lostOrder = undefined;
    session.orderId = (found?.isResting && found.orderId) || null;
  }

  async #retractOrphanedChaseOrder(session: ChaseSession): Promise<void> {
    if (session.orderId === null) return;
    const outcome = await this.#cancelChaseChild(session).catch(() => 'refused' as const);
    this.#reports.log('Retracted abandoned chase order', { outcome });
  }

  /** Signs with the account that placed the order, even if another one is selected now. */
  async #cancelChaseChild(session: ChaseSession): Promise<ReturnType<typeof classifyCancelStatus>> {
    const { trader, symbol, orderId } = session;
    if (orderId === null) return 'gone';
    const [refusal] = await this.#options.orders.cancelAll(trader, [{ orderId, symbol }], trader.rollback);
    const outcome = classifyCancelStatus(refusal);
    if (outcome !== 'refused') session.orderId = null;
    return outcome;
  }

  async #getChaseQuotePrice(session: ChaseSession): Promise<string> {
    const { trader, symbol, isBuy, prepared, orderId } = session;
    const book = await trader.info.l2Book({ coin: symbol });
    const [bids = [], asks = []] = book?.levels ?? [];
    const own = await this.#resolveOwnRestingSizes({ trader, symbol, isBuy, orderId, ownSide: isBuy ? bids : asks });
    if (own === 'gone') return 'gone';
    const none = new Map<number, number>();
    const bestBid = readBestExternalPrice(bids, isBuy ? own : none);
    const bestAsk = readBestExternalPrice(asks, isBuy ? none : own);
    if (!bestBid || !bestAsk) throw perpsError(PERPS_ERROR_CODES.ORDER_CHASE_TOUCH_UNAVAILABLE);
    return computeChaseQuotePrice({ bestBid, bestAsk, isBuy, szDecimals: prepared.szDecimals });
  }

  /**
   * The sizes of this app's own chase orders, by price. Without subtracting them, two chases would outbid each other.
   */
  async #resolveOwnRestingSizes({
    trader,
    symbol,
    isBuy,
    orderId,
    ownSide,
  }: Pick<ChaseSession, 'trader' | 'symbol' | 'isBuy' | 'orderId'> & { ownSide: readonly BookLevel[] }): Promise<
    Map<number, number> | 'gone'
  > {
    const sizes = new Map<number, number>();
    const add = (price: number, size: number) => sizes.set(price, Math.max(0, (sizes.get(price) ?? 0) + size));
    const own = [...this.#chaseSessions.values()].filter(
      (session) => session.orderId !== null && session.symbol === symbol && session.isBuy === isBuy,
    );
    for (const { restingPrice, size } of own) add(Number(restingPrice), Number(size));
    const inBook = new Map(ownSide.map(({ px, sz }) => [Number(px), Number(sz)]));
    // At these prices there may be no other orders, or our own may be partly filled.
    const doubtful = own.filter(({ restingPrice }) => {
      const price = Number(restingPrice);
      // Saves requests: with 5 of ours and 8 in the book at a price, others hold at least 3, and
      // the level counts either way. With 5 or less in the book, the real remainders are needed.
      return !((inBook.get(price) ?? 0) > (sizes.get(price) ?? 0));
    });
    for (const session of doubtful) {
      try {
        const remainder = await this.#readOrderRemainder(trader, session.orderId);
        // Ends the chase that asked, as its order is no longer open. Another chase's order that is
        // gone merely counts as zero.
        if (remainder === undefined && session.orderId === orderId) return 'gone';
        // Replaces the assumed full size: 5 placed and 2 left gives 5 + (2 - 5) = 2.
        add(Number(session.restingPrice), (remainder ?? 0) - Number(session.size));
      } catch (error) {
        this.#reports.log('Chase own-size lookup failed', { error: mapError(error).message });
      }
    }
    return sizes;
  }

  /** Undefined for an order that is no longer open. The exchange also returns cancelled ones. */
  async #readOrderRemainder(
    { info, user }: { info: Trader['info']; user: Hex },
    orderId: string | null,
  ): Promise<number | undefined> {
    const answer = await info.orderStatus({ user, oid: Number(orderId) });
    if (answer.status !== 'order' || answer.order.status !== 'open') return undefined;
    // A remainder of zero also becomes undefined, so the order is treated as no longer open.
    return Number(answer.order.order.sz) || undefined;
  }
}

/** The best price with an order that is not ours. */
function readBestExternalPrice(side: readonly BookLevel[], own: ReadonlyMap<number, number>): number | undefined {
  // The side must be sorted best first. With bids of 5 at 101 that are ours and 2 at 100 from
  // others, the result is 100. The tolerance absorbs rounding: 0.1 + 0.2 - 0.3 leaves about
  // 5.6e-17, which is not an order.
  const level = side.find(({ px, sz }) => Number(sz) - (own.get(Number(px)) ?? 0) > 1e-9);
  return level && Number(level.px);
}

/*
 * Sells positions for payments that are split into legs. A quote fixes the token amount of each
 * leg, `create` copies the legs into an order, and `attach` ties a chain transfer to one of them.
 * `step` is meant to be called repeatedly: it settles the attached transfers one at a time, and
 * once all legs are paid it marks the order as funded, then opens the position and completes the
 * order. Cancelling, expiry and `refund` are the ways off this path. Quotes and orders live in
 * memory and are changed in place.
 */
import {
  VornPaymentLegStatus as LegStatus,
  VornOrderStatus as Status,
  type VornOrder,
  type VornPaymentLeg,
  VornPaymentStatus,
} from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { keccak256, toHex } from 'viem/utils';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { PAYMENT_QUOTE_VERSION, PAYMENT_SPLIT_BPS, paymentAssets } from '../paymentAssets';
import { Refusal } from '../refusal';
import type { Payments, Transfer } from './Payments';
import type { Positions } from './Positions';
import { type Own, Records } from './Records';
import { MIN_ORDER_USDT, PAYMENT_WINDOW_MS, QUOTE_LIFE_MS, RATE_VERSION, toVorn } from './terms';

type Quote = Own & { amountUsdt: string; vornAmount: string; expiresAt: number; legs: VornPaymentLeg[] } & {
  isInUsdtAlone: boolean;
  /**
   * Stays unset until the quote is cancelled; an order drops this field and has a required status
   * of its own.
   */
  status?: string;
  isUsed?: boolean;
};
type Order = Omit<Quote, 'status'> & {
  quoteId: string;
  requestId: string;
  status: string;
  createdAt: number;
  updatedAt: number;
};

/** Orders for positions in VORN. Each leg of an order is paid with its own transfer. */
export class Orders {
  readonly #quotes = new Records<Quote>();
  readonly #orders = new Records<Order>();

  constructor(
    readonly now: () => number,
    readonly payments: Payments,
    readonly positions: Positions,
  ) {}

  quote(wallet: Hex, { amountUsdt, paymentMode }: Record<string, unknown>, isInUsdtAlone: boolean) {
    // The amount is in raw units. The pattern keeps out signs, decimal points and more than 30
    // digits before `BigInt` parses the text.
    if (typeof amountUsdt !== 'string' || !/^\d{1,30}$/.test(amountUsdt)) throw new Refusal(400, 'INVALID_AMOUNT');
    if (BigInt(amountUsdt) < BigInt(MIN_ORDER_USDT)) throw new Refusal(400, 'ORDER_AMOUNT_BELOW_MINIMUM');
    const legs = isInUsdtAlone ? [toUsdtLeg(amountUsdt)] : toLegs(BigInt(amountUsdt), paymentMode ?? 'WLD_ZELK');
    const expiresAt = this.now() + QUOTE_LIFE_MS;
    const vornAmount = String(toVorn(BigInt(amountUsdt)));
    return this.#describe(this.#quotes.add({ wallet, amountUsdt, vornAmount, expiresAt, legs, isInUsdtAlone }));
  }

  cancelQuote(wallet: Hex, id?: string) {
    const quote = this.#quotes.get(wallet, id);
    // `create` refuses a quote that has any status, so this is enough to block it. An order
    // already made from the quote isn't affected.
    quote.status = Status.Cancelled;
    return { ...this.#describe(quote), status: quote.status };
  }

  async create(wallet: Hex, body: Record<string, unknown>) {
    // The whole body identifies the request. The quote is checked inside the callback, so a
    // repeated request returns its order even though the quote is used by then.
    const order = await this.#orders.make(wallet, body, () => {
      const quote = this.#quotes.get(wallet, String(body.quoteId));
      if (quote.isUsed || quote.status) throw new Refusal(409, 'QUOTE_USED');
      if (quote.expiresAt < this.now()) throw new Refusal(409, 'QUOTE_EXPIRED');
      // No `await` stands between the check above and this line, so two requests can't both take
      // the quote.
      quote.isUsed = true;
      const { id: quoteId, amountUsdt, vornAmount, isInUsdtAlone } = quote;
      // The legs are copied because `attach` and `step` write to them, which would otherwise
      // change the quote as well.
      const legs = quote.legs.map((leg) => ({ ...leg, status: LegStatus.WaitingPayment }));
      const now = this.now();
      // The time to pay is counted from the creation of the order, not from the quote's expiry.
      const times = { createdAt: now, updatedAt: now, expiresAt: now + PAYMENT_WINDOW_MS };
      const terms = { wallet, amountUsdt, vornAmount, isInUsdtAlone, legs };
      const requestId = String(body.requestId);
      return this.#orders.add({ ...terms, ...times, quoteId, requestId, status: Status.WaitingPayment });
    });
    return this.describe(order);
  }

  /** Records a completed order of the past, without chain transactions. */
  recordPast(wallet: Hex, amountUsdt: bigint, time: number): void {
    // The hash is derived from the wallet, time and asset, so the same past order gets the same
    // hashes again and its two legs get different ones.
    const txHashOf = (assetId: string) => keccak256(toHex(`past order ${wallet} ${time} ${assetId}`));
    const legs = toLegs(amountUsdt, 'WLD_ZELK').map((leg) => {
      return { ...leg, status: LegStatus.Paid, txHash: txHashOf(leg.assetId), logIndex: 0 };
    });
    const times = { createdAt: time, updatedAt: time, expiresAt: time + PAYMENT_WINDOW_MS };
    const ids = { quoteId: `past-${time}`, requestId: `past-${time}` };
    const amounts = { amountUsdt: String(amountUsdt), vornAmount: String(toVorn(amountUsdt)) };
    const fields = { wallet, ...amounts, isInUsdtAlone: false, legs, ...times, ...ids, status: Status.Completed };
    // The position is opened here because `step` does nothing for an order that is already
    // completed. The order's `updatedAt`, here the past time, becomes the creation time of the
    // position.
    this.positions.open(this.#orders.add(fields));
  }

  /** The total purchases of each wallet, in raw USDT. */
  volumes(): Map<Hex, bigint> {
    const volumes = new Map<Hex, bigint>();
    for (const { wallet, amountUsdt, status } of this.all) {
      // Orders that are waiting, cancelled, expired or refunded don't count. A wallet without a
      // completed order has no entry.
      if (status === Status.Completed) volumes.set(wallet, (volumes.get(wallet) ?? 0n) + BigInt(amountUsdt));
    }
    return volumes;
  }

  get = (wallet: Hex, id?: string) => this.#orders.get(wallet, id);
  find = (id: string) => this.#orders.find(id);
  get all() {
    return this.#orders.all;
  }

  list(wallet: Hex, { limit = '50', cursor }: Record<string, string>) {
    const all = this.#orders.listOf(wallet);
    // The cursor is the id of the last order on the previous page, so the next page starts right
    // after it. For an unknown cursor `findIndex` gives -1, which becomes 0 and so the first page.
    const start = cursor ? all.findIndex(({ id }) => id === cursor) + 1 : 0;
    const page = all.slice(start, start + Number(limit));
    // With 120 orders and a limit of 50, the third page starts at 100 and holds 20. As 100 + 20
    // isn't less than 120, no cursor follows.
    const hasMore = start + page.length < all.length;
    return { data: page.map((order) => this.describe(order)), hasMore, nextCursor: hasMore ? page.at(-1)!.id : null };
  }

  cancel(wallet: Hex, id?: string) {
    const order = this.get(wallet, id);
    // An order in another state is returned unchanged, so cancelling twice does no harm.
    if (order.status === Status.WaitingPayment) {
      // A transfer that is attached but not yet confirmed also blocks the cancellation. One that
      // failed its check doesn't, since `step` has removed its hash.
      if (order.legs.some(({ txHash }) => txHash)) throw new Refusal(409, 'ORDER_HAS_PAYMENT');
      this.#move(order, Status.Cancelled);
    }
    return order;
  }

  /** Assigns a payment to an order. A late payment is accepted too, so that it can be refunded. */
  async attach(wallet: Hex, id: string | undefined, { txHash, logIndex, legId }: Record<string, unknown>) {
    const order = this.get(wallet, id);
    // The default fits an order paid in USDT alone, whose single leg has this id.
    const wanted = String(legId ?? 'USDT').toUpperCase();
    const leg = order.legs.find(({ assetId }) => assetId === wanted);
    if (!leg) throw new Refusal(422, 'UNKNOWN_PAYMENT_LEG');
    const transfer = { txHash, logIndex } as Transfer;
    // Sending the same transfer again changes nothing, whatever state the leg is in. Hashes are
    // compared without regard to case.
    if (leg.txHash?.toLowerCase() === String(txHash).toLowerCase() && leg.logIndex === logIndex) return order;
    if (leg.status !== LegStatus.WaitingPayment) throw new Refusal(409, 'PAYMENT_LEG_ALREADY_PAID');
    // This throws before the leg is changed if the transfer serves another purpose or doesn't
    // match. A transfer that isn't mined yet passes, which is why the leg is only confirming until
    // `step` checks it again.
    await this.payments.take(transfer, toPayment(order, leg), `order ${order.id} ${leg.assetId}`);
    Object.assign(leg, transfer, { status: LegStatus.Confirming });
    order.updatedAt = this.now();
    return order;
  }

  /** Takes the order's next possible step. Returns false when there is none. */
  async step(order: Order): Promise<boolean> {
    // Legs are checked whatever the status of the order, so a late payment to an expired or
    // cancelled order still becomes paid and `refund` can return it.
    for (const leg of order.legs.filter(({ status }) => status === LegStatus.Confirming)) {
      const isPaid = await this.payments.check(leg as Transfer, toPayment(order, leg));
      // Not mined yet: another leg may still be able to move.
      if (isPaid === undefined) continue;
      // A mined transfer that doesn't match is detached, and the leg waits for payment again, so
      // that another transfer can be attached.
      if (isPaid) leg.status = LegStatus.Paid;
      else Object.assign(leg, { txHash: undefined, logIndex: undefined, status: LegStatus.WaitingPayment });
      order.updatedAt = this.now();
      return true;
    }
    if (order.status === Status.WaitingPayment) {
      if (order.legs.every(({ status }) => status === LegStatus.Paid)) return this.#move(order, Status.PowerFunded);
      // A leg that is still confirming holds off the expiry, since its payment may yet complete
      // the order.
      const isLate = order.expiresAt < this.now() && !order.legs.some(({ status }) => status === LegStatus.Confirming);
      return isLate && this.#move(order, Status.Expired);
    }
    if (order.status !== Status.PowerFunded) return false;
    // Opening and completing happen without an `await` in between, so the next step finds the
    // order completed and doesn't open a second position.
    this.positions.open(order);
    return this.#move(order, Status.Completed);
  }

  expire(order: Order) {
    // `step` compares with a strict "less than", so the deadline has to lie before the present
    // moment. The status changes only at the next step.
    order.expiresAt = this.now() - 1;
  }

  /** Refunds the payments of an order that failed. */
  async refund(order: Order): Promise<void> {
    // The value of these orders goes into a position, or already has, so their payments are kept.
    if (order.status === Status.Completed || order.status === Status.PowerFunded) {
      throw new Refusal(409, 'ORDER_IS_FUNDED');
    }
    for (const leg of order.legs.filter(({ status }) => status === LegStatus.Paid)) {
      // The purpose names the order and the leg, so repeating a refund doesn't send the same leg
      // twice. `payBack` sends the tokens to the payment's sender.
      await this.payments.payBack(`refund of order ${order.id} ${leg.assetId}`, toPayment(order, leg));
      leg.status = LegStatus.Refunded;
    }
    this.#move(order, Status.Refunded);
  }

  describe(order: Order): VornOrder {
    const { requestId, status, legs, isInUsdtAlone } = order;
    const [{ txHash, logIndex }] = legs as [VornPaymentLeg];
    const paid = legs.filter((leg) => leg.status === LegStatus.Paid).length;
    // With one of two legs paid this is partial. The field is left out below while no leg is paid.
    const paymentStatus = paid === legs.length ? VornPaymentStatus.Complete : VornPaymentStatus.Partial;
    // `#describe` puts the record's own id into `quoteId`, which is right for a quote only. The
    // spread must come first, so that the order's real `quoteId` replaces it.
    return {
      ...this.#describe(order),
      quoteId: order.quoteId,
      id: order.id,
      requestId,
      status,
      ...(paid > 0 && { paymentStatus }),
      ...(isInUsdtAlone && { paymentTxHash: txHash, paymentLogIndex: logIndex }),
      createdAt: toTime(order.createdAt),
      updatedAt: toTime(order.updatedAt),
    };
  }

  #describe({ id, wallet, amountUsdt, vornAmount, expiresAt, legs, isInUsdtAlone }: Quote | Order) {
    const [{ tokenAddress, collectionAddress }] = legs as [VornPaymentLeg];
    const split = { paymentLegs: legs, splitBps: PAYMENT_SPLIT_BPS, quoteVersion: PAYMENT_QUOTE_VERSION };
    return {
      quoteId: id,
      wallet,
      amountUsdt,
      vornAmount,
      rateVersion: RATE_VERSION,
      chainId: VORN_CHAIN_ID,
      usdtToken: tokenAddress,
      receivingAddress: collectionAddress,
      expiresAt: toTime(expiresAt),
      powerUsdtRaw: amountUsdt,
      // An order paid in USDT only has no legs: its own fields describe the payment.
      ...((isInUsdtAlone ? {} : split) as typeof split),
    };
  }

  /**
   * Returns true so that `step` can report the change by returning this call.
   */
  #move(order: Order, status: string): true {
    Object.assign(order, { status, updatedAt: this.now() });
    return true;
  }
}

export const toTime = (ms: number) => new Date(ms).toISOString();

/**
 * What the chain must show for a leg. `attach`, `step` and `refund` all use it, so the amount
 * refunded is the amount that was checked.
 */
const toPayment = ({ wallet }: Order, { tokenAddress, collectionAddress, amountRaw }: VornPaymentLeg) => ({
  token: tokenAddress,
  from: wallet,
  to: collectionAddress,
  amount: amountRaw,
});

function toLegs(amountUsdt: bigint, mode: unknown): VornPaymentLeg[] {
  // The mode names two asset ids, so "WLD_ZELK" gives WLD for the first leg and ZELK for the
  // second.
  const [first, second] = String(mode).split('_');
  // The share is in ten-thousandths and is rounded down. If it were 3000, an amount of 1000001
  // would give 300000 here.
  const wld = (amountUsdt * BigInt(PAYMENT_SPLIT_BPS)) / 10_000n;
  const [one, other] = [paymentAssets.find(({ id }) => id === first), paymentAssets.find(({ id }) => id === second)];
  // WLD must come first, and the second asset must be a known one other than WLD.
  if (one?.id !== 'WLD' || !other || other === one) throw new Refusal(422, 'PAYMENT_MODE_UNAVAILABLE');
  // The second leg takes the difference instead of a share of its own, so the two values add up to
  // the whole amount: 300000 and 700001 in the example above.
  return [toLeg(one, wld), toLeg(other, amountUsdt - wld)];
}

function toLeg({ id, token, price, collectionAddress }: (typeof paymentAssets)[number], value: bigint): VornPaymentLeg {
  // Adding `price - 1n` rounds the division up, so a leg is not worth less than its value. With
  // value 10, price 3 and no decimals, (10 + 2) / 3 gives 4 units, where plain division would give
  // 3.
  const amount = (value * 10n ** BigInt(token.decimals) + price - 1n) / price;
  return {
    assetId: id,
    symbol: token.symbol,
    tokenAddress: token.address,
    decimals: token.decimals,
    amountRaw: String(amount),
    valueUsdtRaw: String(value),
    priceUsdtRaw: String(price),
    priceSource: 'local',
    collectionAddress,
  };
}

function toUsdtLeg(amount: string): VornPaymentLeg {
  const { address, symbol, decimals } = vornTokens.usdt;
  // The order's value is itself in raw USDT, so it needs no price or conversion.
  const amounts = { amountRaw: amount, valueUsdtRaw: amount };
  const collectionAddress = vornPlaces.collector;
  return { assetId: 'USDT', symbol, tokenAddress: address, decimals, ...amounts, collectionAddress };
}

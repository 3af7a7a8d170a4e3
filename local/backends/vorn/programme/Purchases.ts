/*
 * Sells VORN to a wallet for one USDT transfer. `create` fixes both amounts and a deadline,
 * `attach` ties a transfer to the purchase, and repeated calls of `step` confirm it and deliver
 * the VORN from the treasury. A payment that arrives after cancellation or expiry is sent back
 * instead. Purchases are held in memory, and their status together with the attached payment
 * decides what `step` does next.
 */
import { VornPurchaseStatus as Status, type VornWalletPurchase } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { Refusal } from '../refusal';
import type { Payments, Transfer } from './Payments';
import { type Own, Records } from './Records';
import { PAYMENT_WINDOW_MS, toVorn } from './terms';

type Purchase = Own & {
  requestId: string;
  paymentAmount: string;
  vornAmount: string;
  status: string;
  /**
   * Present from `attach` on, and removed again if the mined transfer doesn't match.
   */
  payment?: Transfer;
  deliveryTxHash?: Hex;
  createdAt: number;
  expiresAt: number;
};

const { usdt, vorn } = vornTokens;

/** Purchases of VORN for a plain transfer of USDT. */
export class Purchases {
  readonly #purchases = new Records<Purchase>();

  constructor(
    readonly now: () => number,
    readonly payments: Payments,
  ) {}

  create(wallet: Hex, body: Record<string, unknown>): Promise<Purchase> {
    // The whole body identifies the request, so the same `requestId` with another amount is
    // refused.
    return this.#purchases.make(wallet, body, () => {
      const { paymentAmount, requestId } = body as Record<string, string>;
      // Allows 1 to 30 digits without a leading zero, which also rules out an amount of 0.
      if (!/^[1-9]\d{0,29}$/.test(String(paymentAmount))) throw new Refusal(400, 'INVALID_AMOUNT');
      const amounts = { paymentAmount: paymentAmount!, vornAmount: String(toVorn(BigInt(paymentAmount!))) };
      const now = this.now();
      const times = { createdAt: now, expiresAt: now + PAYMENT_WINDOW_MS };
      return this.#purchases.add({
        wallet,
        requestId: requestId!,
        ...amounts,
        status: Status.WaitingPayment,
        ...times,
      });
    });
  }

  get = (wallet: Hex, id?: string) => this.#purchases.get(wallet, id);
  find = (id: string) => this.#purchases.find(id);
  get all() {
    return this.#purchases.all;
  }

  cancel(wallet: Hex, id?: string) {
    const purchase = this.get(wallet, id);
    // This also holds while the transfer is unconfirmed, since the money may already be on its
    // way.
    if (purchase.payment) throw new Refusal(409, 'PURCHASE_HAS_PAYMENT');
    // A purchase that is already cancelled or expired is returned as it is.
    if (purchase.status === Status.WaitingPayment) purchase.status = Status.Cancelled;
    return purchase;
  }

  /** Assigns a payment to a purchase. A late payment is accepted too, so that it can be refunded. */
  async attach(wallet: Hex, id: string | undefined, { txHash, logIndex }: Record<string, unknown>) {
    const purchase = this.get(wallet, id);
    const { payment } = purchase;
    // Attaching the same transfer again returns the purchase unchanged, so a client can repeat the
    // call.
    if (payment?.txHash.toLowerCase() === String(txHash).toLowerCase() && payment.logIndex === logIndex)
      return purchase;
    if (payment) throw new Refusal(409, 'PURCHASE_ALREADY_PAID');
    const transfer = { txHash, logIndex } as Transfer;
    // A transfer that isn't mined yet is accepted here, and `step` checks it again. If this
    // throws, the purchase keeps its state.
    await this.payments.take(transfer, toPayment(purchase), `purchase ${purchase.id}`);
    purchase.payment = transfer;
    // The status is read after the wait, as the purchase may have been cancelled or have expired
    // meanwhile. It then keeps that status, which makes `step` refund the payment.
    if (purchase.status === Status.WaitingPayment) purchase.status = Status.Confirming;
    return purchase;
  }

  async step(purchase: Purchase): Promise<boolean> {
    const { id, status, payment, vornAmount: amount, wallet: to } = purchase;
    if (!payment) {
      // Without a payment, expiry is the only possible change, and it needs a moment strictly
      // after the deadline.
      if (status !== Status.WaitingPayment || purchase.expiresAt >= this.now()) return false;
      purchase.status = Status.Expired;
      return true;
    }
    if (status === Status.Complete || status === Status.Refunded) return false;
    const isPaid = await this.payments.check(payment, toPayment(purchase));
    // Only false means a mismatch. Undefined means the transfer isn't mined yet and must not
    // detach it.
    if (isPaid === false) {
      // A confirming purchase can be paid again with another transfer. An expired or cancelled one
      // stays closed.
      const next = status === Status.Confirming ? Status.WaitingPayment : status;
      Object.assign(purchase, { payment: undefined, status: next });
      return true;
    }
    if (!isPaid) return false;
    // The payment is valid, but the purchase was closed before it was attached, so the USDT goes
    // back to the wallet.
    if (status !== Status.Confirming) {
      const refund = await this.payments.payBack(`refund of purchase ${id}`, toPayment(purchase));
      // The status changes only once the refund is mined. Until then each step asks for the same
      // purpose, which doesn't send a second refund.
      if (refund) purchase.status = Status.Refunded;
      return refund !== undefined;
    }
    const payout = { from: 'treasury', token: vorn.address, to, amount } as const;
    // VORN is sent only after the USDT transfer has been checked, and to the wallet that paid.
    const delivery = await this.payments.payOut(`purchase ${id}`, payout);
    if (delivery) Object.assign(purchase, { status: Status.Complete, deliveryTxHash: delivery.txHash });
    return delivery !== undefined;
  }

  expire(purchase: Purchase) {
    // Puts the deadline just before now, so the next step sees it as passed. It has no effect on a
    // purchase with a payment attached.
    purchase.expiresAt = this.now() - 1;
  }

  describe({ payment, createdAt, expiresAt, ...purchase }: Purchase): VornWalletPurchase {
    return {
      ...purchase,
      chainId: VORN_CHAIN_ID,
      usdtToken: usdt.address,
      settlementAddress: vornPlaces.collector,
      paymentTxHash: payment?.txHash,
      paymentLogIndex: payment?.logIndex,
      createdAt: new Date(createdAt).toISOString(),
      expiresAt: new Date(expiresAt).toISOString(),
    };
  }
}

/**
 * The transfer must come from the purchasing wallet and match the amount exactly. Refunds use the
 * same terms in reverse.
 */
const toPayment = ({ wallet, paymentAmount }: Purchase) => ({
  token: usdt.address,
  from: wallet,
  to: vornPlaces.collector,
  amount: paymentAmount,
});

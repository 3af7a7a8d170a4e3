/*
 * Exchanges VORN for USDT in two phases: a short-lived quote fixes the amounts, then a signed
 * request turns it into a redemption with a payment window. From there the redemption is a state
 * machine: attach records the wallet's VORN transfer, and repeated calls to step check it and pay
 * out the USDT, or pay the VORN back if the redemption had expired. The final move to completed is
 * a separate call. Records are changed in place, with waits for payments between reading a status
 * and writing the next, so the caller must run these methods one at a time.
 */
import { VornRedemptionStatus as Status, type VornRedemptionOrder } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { Refusal } from '../refusal';
import type { Payments, Transfer } from './Payments';
import { type Own, Records } from './Records';
import type { Signatures } from './Signatures';
import { PAYMENT_WINDOW_MS, QUOTE_LIFE_MS, RATE_VERSION, redemptionFee, toUsdt } from './terms';

/**
 * Integers in each token's smallest unit, kept as decimal text because JSON has no form for a
 * bigint.
 */
type Terms = { vornAmount: string; grossUsdt: string; feeUsdt: string; netUsdt: string };
type Quote = Own & Terms & { expiresAt: number; isUsed?: boolean };
type Redemption = Own &
  Terms & {
    quoteId: string;
    requestId: string;
    usdtRecipient: Hex;
    status: string;
    expiresAt: number;
    createdAt: number;
    deposit?: Transfer;
    payout?: Transfer;
    refund?: Transfer;
  };

const { vorn, usdt } = vornTokens;
/**
 * Spread into both the signed terms and the answers, so the addresses a wallet is shown are the
 * ones its signature must cover.
 */
const places = { vornReceivingAddress: vornPlaces.collector, uPayoutAddress: vornPlaces.treasury };

/** Redemptions of VORN for USDT, minus a fee. */
export class Redemptions {
  readonly #quotes = new Records<Quote>();
  readonly #redemptions = new Records<Redemption>();

  constructor(
    readonly now: () => number,
    readonly payments: Payments,
    readonly signatures: Signatures,
  ) {}

  quote(wallet: Hex, { vornAmount }: Record<string, unknown>) {
    if (typeof vornAmount !== 'string' || !/^\d{1,40}$/.test(vornAmount)) throw new Refusal(400, 'INVALID_AMOUNT');
    const gross = toUsdt(BigInt(vornAmount));
    const fee = redemptionFee(gross);
    // toUsdt rounds down and the fee rounds up. A gross of 1 has a fee of (100 + 9999) / 10000 = 1
    // and is refused, as is 0, while 2 also has a fee of 1 and leaves 1.
    if (gross <= fee) throw new Refusal(422, 'REDEMPTION_AMOUNT_TOO_SMALL');
    const amounts = { grossUsdt: String(gross), feeUsdt: String(fee), netUsdt: String(gross - fee) };
    const quote = this.#quotes.add({ wallet, vornAmount, ...amounts, expiresAt: this.now() + QUOTE_LIFE_MS });
    return { ...describeTerms(quote), quoteId: quote.id, wallet };
  }

  create(wallet: Hex, body: Record<string, unknown>): Promise<Redemption> {
    const { quoteId, requestId, usdtRecipient } = body;
    return this.#redemptions.make(wallet, { quoteId, requestId, usdtRecipient }, async () => {
      const quote = this.#quotes.get(wallet, String(quoteId));
      // The quote is tested before the signature, so a used or expired one does not cost the
      // wallet its nonce.
      if (quote.isUsed) throw new Refusal(409, 'QUOTE_USED');
      if (quote.expiresAt < this.now()) throw new Refusal(409, 'QUOTE_EXPIRED');
      const { vornAmount, grossUsdt, feeUsdt, netUsdt } = quote;
      // Taken from the stored quote and not from the request, so the signature has to match the
      // quoted amounts.
      const amounts = { vornAmount, grossUsdt, feeUsdt, netUsdt };
      const terms = { quoteId, ...places, ...amounts, usdtRecipient, rateVersion: RATE_VERSION, requestId };
      await this.signatures.require(wallet, 'Redemption', body, terms);
      // Set only after the signature has passed: a refused signature leaves the quote usable until
      // it expires.
      quote.isUsed = true;
      return this.#redemptions.add({
        wallet,
        ...amounts,
        quoteId: quote.id,
        requestId: String(requestId),
        usdtRecipient: usdtRecipient as Hex,
        status: Status.WaitingVorn,
        expiresAt: this.now() + PAYMENT_WINDOW_MS,
        createdAt: this.now(),
      });
    });
  }

  get = (wallet: Hex, id?: string) => this.#redemptions.get(wallet, id);
  find = (id: string) => this.#redemptions.find(id);
  get all() {
    return this.#redemptions.all;
  }

  prepare(wallet: Hex, id?: string) {
    const redemption = this.get(wallet, id);
    if (redemption.status !== Status.WaitingVorn) throw new Refusal(409, 'REDEMPTION_NOT_PAYABLE');
    return redemption;
  }

  /** Assigns a transfer to a redemption. A late one is accepted too, so that it can be refunded. */
  async attach(wallet: Hex, id: string | undefined, { txHash, logIndex }: Record<string, unknown>) {
    const redemption = this.get(wallet, id);
    const { deposit } = redemption;
    // Sending the same transfer again returns the record unchanged. Hashes are compared in lower
    // case because hex digits may come in either case.
    if (deposit?.txHash.toLowerCase() === String(txHash).toLowerCase() && deposit.logIndex === logIndex) {
      return redemption;
    }
    if (deposit) throw new Refusal(409, 'REDEMPTION_ALREADY_PAID');
    const transfer = { txHash, logIndex } as Transfer;
    // If take throws, no deposit is stored and another transfer can be attached. The status stays
    // as it is until step has checked the deposit.
    await this.payments.take(transfer, toDeposit(redemption), `redemption ${redemption.id}`);
    redemption.deposit = transfer;
    return redemption;
  }

  async step(redemption: Redemption): Promise<boolean> {
    const { id, status, deposit, netUsdt: amount, usdtRecipient: to } = redemption;
    // The result is true, which tells the caller that another step may follow. A step that returns
    // false has left the record as it was.
    const move = (next: string, changes: object = {}) =>
      Boolean(Object.assign(redemption, { status: next, ...changes }));
    switch (status) {
      case Status.WaitingVorn:
      case Status.Expired: {
        if (!deposit) {
          // The window matters only while no deposit is attached. With expiresAt at 5000, a step
          // at 5000 does nothing and one at 5001 expires the record.
          return status !== Status.Expired && redemption.expiresAt < this.now() && move(Status.Expired);
        }
        const isPaid = await this.payments.check(deposit, toDeposit(redemption));
        // False drops the transfer, so another can be attached and the next step can expire the
        // record. Any other falsy result leaves the deposit in place for a later check.
        if (isPaid === false) return move(status, { deposit: undefined });
        if (!isPaid) return false;
        if (status === Status.WaitingVorn) return move(Status.VornConfirmed);
        const refund = await this.payments.payBack(`refund of redemption ${id}`, toDeposit(redemption));
        return refund !== undefined && move(Status.Refunded, { refund });
      }
      case Status.VornConfirmed:
        return move(Status.VornCustodied);
      case Status.VornCustodied: {
        const payout = { from: 'treasury', token: usdt.address, to, amount } as const;
        // The status moves only when a transfer comes back. On undefined the record stays here,
        // and the next step asks again under the same label.
        const paid = await this.payments.payOut(`redemption ${id}`, payout);
        return paid !== undefined && move(Status.PayoutConfirmed, { payout: paid });
      }
      default:
        return false;
    }
  }

  /** Completes a redemption that is paid out. */
  complete(redemption: Redemption): boolean {
    if (redemption.status !== Status.PayoutConfirmed) return false;
    redemption.status = Status.Completed;
    return true;
  }

  expire(redemption: Redemption) {
    // step tests with a strict less-than, so the time must lie in the past: at 5000 it becomes
    // 4999.
    redemption.expiresAt = this.now() - 1;
  }

  async refund(redemption: Redemption): Promise<void> {
    const { id, status, deposit } = redemption;
    // Once the USDT has been paid out, returning the VORN as well would give the wallet both sides
    // of the exchange.
    if (!deposit || status === Status.PayoutConfirmed || status === Status.Completed) {
      throw new Refusal(409, 'NOTHING_TO_REFUND');
    }
    const refund = await this.payments.payBack(`refund of redemption ${id}`, toDeposit(redemption));
    Object.assign(redemption, { status: Status.Refunded, refund });
  }

  describe(redemption: Redemption): VornRedemptionOrder {
    const { id, wallet, quoteId, requestId, usdtRecipient, status, deposit, payout, refund } = redemption;
    return {
      ...describeTerms(redemption),
      quoteId,
      wallet,
      id,
      requestId,
      vornSender: wallet,
      usdtRecipient,
      status,
      depositTxHash: deposit?.txHash,
      depositLogIndex: deposit?.logIndex,
      payoutTxHash: payout?.txHash,
      payoutLogIndex: payout?.logIndex,
      refundTxHash: refund?.txHash,
      refundLogIndex: refund?.logIndex,
      createdAt: new Date(redemption.createdAt).toISOString(),
    };
  }
}

function describeTerms({ vornAmount, grossUsdt, feeUsdt, netUsdt, expiresAt }: Terms & { expiresAt: number }) {
  const tokens = { chainId: VORN_CHAIN_ID, vornToken: vorn.address, usdtToken: usdt.address };
  const amounts = { vornAmount, grossUsdt, feeUsdt, netUsdt };
  return { ...tokens, ...places, ...amounts, rateVersion: RATE_VERSION, expiresAt: new Date(expiresAt).toISOString() };
}

/**
 * The one transfer a redemption expects. Accepting, checking and paying back all build on it, so
 * they agree on wallet, token and amount.
 */
const toDeposit = ({ wallet, vornAmount }: Redemption) => ({
  token: vorn.address,
  from: wallet,
  to: vornPlaces.collector,
  amount: vornAmount,
});

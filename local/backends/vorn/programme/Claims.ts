/*
 * Turns a wallet's points into a VORN payout in three stages. `quote` fixes the amounts for a
 * limited time and returns typed data to sign, `create` checks the signature against that quote
 * and sets the points aside, and `step` has the treasury pay and then drops the reservation.
 * `step` has to be called again until the payout is mined, and its result tells whether the claim
 * changed. Balances, quotes and claims are held in memory and changed in place.
 */
import { VornPayoutStatus as Status, type VornClaimOrder } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { VORN_CHAIN_ID, vornPlaces, vornTokens } from '../../../chain/vornTokens';
import { Refusal } from '../refusal';
import type { Payments } from './Payments';
import { type Own, Records } from './Records';
import type { Signatures } from './Signatures';
import { QUOTE_LIFE_MS, RATE_VERSION, toVornOfPoints } from './terms';

type Quote = Own & {
  requestId: string;
  pointsAmount: string;
  vornAmount: string;
  vornRecipient: Hex;
  expiresAt: number;
  /**
   * Set when a claim is made from the quote; `create` refuses the quote from then on.
   */
  isUsed?: boolean;
};
type Claim = Omit<Quote, 'isUsed'> & { quoteId: string; status: string; txHash?: Hex; createdAt: number };
/**
 * With 100 points credited, a claim of 30 leaves 70 available and 30 reserved. Once it is paid, 70
 * and 0 remain, while `lifetimeEarned` stays at 100.
 */
type Balance = { available: bigint; reserved: bigint; lifetimeEarned: bigint };

/** Claims that convert points into VORN. */
export class Claims {
  readonly #balances = new Map<Hex, Balance>();
  readonly #quotes = new Records<Quote>();
  readonly #claims = new Records<Claim>();

  constructor(
    readonly now: () => number,
    readonly payments: Payments,
    readonly signatures: Signatures,
  ) {}

  credit(wallet: Hex, amount: bigint) {
    const balance = this.#balanceOf(wallet);
    balance.available += amount;
    balance.lifetimeEarned += amount;
  }

  pointsOf(wallet: Hex) {
    const { available, reserved, lifetimeEarned } = this.#balanceOf(wallet);
    const amounts = { available, reserved, lifetimeEarned };
    // `JSON.stringify` throws on bigints, so the amounts leave as decimal strings, such as "250"
    // for 250n.
    return { wallet, ...Object.fromEntries(Object.entries(amounts).map(([name, amount]) => [name, String(amount)])) };
  }

  async quote(wallet: Hex, body: Record<string, unknown>) {
    const quote = await this.#quotes.make(wallet, body, () => {
      const points = BigInt(String(body.pointsAmount));
      // A quote reserves nothing, so several quotes can cover the same points. That is why
      // `create` compares with the balance again.
      if (points <= 0n || points > this.#balanceOf(wallet).available) throw new Refusal(422, 'INSUFFICIENT_POINTS');
      const amounts = { pointsAmount: String(points), vornAmount: String(toVornOfPoints(points)) };
      const request = { requestId: String(body.requestId), vornRecipient: body.vornRecipient as Hex };
      return this.#quotes.add({ wallet, ...request, ...amounts, expiresAt: this.now() + QUOTE_LIFE_MS });
    });
    // This stands outside `make`, so a repeated request gets the stored quote with its old expiry,
    // but the signing data is issued anew.
    const { nonce, deadline, domain, types, primaryType } = this.signatures.issue(wallet, 'Claim');
    const { id: quoteId, requestId, vornRecipient, pointsAmount, vornAmount } = quote;
    const terms = { quoteId, requestId, vornRecipient, pointsAmount, vornAmount, rateVersion: RATE_VERSION };
    const message = { chainId: VORN_CHAIN_ID, owner: wallet, ...terms, nonce, deadline: String(deadline) };
    const expiresAt = new Date(quote.expiresAt).toISOString();
    return { ...terms, nonce, deadline, expiresAt, typedData: { domain, types, primaryType, message } };
  }

  create(wallet: Hex, body: Record<string, unknown>): Promise<Claim> {
    const { quoteId, requestId } = body;
    // Only the two ids identify the request. A retry that differs in its other fields, such as the
    // signature, still gets the existing claim instead of REQUEST_ID_REUSED.
    return this.#claims.make(wallet, { quoteId, requestId }, async () => {
      const quote = this.#quotes.get(wallet, String(quoteId));
      const { pointsAmount, vornAmount, vornRecipient } = quote;
      // The claim has to repeat the `requestId` under which its quote was made.
      if (quote.isUsed || quote.requestId !== requestId) throw new Refusal(409, 'QUOTE_USED');
      if (quote.expiresAt < this.now()) throw new Refusal(409, 'QUOTE_EXPIRED');
      const terms = { quoteId, pointsAmount, vornAmount, vornRecipient, rateVersion: RATE_VERSION, requestId };
      await this.signatures.require(wallet, 'Claim', body, terms);
      // The balance is read after the signature check, as it may have changed during the wait. No
      // `await` follows before the claim is stored, so no other request can spend the points in
      // between.
      const balance = this.#balanceOf(wallet);
      if (BigInt(pointsAmount) > balance.available) throw new Refusal(422, 'INSUFFICIENT_POINTS');
      quote.isUsed = true;
      balance.available -= BigInt(pointsAmount);
      balance.reserved += BigInt(pointsAmount);
      // The quote's `id` must be left out: `add` spreads the fields over its new random id, so a
      // kept `id` would replace it.
      const { id, isUsed, ...kept } = quote;
      return this.#claims.add({ ...kept, quoteId: id, status: Status.Queued, createdAt: this.now() });
    });
  }

  get = (wallet: Hex, id?: string) => this.#claims.get(wallet, id);
  find = (id: string) => this.#claims.find(id);
  get all() {
    return this.#claims.all;
  }

  async step(claim: Claim): Promise<boolean> {
    if (claim.status !== Status.Queued) return false;
    const { id, wallet, vornRecipient: to, vornAmount: amount, pointsAmount } = claim;
    const payout = { from: 'treasury', token: vornTokens.vorn.address, to, amount } as const;
    // `payOut` remembers the transaction under this purpose, so a later step waits for the same
    // one instead of paying twice.
    const paid = await this.payments.payOut(`claim ${id}`, payout);
    if (!paid) return false;
    this.#balanceOf(wallet).reserved -= BigInt(pointsAmount);
    Object.assign(claim, { status: Status.Completed, txHash: paid.txHash });
    return true;
  }

  describe({ expiresAt, createdAt, ...claim }: Claim): VornClaimOrder {
    return {
      ...claim,
      chainId: VORN_CHAIN_ID,
      vornToken: vornTokens.vorn.address,
      vornFromAddress: vornPlaces.treasury,
      rateVersion: RATE_VERSION,
      expiresAt: new Date(expiresAt).toISOString(),
      createdAt: new Date(createdAt).toISOString(),
    };
  }

  #balanceOf(wallet: Hex): Balance {
    // A new balance is stored at once, so that callers can change the returned object in place.
    const balance = this.#balances.get(wallet) ?? { available: 0n, reserved: 0n, lifetimeEarned: 0n };
    this.#balances.set(wallet, balance);
    return balance;
  }
}

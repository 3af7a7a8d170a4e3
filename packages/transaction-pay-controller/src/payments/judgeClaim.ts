import { correctedNow } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { isOneBeside, type Payment } from './claimMoney';
import type { Expectation } from './expectation';
import { hasBrought, hasCome, hasLeft } from './expectedMoney';

/** How a payment ended, as its provider reports. */
export type Claim = {
  end: 'arrived' | 'refunded' | 'failed';
  message: string;
  /** The transactions that the provider names. */
  hashes: readonly string[];
  /** Stored on the record as the hash of the arrival. */
  hash: Hex;
  /** The transactions that took the money, as the provider reports. */
  takenBy?: readonly string[];
};

/**
 * What the wallet makes of a claim after a look at the chain. `open` and `returning` are no end yet; with an `unseen`
 * end, only the provider says that the money is there. The README of this package has a table of all cases.
 */
export type Verdict = 'open' | 'returning' | 'arrived' | 'arrived-unseen' | 'refunded' | 'refunded-unseen' | 'failed';

export type Case = {
  claim: Claim;
  expectation: Expectation | undefined;
  /** Until this time the provider can still take the money with the calls it was handed. */
  expiresAt: number;
  /** The chain has had its time to confirm the claim. */
  isOver: boolean;
  /** The payment is already shown as ended. */
  isRevision: boolean;
  payment: Payment;
  /** The account's own transaction by which the money has left. */
  sourceHash?: Hex;
  /** Throws the error of a node while it is too early to go on without its answer. */
  throwAtFirst(error: unknown): void;
};

export const judgeClaim = (one: Case): Promise<Verdict> =>
  one.claim.end === 'failed' ? judgeFailure(one) : judgeSuccess(one, one.claim.end);

async function judgeFailure(one: Case): Promise<Verdict> {
  const { claim, expectation, expiresAt, isOver, payment, sourceHash } = one;
  // The provider may have paid, or refunded, all the same.
  if (await hasComeAllTheSame('arrival', one)) return 'arrived';
  if (await hasComeAllTheSame('refund', one)) return 'refunded';
  if (!expectation) return 'failed';
  // While another payment expects the same money, nobody can tell whose has come, so wait for that one's end first.
  if (!isOver && isOneBeside(expectation, payment)) return 'open';
  // If the payment were reported as failed now, the user would pay again, while the money can still arrive, be
  // refunded or be taken.
  const isGone = sourceHash || (await hasLeft(expectation.refund, claim.takenBy ?? [], payment.messenger));
  const canStillMove = isGone ? !isOver : correctedNow() < expiresAt;
  return canStillMove ? 'open' : 'failed';
}

async function judgeSuccess(one: Case, end: 'arrived' | 'refunded'): Promise<Verdict> {
  const isSeen = await isClaimSeen(one, end);
  if (isSeen) return end;
  if (isSeen === false && !one.isOver) return end === 'refunded' ? 'returning' : 'open';
  // The provider may have reported the wrong result.
  if (isSeen === false && end === 'refunded' && (await hasComeAllTheSame('arrival', one))) return 'arrived';
  if (isSeen === false && end === 'arrived' && (await hasComeAllTheSame('refund', one))) return 'refunded';
  return `${end}-unseen`;
}

/** Whether the chain shows the end that the provider reports. Undefined if the wallet cannot see it. */
async function isClaimSeen(one: Case, end: 'arrived' | 'refunded'): Promise<boolean | undefined> {
  const { claim, expectation, isOver, isRevision, payment, throwAtFirst } = one;
  if (!expectation) return undefined;
  // Days later the balance may have grown for another reason, and the user would no longer ask for the refund.
  const find = isRevision && end === 'refunded' ? hasBrought : hasCome;
  try {
    return await find(end === 'arrived' ? 'arrival' : 'refund', expectation, claim.hashes, payment);
  } catch (error) {
    if (!isOver) throw error;
    throwAtFirst(error);
    return undefined;
  }
}

/** Whether money has come of which the provider says that it has not. */
async function hasComeAllTheSame(
  money: keyof Expectation,
  { claim: { hashes }, expectation, isRevision, payment, throwAtFirst }: Case,
): Promise<boolean | undefined> {
  if (!expectation) return undefined;
  try {
    // Once the payment is shown as failed, the user may get the same amount in another way, so the balance says nothing.
    return isRevision
      ? await hasBrought(money, expectation, hashes, payment)
      : await hasCome(money, expectation, hashes, payment, { isDenied: true });
  } catch (error) {
    throwAtFirst(error);
    return undefined;
  }
}

import { correctedNow } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { TransactionPayControllerMessenger } from '../types';
import { updateTransaction } from '../utils/transactions';
import { isOneBeside } from './claimMoney';
import { PayError, PaymentRefundedError } from './errors';
import type { Expectation } from './expectation';
import { hasCome, hasLeft } from './expectedMoney';
import { type FollowOptions, followPayment } from './followPayment';

/** What a provider says of a payment's end. */
export type Claim = {
  end: 'arrived' | 'refunded' | 'failed';
  message: string;
  /** The transactions that it names. */
  hashes: readonly string[];
  /** What the record gets as the hash of an arrival. */
  hash: Hex;
  /** The transactions that have taken the money, by its word. */
  takenBy?: readonly string[];
};

/** So long the chain may take to show what a provider says. */
const CLAIM_LIMIT_MS = 10 * 60_000;

/**
 * Follows a payment until its provider tells of the end and the chain bears that out. Where it does not in time, or cannot
 * be asked, the record and the error say that it is only the provider's word.
 */
export function followClaim({
  ask,
  expectation,
  expiresAt = 0,
  messenger,
  sourceHash,
  transactionId,
  ...options
}: Omit<FollowOptions<Hex>, 'ask'> & {
  ask(): Promise<Claim | undefined>;
  expectation: Expectation | undefined;
  /** Until then the provider can take the money by what it was given. */
  expiresAt?: number;
  messenger: TransactionPayControllerMessenger;
  /** The account's own transaction by which the money has left. */
  sourceHash?: Hex;
  transactionId: string;
}): Promise<Hex> {
  let claimedAt: number | undefined;
  const note = (claim: 'unseen' | 'returning') =>
    updateTransaction({ transactionId, messenger, note: 'What the provider says of the payment' }, (record) => {
      record.nembraPay = { ...record.nembraPay, claim };
    });
  return followPayment({
    ...options,
    ask: async () => {
      const claim = await ask();
      if (!claim) return undefined;
      const { end, hash, hashes, message, takenBy = [] } = claim;
      const payment = { messenger, transactionId };
      claimedAt ??= correctedNow();
      const isOver = correctedNow() - claimedAt > CLAIM_LIMIT_MS;
      const hasEnded = (money: keyof Expectation) =>
        expectation && hasCome(money, expectation, hashes, payment, { isDenied: true }).catch(() => false);
      if (end === 'failed') {
        // It may have paid, or paid back, all the same. That can be hidden while the same money is awaited for another
        // payment, whose end comes first.
        if (await hasEnded('arrival')) return hash;
        if (await hasEnded('refund')) throw new PaymentRefundedError(message);
        if (expectation && !isOver && isOneBeside(expectation, payment)) return undefined;
        // Told now, the payment would be made again, while the money can still arrive, come back or be taken.
        const isGone = expectation && (sourceHash || (await hasLeft(expectation.refund, takenBy, messenger)));
        const isOpen = isGone ? !isOver : expectation && correctedNow() < expiresAt;
        if (isOpen) return undefined;
        throw new PayError(message, 'failed');
      }
      const look = async () =>
        expectation && (await hasCome(end === 'arrived' ? 'arrival' : 'refund', expectation, hashes, payment));
      const isSeen = await look().catch((error) => {
        if (!isOver) throw error;
        return undefined;
      });
      if (isSeen === false && !isOver) {
        if (end === 'refunded') note('returning');
        return undefined;
      }
      // The provider may have told the wrong end.
      if (isSeen === false && end === 'refunded' && (await hasEnded('arrival'))) return hash;
      if (isSeen === false && end === 'arrived' && (await hasEnded('refund'))) throw new PaymentRefundedError(message);
      if (end === 'refunded') throw isSeen ? new PaymentRefundedError(message) : new PayError(message, 'unseen');
      if (!isSeen) note('unseen');
      return hash;
    },
  });
}

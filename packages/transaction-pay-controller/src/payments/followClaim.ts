import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import { CLAIM_LIMIT_MS } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type { NembraPay } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';
import { getTransaction, isEnded, updateTransaction } from '../utils/transactions';
import { isOneBeside } from './claimMoney';
import { PayError, PaymentRefundedError } from './errors';
import type { Expectation } from './expectation';
import { hasBrought, hasCome, hasLeft } from './expectedMoney';
import { type FollowOptions, followPayment } from './followPayment';

const FIRST_LOOKS_MS = 60_000;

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
 * Follows a payment until its provider reports the end and the chain confirms it. If the chain does not confirm in
 * time, or cannot be read, the record and the error say that only the provider reported it.
 *
 * If the payment has ended already, the provider and the chain are asked only once.
 */
export async function followClaim({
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
  /** Until this time the provider can still take the money with the calls it was handed. */
  expiresAt?: number;
  messenger: TransactionPayControllerMessenger;
  /** The account's own transaction by which the money has left. */
  sourceHash?: Hex;
  transactionId: string;
}): Promise<Hex> {
  const startedAt = correctedNow();
  const isRevision = isEnded(transactionId, messenger);
  /** The report may be old when the app starts, but a node that does not answer at first must be asked again. */
  const throwAtFirst = (error: unknown) => {
    if (correctedNow() - startedAt < FIRST_LOOKS_MS) throw error;
  };
  const read = () => getTransaction(transactionId, messenger)?.nembraPay;
  const note = (change: Pick<NembraPay, 'claim' | 'claimedAt'>) =>
    updateTransaction({ transactionId, messenger, note: 'What the provider says of the payment' }, (record) => {
      record.nembraPay = { ...record.nembraPay, ...change };
    });
  /** The provider may correct itself, and the chain then needs its time again. */
  const noteTime = (end: Claim['end']): number => {
    const { claimedAt } = read() ?? {};
    const { [end]: since = correctedNow() } = claimedAt ?? {};
    if (!claimedAt?.[end]) note({ claimedAt: { ...claimedAt, [end]: since } });
    return since;
  };
  const check = async () => {
    const claim = await ask();
    if (claim?.end !== 'refunded' && read()?.claim === 'returning') note({ claim: undefined });
    if (!claim) return undefined;
    const { end, hash, hashes, message, takenBy = [] } = claim;
    const payment = { messenger, transactionId };
    const isOver = !isYoungerThan(CLAIM_LIMIT_MS, noteTime(end), correctedNow());
    const hasEnded = (money: keyof Expectation) => {
      if (!expectation) return undefined;
      // Once the payment is shown as failed, the user may get the same amount in another way, so the balance says nothing.
      const looking = isRevision
        ? hasBrought(money, expectation, hashes, payment)
        : hasCome(money, expectation, hashes, payment, { isDenied: true });
      return looking.catch(throwAtFirst);
    };
    if (end === 'failed') {
      // The provider may have paid, or refunded, all the same. While another payment expects the same money this
      // cannot be seen, so wait for that one's end first.
      if (await hasEnded('arrival')) return hash;
      if (await hasEnded('refund')) throw new PaymentRefundedError(message);
      if (expectation && !isOver && isOneBeside(expectation, payment)) return undefined;
      // If the payment were reported as failed now, the user would pay again, while the money can still arrive, be
      // refunded or be taken.
      const isGone = expectation && (sourceHash || (await hasLeft(expectation.refund, takenBy, messenger)));
      const isOpen = isGone ? !isOver : expectation && correctedNow() < expiresAt;
      if (isOpen) return undefined;
      throw new PayError(message, 'failed');
    }
    // Days later the balance may have grown for another reason, and the user would no longer ask for the refund.
    const find = isRevision && end === 'refunded' ? hasBrought : hasCome;
    const look = async () =>
      expectation && (await find(end === 'arrived' ? 'arrival' : 'refund', expectation, hashes, payment));
    const isSeen = await look().catch((error) => {
      if (!isOver) throw error;
      return throwAtFirst(error);
    });
    if (isSeen === false && !isOver) {
      if (end === 'refunded') note({ claim: 'returning' });
      return undefined;
    }
    // The provider may have reported the wrong result.
    if (isSeen === false && end === 'refunded' && (await hasEnded('arrival'))) return hash;
    if (isSeen === false && end === 'arrived' && (await hasEnded('refund'))) throw new PaymentRefundedError(message);
    if (end === 'refunded') throw isSeen ? new PaymentRefundedError(message) : new PayError(message, 'unseen');
    if (!isSeen) note({ claim: 'unseen' });
    return hash;
  };
  if (!isRevision) return followPayment({ ...options, ask: check });
  const hash = await check();
  if (!hash) throw new PayError('The payment has no new end', 'failed');
  return hash;
}

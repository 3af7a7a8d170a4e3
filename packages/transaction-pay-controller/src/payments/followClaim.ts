import { correctedNow } from '@nembra/controller-host';
import { CLAIM_LIMIT_MS } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionPayControllerMessenger } from '../types';
import { getTransaction, updateTransaction } from '../utils/transactions';
import { isOneBeside } from './claimMoney';
import { PayError, PaymentRefundedError } from './errors';
import type { Expectation } from './expectation';
import { hasCome, hasLeft } from './expectedMoney';
import { type FollowOptions, followPayment } from './followPayment';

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
  /** Until this time the provider can still take the money with the calls it was handed. */
  expiresAt?: number;
  messenger: TransactionPayControllerMessenger;
  /** The account's own transaction by which the money has left. */
  sourceHash?: Hex;
  transactionId: string;
}): Promise<Hex> {
  /** When the provider first reported each end. It may correct itself, and the chain then needs its time again. */
  const claimedAt: Partial<Record<Claim['end'], number>> = {};
  const note = (claim: 'unseen' | 'returning' | undefined) =>
    updateTransaction({ transactionId, messenger, note: 'What the provider says of the payment' }, (record) => {
      record.nembraPay = { ...record.nembraPay, claim };
    });
  const isReturning = () => getTransaction(transactionId, messenger)?.nembraPay?.claim === 'returning';
  return followPayment({
    ...options,
    ask: async () => {
      const isPaidElsewhere = messenger.call('TransactionPayController:isPaidElsewhere', transactionId);
      if (await isPaidElsewhere.catch(() => false)) {
        throw new PayError('Another device has made this payment', 'repeated');
      }
      const claim = await ask();
      if (claim?.end !== 'refunded' && isReturning()) note(undefined);
      if (!claim) return undefined;
      const { end, hash, hashes, message, takenBy = [] } = claim;
      const payment = { messenger, transactionId };
      const { [end]: since = correctedNow() } = claimedAt;
      claimedAt[end] = since;
      const isOver = correctedNow() - since > CLAIM_LIMIT_MS;
      const hasEnded = (money: keyof Expectation) =>
        expectation && hasCome(money, expectation, hashes, payment, { isDenied: true }).catch(() => false);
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
      // The provider may have reported the wrong result.
      if (isSeen === false && end === 'refunded' && (await hasEnded('arrival'))) return hash;
      if (isSeen === false && end === 'arrived' && (await hasEnded('refund'))) throw new PaymentRefundedError(message);
      if (end === 'refunded') throw isSeen ? new PaymentRefundedError(message) : new PayError(message, 'unseen');
      if (!isSeen) note('unseen');
      return hash;
    },
  });
}

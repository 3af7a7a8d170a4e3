import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import { CLAIM_LIMIT_MS } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type { NembraPay } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger } from '../types';
import { getTransaction, isEnded, noteSourceHash, updateTransaction } from '../utils/transactions';
import { PayError, PaymentRefundedError } from './errors';
import { type FollowOptions, followPayment } from './followPayment';
import { type Case, type Claim, judgeClaim, type Verdict } from './judgeClaim';

const FIRST_LOOKS_MS = 60_000;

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
}: Omit<FollowOptions<Hex>, 'ask'> &
  Pick<Case, 'expectation' | 'sourceHash'> &
  Partial<Pick<Case, 'expiresAt'>> & {
    ask(): Promise<Claim | undefined>;
    messenger: TransactionPayControllerMessenger;
    transactionId: string;
  }): Promise<Hex> {
  noteSourceHash(sourceHash, { messenger, transactionId });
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
    const isOver = !isYoungerThan(CLAIM_LIMIT_MS, noteTime(claim.end), correctedNow());
    const payment = { messenger, transactionId };
    const known = { claim, expectation, expiresAt, isOver, isRevision, payment, sourceHash, throwAtFirst };
    const verdict = await judgeClaim(known);
    if (verdict === 'returning') note({ claim: 'returning' });
    if (verdict === 'arrived-unseen') note({ claim: 'unseen' });
    return conclude(verdict, claim);
  };
  if (!isRevision) return followPayment({ ...options, ask: check });
  const hash = await check();
  if (!hash) throw new PayError('The payment has no new end', 'failed');
  return hash;
}

/** The hash of a payment that has arrived, undefined for one that is still open, and otherwise the error of its end. */
function conclude(verdict: Verdict, { hash, message }: Claim): Hex | undefined {
  switch (verdict) {
    case 'open':
    case 'returning':
      return undefined;
    case 'arrived':
    case 'arrived-unseen':
      return hash;
    case 'refunded':
      throw new PaymentRefundedError(message);
    case 'refunded-unseen':
      throw new PayError(message, 'unseen');
    case 'failed':
      throw new PayError(message, 'failed');
  }
}

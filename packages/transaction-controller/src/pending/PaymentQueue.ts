import { isYoungerThan, wait, withTimeLimit } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import { waitForTransactionStatus } from '../batch/waitForTransactionStatus';
import { FINAL_STATUSES } from '../constants';
import type { TransactionControllerMessenger } from '../messenger';
import { type NonceLock, type TransactionMeta, TransactionStatus, TransactionType } from '../types';
import type { ReserveOptions } from './NonceTracker';

/**
 * A node refuses a transaction within seconds. After this time the next payment takes the following nonce, although
 * this one may stay unused.
 */
const LONGEST_ANSWER_MS = 10_000;
const LONGEST_SEARCH_MS = 10_000;
const LONGEST_TURN_MS = 60_000;
/** Nearly every chain makes a block in this time. */
const LONGEST_BLOCK_MS = 20_000;
const BLOCK_PAUSE_MS = 1_000;

export type PaymentQueueOptions = {
  getTransactions: () => readonly TransactionMeta[];
  messenger: TransactionControllerMessenger;
  /** Reserves the next nonce of an account, as the chain and the records show it now. */
  reserveNonce: (account: Account, options?: ReserveOptions) => Promise<NonceLock>;
};
type Account = { address: Hex; chainId: Hex; networkClientId: string };

/**
 * Puts the payments of an account in order. A payment takes the nonce after the one before it, and would wait for ever
 * if that one were never sent. So it waits as long as an earlier payment may still give its nonce back:
 * 1. after a restart, until it is known whether the earlier one was sent,
 * 2. until the node has answered the earlier one,
 * 3. until an account upgrade, or a payment that a relay holds, has ended.
 * What is due only once also waits for the next block if another device with the account has just sent something: only
 * then can be seen whether that was the same payment.
 */
export class PaymentQueue {
  readonly #options: PaymentQueueOptions;
  /** By transaction id: searches for payments that an earlier run of the app has signed and perhaps sent. */
  readonly #searches = new Map<string, Promise<void>>();
  /** Ends the pauses of these searches, so that silent nodes are asked again at once. */
  readonly #pauses = new Set<() => void>();
  /** By transaction id: signed payments that the node has not answered yet. */
  readonly #unanswered = new Map<string, { answer: Promise<void>; noteAnswer: () => void }>();
  #answerCount = 0;

  constructor(options: PaymentQueueOptions) {
    this.#options = options;
  }

  /** Reserves the nonce for a payment that is signed next. */
  async takeTurn(payment: TransactionMeta, networkClientId: string, isDueOnce = false): Promise<NonceLock> {
    const { chainId, txParams, type } = payment;
    const isFollowing = type === TransactionType.gasPayment;
    const startedAt = Date.now();
    for (;;) {
      const answerCount = this.#answerCount;
      const nonceLock = await this.reserveNonce({ address: txParams.from, chainId, networkClientId }, { isFollowing });
      // A payment with a nonce of its own, for example a faster form, waits for no other.
      if (txParams.nonce !== undefined) return nonceLock;
      const waitsForBlock =
        isDueOnce && nonceLock.nonceDetails.isBehindOthers && isYoungerThan(LONGEST_BLOCK_MS, startedAt);
      const waitForEarlier = this.#findWait(payment) ?? (waitsForBlock ? () => wait(BLOCK_PAUSE_MS) : undefined);
      // An answer that came meanwhile may have freed a lower nonce.
      if (!waitForEarlier && this.#answerCount === answerCount) return nonceLock;
      // The earlier payment may need a nonce itself, for example for its fee.
      nonceLock.releaseLock();
      await waitForEarlier?.();
    }
  }

  /** Reserves the next nonce of an account. Waits only for payments of an earlier run of the app. */
  async reserveNonce(account: Account, options?: ReserveOptions): Promise<NonceLock> {
    const searched = [...this.#searches.keys()].filter((id) => {
      const payment = this.#find(id);
      return payment?.chainId === account.chainId && isSameHex(payment.txParams.from, account.address);
    });
    if (searched.length > 0) {
      for (const endPause of this.#pauses) endPause();
      await Promise.race([Promise.all(searched.map((id) => this.#searches.get(id))), wait(LONGEST_SEARCH_MS)]);
    }
    const nonceLock = await this.#options.reserveNonce(account, options);
    if (!searched.some((id) => isBehind(this.#find(id), nonceLock))) return nonceLock;
    nonceLock.releaseLock();
    throw new Error('An earlier payment is still being looked for');
  }

  /** Later payments wait until the search has ended. */
  addSearch(transactionId: string, search: Promise<void>): void {
    this.#searches.set(
      transactionId,
      search.finally(() => this.#searches.delete(transactionId)),
    );
  }

  /** A pause of a search. Ends early when a payment waits for the search. */
  async pauseSearch(milliseconds: number): Promise<void> {
    let endPause = () => {};
    const isNeeded = new Promise<void>((resolve) => {
      endPause = resolve;
    });
    this.#pauses.add(endPause);
    await Promise.race([wait(milliseconds), isNeeded]);
    this.#pauses.delete(endPause);
  }

  /** Later payments wait until `noteAnswer` is called for this one. */
  noteSigned(transactionId: string): void {
    let noteAnswer = () => {};
    const answer = new Promise<void>((resolve) => {
      noteAnswer = resolve;
    });
    this.#unanswered.set(transactionId, { answer, noteAnswer });
  }

  /** Call it when a node or relay has the payment, or the payment has failed. */
  noteAnswer(transactionId: string): void {
    this.#unanswered.get(transactionId)?.noteAnswer();
    if (this.#unanswered.delete(transactionId)) this.#answerCount += 1;
  }

  /** Finds an earlier payment that may still give its nonce back, and returns how to wait for it. */
  #findWait(payment: TransactionMeta): (() => Promise<void>) | undefined {
    const { batchId, chainId, paysFor, txParams, type } = payment;
    // The calls of a batch are signed one after another, and sent together.
    const others = this.#options
      .getTransactions()
      .filter(
        (other) =>
          other.chainId === chainId &&
          isSameHex(other.txParams.from, txParams.from) &&
          (!batchId || other.batchId !== batchId),
      );
    const unanswered = others.find(({ id }) => this.#unanswered.has(id) && id !== paysFor);
    if (unanswered) return () => this.#waitForAnswer(unanswered.id);
    // The nonce of a fee follows that of its payment, which is already signed.
    const isFee = type === TransactionType.gasPayment;
    const earlier = others.find(
      (other) => isUpgradeUnderWay(other) || isHeldByRelay(other) || (!isFee && isJustRefused(other)),
    );
    return earlier && (() => this.#waitForEnd(earlier));
  }

  async #waitForAnswer(transactionId: string): Promise<void> {
    await Promise.race([this.#unanswered.get(transactionId)?.answer, wait(LONGEST_ANSWER_MS)]);
    this.#unanswered.delete(transactionId);
  }

  /** A payment that a relay holds has its nonce for good once it is submitted, an upgrade only at its end. */
  async #waitForEnd(earlier: TransactionMeta): Promise<void> {
    const isUpgrade = isUpgradeUnderWay(earlier);
    const ends = isUpgrade ? FINAL_STATUSES : [TransactionStatus.submitted, ...FINAL_STATUSES];
    const records = { getTransaction: (id: string) => this.#find(id), messenger: this.#options.messenger };
    await withTimeLimit(waitForTransactionStatus(earlier.id, ends, records), LONGEST_TURN_MS, () => {
      throw new Error(`${isUpgrade ? 'A change of the account type' : 'An earlier payment'} is still pending`);
    });
  }

  #find(transactionId: string): TransactionMeta | undefined {
    return this.#options.getTransactions().find(({ id }) => id === transactionId);
  }
}

/** Whether the reserved nonce comes after that of a payment that was perhaps never sent. */
function isBehind(earlier: TransactionMeta | undefined, { nextNonce, nonceDetails }: NonceLock): boolean {
  const nonce = Number(earlier?.txParams.nonce);
  return earlier?.status === TransactionStatus.signed && nonce >= nonceDetails.firstFreeNonce && nonce < nextNonce;
}

/**
 * An upgrade uses two nonces if it is mined and one if it is cancelled. Nodes refuse what follows it meanwhile, or hold
 * it for ever.
 */
function isUpgradeUnderWay({ relay, status, txParams }: TransactionMeta): boolean {
  const isUpgrade = Boolean(txParams.authorizationList?.length || relay?.delegation?.isUpgrade);
  return isUpgrade && (status === TransactionStatus.signed || status === TransactionStatus.submitted);
}

/** A relay has the transaction, and the wallet has signed nothing else that could use its nonce. */
const isHeldByRelay = ({ relay, status }: TransactionMeta): boolean =>
  status === TransactionStatus.signed && relay?.by === 'smartTransaction' && !relay.cancellations?.length;

/** A refused transaction soon ends and frees its nonce. Until then, a relay refuses what follows it. */
const isJustRefused = ({ relay, status }: TransactionMeta): boolean =>
  status === TransactionStatus.signed && Boolean(relay?.isRefused) && isYoungerThan(LONGEST_TURN_MS, relay!.time);

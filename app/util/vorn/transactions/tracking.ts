/*
 * Follows a wallet transaction through its speed-ups and decides whether it has succeeded, failed
 * or is still open. The controller's records are walked from the given id along `replacedById`.
 * The waiting loop combines the record at the end of that walk with a receipt from the provider,
 * and either source can settle the result. Recovering a payment's hash uses the same walk, then
 * compares the record with a freshly built transfer. Where the outcome is unknown, the error says
 * "pending", because the payment may already be on its way.
 */
import { wait } from '@nembra/controller-host';
import type { Provider } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { isHash } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { buildVornTokenTransferTransaction } from './buildTransactions';
import { VornTransactionFailedError, VornTransactionPendingError, VornWalletContextChangedError } from './errors';
import { getVornReceiptStatus, getVornTransactionReceipt } from './receipts';

export type TrackedTransaction = {
  transaction?: TransactionMeta;
  /**
   * True only when the chain of replacements leads back to an id already visited, so no record can
   * be taken as the latest.
   */
  awaitingReplacement: boolean;
  /** True if the user has cancelled it, or another transaction has used its nonce. */
  replacementChangedIntent: boolean;
};

export type WaitOptions = {
  pollIntervalMs?: number;
  timeoutMs?: number;
  onTransactionHash?: (hash: Hex) => Promise<void> | void;
  /** While it returns true, no node is asked, but the timeout continues. */
  isPaused?: () => boolean;
};

const FAILED_STATUSES: readonly TransactionStatus[] = [
  TransactionStatus.failed,
  TransactionStatus.rejected,
  TransactionStatus.cancelled,
  TransactionStatus.dropped,
];
// The replacement of a dropped transaction may be recorded a little later.
const LOOKS_FOR_REPLACEMENT = 5;

export const isFailedVornTransactionStatus = (status: TransactionStatus) => FAILED_STATUSES.includes(status);

/** Follows speed-ups from the given transaction to its latest replacement. */
export function getTrackedTransaction(transactionId: string): TrackedTransaction {
  const visited = new Set<string>();
  let first: TransactionMeta | undefined;
  for (let id = transactionId; ; ) {
    visited.add(id);
    const [transaction] = EngineHolder.context.TransactionController.getTransactions({ searchCriteria: { id } });
    // The first record found stays the reference, so a later speed-up is compared with the
    // original request and not with its direct predecessor.
    first ??= transaction;
    if (first && transaction && !hasSameTransactionIntent(first, transaction)) {
      return { transaction, awaitingReplacement: false, replacementChangedIntent: true };
    }
    const next = transaction?.replacedById;
    // An id without a record ends the walk here too, with `transaction` undefined, even if earlier
    // records were found.
    if (!next) return { transaction, awaitingReplacement: false, replacementChangedIntent: false };
    if (visited.has(next)) return { transaction, awaitingReplacement: true, replacementChangedIntent: false };
    id = next;
  }
}

/**
 * Gas and nonce are left out, since a speed-up pays other fees for the same call. Missing data
 * equals '0x' and a missing value equals zero.
 */
export function hasSameTransactionIntent(one: TransactionMeta, other: TransactionMeta): boolean {
  const [a, b] = [one.txParams, other.txParams];
  return (
    isSameText(one.chainId ?? a.chainId, other.chainId ?? b.chainId) &&
    isSameText(a.from, b.from) &&
    isSameText(a.to, b.to) &&
    isSameText(a.data ?? '0x', b.data ?? '0x') &&
    BigInt(a.value ?? 0) === BigInt(b.value ?? 0)
  );
}

/** Reads a payment's hash from the wallet's own transaction record. */
export async function recoverVornTokenTransferHash(
  transactionId: string,
  token: string,
  sender: string,
  recipient: string,
  amountRaw: bigint,
  chainId: Hex,
): Promise<Hex> {
  const { transaction, awaitingReplacement, replacementChangedIntent } = getTrackedTransaction(transactionId);
  if (!transaction || awaitingReplacement || replacementChangedIntent) throw new VornTransactionPendingError();
  // Only the data of this rebuilt transfer is compared. A token transfer goes to the token
  // contract, so `to` must be the token, and the recipient is covered by the data.
  const expected = buildVornTokenTransferTransaction(token, sender, recipient, amountRaw, chainId);
  const { txParams, hash, status } = transaction;
  const isExpected =
    isSameText(transaction.chainId, chainId) &&
    isSameText(txParams.from, sender) &&
    isSameText(txParams.to, token) &&
    isSameText(txParams.data, expected.data) &&
    BigInt(txParams.value ?? 0) === 0n;
  if (!isExpected) throw new VornTransactionPendingError();
  // A rejection is final only without a hash. A matching record with a valid hash returns it
  // whatever its status.
  if (status === TransactionStatus.rejected && !hash) {
    throw new VornTransactionFailedError('', 'The wallet payment was rejected before broadcast');
  }
  if (!isHash(hash)) throw new VornTransactionPendingError();
  return hash;
}

/** Waits until a published transaction or its speed-up succeeds. Returns the hash of the one on the chain. */
export async function waitForSuccessfulVornTransaction(
  transactionId: string,
  provider: Provider,
  givenHash?: string,
  { pollIntervalMs = 2000, timeoutMs = 120_000, onTransactionHash, isPaused }: WaitOptions = {},
): Promise<string> {
  const startedAt = Date.now();
  let hash = givenHash;
  let notified: string | undefined;
  let looksForReplacement = 0;
  const notify = async () => {
    if (!hash || hash.toLowerCase() === notified) return;
    await tellHash(hash, onTransactionHash);
    notified = hash.toLowerCase();
  };

  await notify();
  // The time is checked only between rounds, so a slow request or listener can exceed the timeout.
  while (Date.now() - startedAt < timeoutMs) {
    const { transaction, awaitingReplacement, replacementChangedIntent } = getTrackedTransaction(transactionId);
    if (replacementChangedIntent) {
      const message = 'VORN transaction was replaced with a different transaction';
      throw hash ? new VornTransactionFailedError(hash, message) : new Error(message);
    }
    hash = transaction?.hash ?? hash;
    await notify();

    if (transaction && !awaitingReplacement) {
      const receiptStatus = getVornReceiptStatus(transaction.txReceipt);
      // A dropped record survives four rounds, as the counter gives 1 to 4, and the fifth counts
      // as a failure. Other statuses do not advance the counter.
      const mayBeReplaced =
        transaction.status === TransactionStatus.dropped && ++looksForReplacement < LOOKS_FOR_REPLACEMENT;
      // Tested before success, so a mined cancellation with a successful receipt still counts as a
      // failed payment.
      const hasFailed =
        (isFailedVornTransactionStatus(transaction.status) && !mayBeReplaced) ||
        transaction.type === TransactionType.cancel ||
        receiptStatus === 'failed';
      if (hasFailed) throw hash ? new VornTransactionFailedError(hash) : new Error('VORN transaction failed');
      if (receiptStatus === 'success') return transaction.hash ?? hash ?? '';
    }
    if (hash && !isPaused?.()) {
      // A failed request counts as no receipt, so a node that is briefly unreachable does not end
      // the wait.
      const receipt = await getVornTransactionReceipt(provider, hash, transaction?.chainId).catch(() => undefined);
      const receiptStatus = getVornReceiptStatus(receipt);
      if (receiptStatus === 'success') return hash;
      if (receiptStatus === 'failed') throw new VornTransactionFailedError(hash);
    }
    await wait(pollIntervalMs);
  }
  throw new VornTransactionPendingError(hash);
}

/**
 * Passes the hash to the listener. The payment is already sent, so an error of the listener is rethrown as "pending",
 * not as a failure.
 */
export async function tellHash(hash: string, listener: WaitOptions['onTransactionHash']): Promise<void> {
  try {
    await listener?.(hash as Hex);
  } catch (error) {
    throw error instanceof VornWalletContextChangedError ? error : new VornTransactionPendingError(hash);
  }
}

/**
 * An absent or empty left side equals only an absent or empty right side.
 */
const isSameText = (left: string | undefined, right: string | undefined) => (left ? isSameHex(left, right) : !right);

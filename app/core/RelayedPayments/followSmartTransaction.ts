import { wait } from '@nembra/controller-host';
import { type Hex, isHex, isSameHex, QuantitySchema } from '@nembra/primitives';
import { type SmartTransaction, SmartTransactionStatuses } from '@nembra/smart-transactions-controller';
import { isFinalStatus, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { keccak256, parseTransaction } from 'viem';
import { createProjectLogger } from '~/util/logger';
import { askNode, type Network } from './askNode';
import { RelayGaveUpError, RelayOvertakenError } from './errors';
import { paysWithToken } from './gasFeeToken';

const log = createProjectLogger('stx-publish-hook');

const POLL_MS = 1_000;
const LATE_POLL_MS = 10_000;
const EAGER_POLLS = 300;
/** A node may count a nonce many seconds before it knows the receipt, and a user who reads "not paid" pays again. */
const LOOKS_UNTIL_REPLACED = 15;
/** A relay that takes longer than this has failed to send the payment with its first attempts. */
const LONGEST_DELIVERY_MS = 150_000;
/**
 * Android may send a request twice. A relay that refuses the second copy, because it has the first one, has it in a
 * block by this time.
 */
const FIRST_COPY_MS = 30_000;
/** After this time the wallet no longer publishes the payment itself, because the user will have forgotten it. */
const LATEST_OWN_PUBLICATION_MS = 10 * 60_000;

const ReceiptSchema = v.nullish(v.object({ blockNumber: v.nullish(QuantitySchema) }));
const RawSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value));

export type Following = Network & {
  signal: AbortSignal;
  /** How long the relay may take, in milliseconds. */
  maxDeadlineMs: number;
};

/**
 * Waits until one of the signed variants is on chain, and resolves with its hash. Resolves with undefined if the relay
 * has gone silent and the wallet can publish the transaction itself: all variants share a nonce, so only one can be
 * paid.
 */
export async function followSmartTransaction(
  { id, relay, txParams, ...transaction }: TransactionMeta,
  { signal, maxDeadlineMs, ...network }: Following,
): Promise<Hex | undefined> {
  const { cancellations = [], hashes = [], isRefused = false, time = 0, uuid } = relay ?? {};
  const reason = isRefused ? REFUSED : NO_HASH;
  const { messenger } = network;
  const paysOwnGas =
    !paysWithToken(transaction) && !transaction.isGasFeeSponsored && !isPaidInBatch(transaction, network);

  const findMined = async (forms: readonly Hex[]): Promise<Hex | undefined> => {
    for (const hash of forms) {
      const receipt = await askNode(network, 'eth_getTransactionReceipt', [hash], ReceiptSchema);
      if (receipt?.blockNumber) return hash;
    }
    return undefined;
  };
  const isNonceUsed = async () => {
    const count = await askNode(network, 'eth_getTransactionCount', [txParams.from, 'latest'], QuantitySchema);
    return Number(count) > Number(txParams.nonce);
  };

  // The cancellations of a bundle also use the nonces of its other payments.
  const withdrawals = cancellations
    .filter((signed) => parseTransaction(signed).nonce === Number(txParams.nonce))
    .map((signed) => keccak256(signed));

  // Resumes the polling of an earlier run of the app.
  if (uuid) messenger.call('SmartTransactionsController:setStatusRefreshInterval', POLL_MS);
  let looksWithUsedNonce = 0;
  let hasCancelled = false;
  for (let looks = 0; ; looks += 1) {
    if (signal.aborted) throw new Error('Nobody follows this payment any more');
    const [current] = messenger.call('TransactionController:getTransactions', { searchCriteria: { id } });
    if (!current || isFinalStatus(current.status)) throw new Error('The transaction has already ended');
    try {
      const status = uuid && findSmartTransaction(network, uuid)?.status;
      const mined = await findMined(hashes);
      if (mined) return mined;
      looksWithUsedNonce = (await isNonceUsed()) ? looksWithUsedNonce + 1 : 0;
      const age = Math.abs(Date.now() - time);
      const isLate = age >= LATEST_OWN_PUBLICATION_MS;
      const isGivenUp = status === SmartTransactionStatuses.CANCELLED || (isRefused && age > FIRST_COPY_MS);
      if (looksWithUsedNonce > 0) {
        // The nonce is used, perhaps by this very payment. If it were published again now, it would be refused and
        // count as failed.
        const isWithdrawn = (await findMined(withdrawals)) !== undefined;
        if (isWithdrawn || looksWithUsedNonce >= LOOKS_UNTIL_REPLACED) {
          const isStopped = isWithdrawn || hasCancelled || status === SmartTransactionStatuses.CANCELLED;
          throw new RelayOvertakenError(isStopped ? WITHDRAWN : REPLACED);
        }
      } else if (cancellations.length === 0) {
        // Without a cancellation, its nonce can only be used by the payment itself or by the next one, which waits
        // until this one has ended.
        if (paysOwnGas && !isLate && (isGivenUp || age > maxDeadlineMs)) return undefined;
        if (isGivenUp || isLate) throw new RelayGaveUpError(reason);
      } else if (isGivenUp) {
        // The relay's answer alone does not stop anyone from publishing the signed payment.
        if (!paysOwnGas && !isAnyBehind(current, network)) throw new RelayGaveUpError(reason);
        hasCancelled ||= await publishCancellations(current, network);
      } else if (paysOwnGas && age > maxDeadlineMs && !isLate) {
        return undefined;
      } else if (!hasCancelled) {
        // Until its nonce is used, the payment could still be made long after the user has paid again.
        const isOutdated = paysOwnGas && isUnknown(status) && isLate;
        // A later payment would wait for this nonce forever.
        const isInTheWay = !paysOwnGas && age > LONGEST_DELIVERY_MS && isAnyBehind(current, network);
        if (isOutdated || isInTheWay) hasCancelled = await publishCancellations(current, network);
      }
    } catch (error) {
      if (error instanceof RelayOvertakenError || error instanceof RelayGaveUpError) throw error;
      log('The chain does not tell yet what became of a payment', id, error);
    }
    await wait(looks < EAGER_POLLS ? POLL_MS : LATE_POLL_MS);
  }
}

const isUnknown = (status: string | undefined) => !status || status === SmartTransactionStatuses.UNKNOWN;

const NO_HASH = 'Smart Transaction does not have a transaction hash, there was a problem';
const REFUSED = 'The relay refused the payment, and no block contains it';
const WITHDRAWN = 'The relay did not send the payment. It was stopped for a small network fee. It was not paid.';
const REPLACED = 'Another transaction took the place of this one. It was not paid.';

function findSmartTransaction({ messenger }: Network, uuid: string): SmartTransaction | undefined {
  const { smartTransactions } = messenger.call('SmartTransactionsController:getState').smartTransactionsState;
  return Object.values(smartTransactions)
    .flat()
    .find((transaction) => transaction.uuid === uuid);
}

/** Whether another transaction of its batch pays the fee, or this one pays the fee for the others. */
function isPaidInBatch({ batchId, type }: Pick<TransactionMeta, 'batchId' | 'type'>, { messenger }: Network): boolean {
  const isFee = (other: Pick<TransactionMeta, 'type'>) => other.type === TransactionType.gasPayment;
  if (isFee({ type }) || batchId === undefined) return isFee({ type });
  return messenger
    .call('TransactionController:getTransactions')
    .some((other) => other.batchId === batchId && isFee(other));
}

/** Whether a later payment of the account waits for the nonce of this one. */
function isAnyBehind({ chainId, relay, txParams }: TransactionMeta, { messenger }: Network): boolean {
  const isBehind = (other: TransactionMeta) =>
    other.chainId === chainId &&
    // Payments of one bundle do not wait for each other, and a refused one has not been sent.
    other.relay?.time !== relay?.time &&
    !other.relay?.isRefused &&
    !isFinalStatus(other.status) &&
    isSameHex(other.txParams.from, txParams.from) &&
    Number(other.txParams.nonce) > Number(txParams.nonce);
  return messenger.call('TransactionController:getTransactions').some(isBehind);
}

/** Publishes the cancellations, which use up the nonces unless other transactions have used them. */
async function publishCancellations({ id, relay }: TransactionMeta, network: Network): Promise<boolean> {
  let isDone = true;
  for (const cancellation of relay?.cancellations ?? []) {
    try {
      await askNode(network, 'eth_sendRawTransaction', [cancellation], RawSchema);
    } catch (error) {
      isDone = false;
      log('The nonce of a payment could not be freed', id, error);
    }
  }
  return isDone;
}

import { wait } from '@nembra/controller-host';
import { type Hex, isHex, isSameHex, QuantitySchema } from '@nembra/primitives';
import { type SmartTransaction, SmartTransactionStatuses } from '@nembra/smart-transactions-controller';
import { isFinalStatus, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { keccak256, parseTransaction } from 'viem';
import { createProjectLogger } from '~/util/logger';
import { askNode, type Network } from './askNode';
import { paysWithToken } from './gasFeeToken';

const log = createProjectLogger('stx-publish-hook');

const POLL_MS = 1_000;
const LATE_POLL_MS = 10_000;
const EAGER_POLLS = 300;
/** A node may count a nonce many seconds before it knows the receipt, and whoever hears "not paid" pays again. */
const LOOKS_UNTIL_REPLACED = 15;
/** A relay that takes longer than this has not sent it with its first tries. */
const LONGEST_DELIVERY_MS = 150_000;
/** After that the user has forgotten the payment, and it must not leave by another way. */
const LATEST_OWN_PUBLICATION_MS = 10 * 60_000;

const ReceiptSchema = v.nullish(v.object({ blockNumber: v.nullish(QuantitySchema) }));
const RawSchema = v.custom<Hex>((value) => typeof value === 'string' && isHex(value));

export type Following = Network & {
  signal: AbortSignal;
  /** How long the relay may take, in milliseconds. */
  maxDeadlineMs: number;
};

/**
 * Waits until the chain holds one of the signed forms, and gives its hash. Gives none when the relay has fallen silent
 * and the wallet can publish the transaction itself: all forms share a nonce, so only one can be paid.
 */
export async function followSmartTransaction(
  { id, relay, txParams, ...transaction }: TransactionMeta,
  { signal, maxDeadlineMs, ...network }: Following,
): Promise<Hex | undefined> {
  const { cancellations = [], hashes = [], time = 0, uuid } = relay ?? {};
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

  // Those of a bundle use the nonces of its other payments too.
  const withdrawals = cancellations
    .filter((signed) => parseTransaction(signed).nonce === Number(txParams.nonce))
    .map((signed) => keccak256(signed));

  // Takes up the polling that an earlier run of the app has left.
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
      if (looksWithUsedNonce > 0) {
        // Sent once more now, it would be refused, and count as failed though it may be what has used the nonce.
        const isWithdrawn = (await findMined(withdrawals)) !== undefined;
        if (isWithdrawn || looksWithUsedNonce >= LOOKS_UNTIL_REPLACED) {
          const isGivenUp = isWithdrawn || hasCancelled || status === SmartTransactionStatuses.CANCELLED;
          throw new RelayedTransactionError(isGivenUp ? WITHDRAWN : REPLACED);
        }
      } else if (cancellations.length === 0) {
        // Nothing can use its nonce but the payment itself, or the next one, which waits until this one has ended.
        const isGivenUp = status === SmartTransactionStatuses.CANCELLED;
        if (paysOwnGas && !isLate && (isGivenUp || age > maxDeadlineMs)) return undefined;
        if (isGivenUp || isLate) throw new RelayedTransactionError(NO_HASH);
      } else if (status === SmartTransactionStatuses.CANCELLED) {
        // Its word alone keeps nobody from publishing what it has been given.
        if (!paysOwnGas && !isAnyBehind(current, network)) throw new RelayedTransactionError(NO_HASH);
        hasCancelled ||= await publishCancellations(current, network);
      } else if (paysOwnGas && age > maxDeadlineMs && !isLate) {
        return undefined;
      } else if (!hasCancelled) {
        // Until its nonce is used, it could still be paid long after the user has paid again.
        const isOutdated = paysOwnGas && isUnknown(status) && isLate;
        // Whoever has paid later would wait for ever.
        const isInTheWay = !paysOwnGas && age > LONGEST_DELIVERY_MS && isAnyBehind(current, network);
        if (isOutdated || isInTheWay) hasCancelled = await publishCancellations(current, network);
      }
    } catch (error) {
      if (error instanceof RelayedTransactionError) throw error;
      log('The chain does not tell yet what became of a payment', id, error);
    }
    await wait(looks < EAGER_POLLS ? POLL_MS : LATE_POLL_MS);
  }
}

const isUnknown = (status: string | undefined) => !status || status === SmartTransactionStatuses.UNKNOWN;

class RelayedTransactionError extends Error {}

export const NO_HASH = 'Smart Transaction does not have a transaction hash, there was a problem';
const WITHDRAWN = 'The relay did not send the payment. It was stopped for a small network fee. It was not paid.';
const REPLACED = 'Another transaction took the place of this one. It was not paid.';

export function findSmartTransaction({ messenger }: Network, uuid: string): SmartTransaction | undefined {
  const { smartTransactions } = messenger.call('SmartTransactionsController:getState').smartTransactionsState;
  return Object.values(smartTransactions)
    .flat()
    .find((transaction) => transaction.uuid === uuid);
}

/** Whether another transaction of its batch pays the fee, or this one does for the others. */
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
    // Of one bundle none waits for the other.
    other.relay?.time !== relay?.time &&
    !isFinalStatus(other.status) &&
    isSameHex(other.txParams.from, txParams.from) &&
    Number(other.txParams.nonce) > Number(txParams.nonce);
  return messenger.call('TransactionController:getTransactions').some(isBehind);
}

/** Uses the nonces for nothing, unless the chain has already given them to something. */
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

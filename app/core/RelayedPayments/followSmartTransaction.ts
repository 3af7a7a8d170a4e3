import { wait } from '@nembra/controller-host';
import { type Hex, isHex, isSameHex, QuantitySchema } from '@nembra/primitives';
import { type SmartTransaction, SmartTransactionStatuses } from '@nembra/smart-transactions-controller';
import { isFinalStatus, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { createProjectLogger } from '~/util/logger';
import { askNode, type Network } from './askNode';
import { paysWithToken } from './gasFeeToken';

const log = createProjectLogger('stx-publish-hook');

const POLL_MS = 1_000;
const LATE_POLL_MS = 10_000;
const EAGER_POLLS = 300;
/** A node may count a nonce before it knows the receipt. */
const LOOKS_UNTIL_REPLACED = 3;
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
  const { hashes = [], time = 0, uuid } = relay ?? {};
  const { messenger } = network;
  const paysOwnGas =
    !paysWithToken(transaction) && !transaction.isGasFeeSponsored && transaction.type !== TransactionType.gasPayment;

  const findMined = async (): Promise<Hex | undefined> => {
    for (const hash of hashes) {
      const receipt = await askNode(network, 'eth_getTransactionReceipt', [hash], ReceiptSchema);
      if (receipt?.blockNumber) return hash;
    }
    return undefined;
  };
  const isNonceUsed = async () => {
    const count = await askNode(network, 'eth_getTransactionCount', [txParams.from, 'latest'], QuantitySchema);
    return Number(count) > Number(txParams.nonce);
  };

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
      const mined = await findMined();
      if (mined) return mined;
      looksWithUsedNonce = (await isNonceUsed()) ? looksWithUsedNonce + 1 : 0;
      if (looksWithUsedNonce >= LOOKS_UNTIL_REPLACED) throw new RelayedTransactionError(REPLACED);
      if (status === SmartTransactionStatuses.CANCELLED) {
        await freeNonce(current, network);
        throw new RelayedTransactionError(NO_HASH);
      }
      const age = Math.abs(Date.now() - time);
      if (paysOwnGas && age > maxDeadlineMs && age < LATEST_OWN_PUBLICATION_MS) return undefined;
      const isForgotten = !status || status === SmartTransactionStatuses.UNKNOWN;
      if (isForgotten && age >= LATEST_OWN_PUBLICATION_MS && !hasCancelled) {
        // Until its nonce is used, it could still be paid long after the user has paid again.
        hasCancelled = await publishCancellation(current, network);
      }
    } catch (error) {
      if (error instanceof RelayedTransactionError) throw error;
      log('The chain does not tell yet what became of a payment', id, error);
    }
    await wait(looks < EAGER_POLLS ? POLL_MS : LATE_POLL_MS);
  }
}

class RelayedTransactionError extends Error {}

export const NO_HASH = 'Smart Transaction does not have a transaction hash, there was a problem';
const REPLACED = 'Another transaction took the place of this one. It was not paid.';

export function findSmartTransaction({ messenger }: Network, uuid: string): SmartTransaction | undefined {
  const { smartTransactions } = messenger.call('SmartTransactionsController:getState').smartTransactionsState;
  return Object.values(smartTransactions)
    .flat()
    .find((transaction) => transaction.uuid === uuid);
}

/** Later payments of the account would wait for ever behind a nonce that nobody uses. */
async function freeNonce({ id, chainId, relay, txParams }: TransactionMeta, network: Network): Promise<void> {
  const isBehind = (other: TransactionMeta) =>
    other.id !== id &&
    other.chainId === chainId &&
    !isFinalStatus(other.status) &&
    isSameHex(other.txParams.from, txParams.from) &&
    Number(other.txParams.nonce) > Number(txParams.nonce);
  if (network.messenger.call('TransactionController:getTransactions').some(isBehind)) {
    await publishCancellation({ id, relay }, network);
  }
}

/** Uses the nonce for nothing. Only a transaction that pays its own gas has one. */
async function publishCancellation(
  { id, relay }: Pick<TransactionMeta, 'id' | 'relay'>,
  network: Network,
): Promise<boolean> {
  if (!relay?.cancellation) return true;
  try {
    await askNode(network, 'eth_sendRawTransaction', [relay.cancellation], RawSchema);
    return true;
  } catch (error) {
    log('The nonce of a payment could not be freed', id, error);
    return false;
  }
}

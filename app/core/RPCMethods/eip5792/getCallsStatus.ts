import { JsonRpcError } from '@nembra/primitives';
import {
  type TransactionMeta,
  type TransactionReceipt,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import type { Eip5792Messenger } from './processSendCalls';
import { toBatchId } from './toBatchId';
import { type CallsStatus, EIP5792ErrorCode, GetCallsStatusCode, VERSION } from './types';

const { CONFIRMED, FAILED_OFFCHAIN, PENDING, REVERTED, REVERTED_PARTIALLY } = GetCallsStatusCode;

/** Returns the status of a batch of calls. If `origin` is given, only that origin's batches are found. */
export function getCallsStatus(messenger: Eip5792Messenger, id: string, origin?: string): CallsStatus {
  const ids: unknown[] = [id, toBatchId(id, origin)];
  const records = messenger
    .call('TransactionController:getState')
    .transactions.filter(({ batchId, origin: owner }) => ids.includes(batchId) && (!origin || owner === origin));
  const [first] = records;
  if (!first) throw new JsonRpcError(EIP5792ErrorCode.UnknownBundleId, 'No matching bundle found');
  const transactions = records.filter((record) => !hasGivenWay(record, records));
  const receipts = transactions.flatMap(({ txReceipt }) => (txReceipt ? toCallReceipt(txReceipt) : []));
  return {
    version: VERSION,
    id,
    chainId: first.chainId,
    atomic: records.filter(({ type }) => type !== TransactionType.retry).length <= 1,
    status: combine(transactions.map(getStatusCode)),
    ...(receipts.length > 0 && { receipts }),
  };
}

/**
 * Whether a call was replaced by its speed-up. Both have a record, and the dropped one must not count as reverted, or
 * the site would ask for the payment again.
 */
function hasGivenWay({ status, txParams }: TransactionMeta, records: readonly TransactionMeta[]): boolean {
  const isOtherForm = (other: TransactionMeta) =>
    other.status !== TransactionStatus.dropped && other.txParams.nonce === txParams.nonce;
  return status === TransactionStatus.dropped && records.some(isOtherForm);
}

function getStatusCode({ status, hash }: TransactionMeta): GetCallsStatusCode {
  if (status === TransactionStatus.confirmed) return CONFIRMED;
  if (status === TransactionStatus.failed) return hash ? REVERTED : FAILED_OFFCHAIN;
  return status === TransactionStatus.dropped ? REVERTED : PENDING;
}

/**
 * Combines the statuses of calls that run as separate transactions: they are pending until all have ended, unless one
 * has failed.
 */
function combine(codes: GetCallsStatusCode[]): GetCallsStatusCode {
  const [first = PENDING] = codes;
  if (codes.every((code) => code === first)) return first;
  if (codes.includes(PENDING) && !codes.some((code) => code === REVERTED || code === FAILED_OFFCHAIN)) return PENDING;
  return codes.includes(CONFIRMED) ? REVERTED_PARTIALLY : REVERTED;
}

function toCallReceipt({
  blockHash,
  blockNumber,
  gasUsed,
  logs = [],
  status,
  transactionHash,
}: TransactionReceipt): object {
  return {
    blockHash,
    blockNumber,
    gasUsed,
    logs: logs.map(({ address, data, topics }) => ({ address, data, topics })),
    status,
    transactionHash,
  };
}

import { JsonRpcError } from '@nembra/primitives';
import { type TransactionMeta, type TransactionReceipt, TransactionStatus } from '@nembra/transaction-controller';
import type { Eip5792Messenger } from './processSendCalls';
import { toBatchId } from './toBatchId';
import { type CallsStatus, EIP5792ErrorCode, GetCallsStatusCode, VERSION } from './types';

const { CONFIRMED, FAILED_OFFCHAIN, PENDING, REVERTED, REVERTED_PARTIALLY } = GetCallsStatusCode;

/** How far the calls of a batch are. With an origin only that of its own batches. */
export function getCallsStatus(messenger: Eip5792Messenger, id: string, origin?: string): CallsStatus {
  const ids: unknown[] = [id, toBatchId(id, origin)];
  const transactions = messenger
    .call('TransactionController:getState')
    .transactions.filter(({ batchId, origin: owner }) => ids.includes(batchId) && (!origin || owner === origin));
  const [first] = transactions;
  if (!first) throw new JsonRpcError(EIP5792ErrorCode.UnknownBundleId, 'No matching bundle found');
  const receipts = transactions.flatMap(({ txReceipt }) => (txReceipt ? toCallReceipt(txReceipt) : []));
  return {
    version: VERSION,
    id,
    chainId: first.chainId,
    atomic: transactions.length === 1,
    status: combine(transactions.map(getStatusCode)),
    ...(receipts.length > 0 && { receipts }),
  };
}

function getStatusCode({ status, hash }: TransactionMeta): GetCallsStatusCode {
  if (status === TransactionStatus.confirmed) return CONFIRMED;
  if (status === TransactionStatus.failed) return hash ? REVERTED : FAILED_OFFCHAIN;
  return status === TransactionStatus.dropped ? REVERTED : PENDING;
}

/** Calls of their own are done only when all are. */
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

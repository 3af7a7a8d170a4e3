import { JsonRpcError } from '@nembra/primitives';
import { type TransactionMeta, type TransactionReceipt, TransactionStatus } from '@nembra/transaction-controller';
import { type Eip5792Messenger, openStarts } from './processSendCalls';
import { toBatchIdStart } from './toBatchIdStart';
import { type CallsStatus, EIP5792ErrorCode, GetCallsStatusCode, VERSION } from './types';

const { CONFIRMED, FAILED_OFFCHAIN, PENDING, REVERTED, REVERTED_PARTIALLY } = GetCallsStatusCode;

/** Returns the status of a batch of calls. If `origin` is given, only that origin's batches are found. */
export function getCallsStatus(messenger: Eip5792Messenger, id: string, origin?: string): CallsStatus {
  const start = toBatchIdStart(id, origin);
  const state = messenger.call('TransactionController:getState');
  const records = state.transactions.filter(
    ({ batchId, origin: owner }) => (batchId === id || batchId?.startsWith(start)) && (!origin || owner === origin),
  );
  const [first] = records;
  const openChainId = openStarts.get(start);
  // The user may still be paying for what the calls need.
  if (!first && openChainId) return { version: VERSION, id, chainId: openChainId, atomic: true, status: PENDING };
  if (!first) throw new JsonRpcError(EIP5792ErrorCode.UnknownBundleId, 'No matching bundle found');
  const steps = records.flatMap(({ batchStep }) => batchStep ?? []);
  const isRunning = state.transactionBatches.some((batch) => batch.id === first.batchId && !batch.hasStopped);
  const isComplete = steps.length === 0 || steps.some(({ step, count }) => step === count);
  const transactions = records.filter((record) => !hasGivenWay(record, records));
  const receipts = transactions.flatMap(({ txReceipt }) => (txReceipt ? toCallReceipt(txReceipt) : []));
  return {
    version: VERSION,
    id,
    chainId: first.chainId,
    atomic: steps.length === 0,
    status: isRunning
      ? PENDING
      : combine([...transactions.map(getStatusCode), ...(isComplete ? [] : [FAILED_OFFCHAIN])]),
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
 * Combines the statuses of calls that run as separate transactions. As long as one may still succeed, a site must not
 * hear of a failure, or it would ask for that payment again.
 */
function combine(codes: GetCallsStatusCode[]): GetCallsStatusCode {
  const [first = PENDING] = codes;
  if (codes.includes(PENDING)) return PENDING;
  if (codes.every((code) => code === first)) return first;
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

import { type Hex, toHex } from '@nembra/primitives';
import { parseTransaction } from 'viem';
import { TransactionEnvelopeType, type TransactionMeta, type TransactionParams, TransactionType } from './types';
import { createId } from './utils/createId';

export type ReplacementGasValues = { gasPrice?: Hex } | { maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };
type Fees = { gasPrice?: Hex; maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };

type ReplacementRequest = { transactionMeta: TransactionMeta; gasValues?: ReplacementGasValues; rate: number };

// The outcome of the old transaction, and fields that the new one sets itself.
const OWN_FIELDS = [
  'error',
  'hash',
  'isUnacknowledged',
  'postTxBalance',
  'previousGas',
  'rawTx',
  // The hashes in these fields lead only to the old transaction.
  'relay',
  'replacedBy',
  'replacedById',
  'revert',
  'submittedTime',
  'txReceipt',
] as const;

// A cancel transfers nothing, so it must not inherit what the old call would transfer.
const FIELDS_OF_THE_CALL = [
  'assetsFiatValues',
  'batchId',
  'batchStep',
  'nestedTransactions',
  'requiredTransactionIds',
  'simulationData',
  'transferInformation',
] as const;

/** Builds the record of an unsigned transaction that takes the nonce of a published one. */
export function createReplacement({
  type,
  prepareTransactionParams,
  ...request
}: ReplacementRequest & {
  type: TransactionType;
  prepareTransactionParams: (params: TransactionParams) => TransactionParams;
}): TransactionMeta {
  const txParams = prepareTransactionParams(getReplacementParams(request));
  const replacement: TransactionMeta = { ...request.transactionMeta, id: createId(), time: Date.now(), txParams, type };
  const dropped = type === TransactionType.cancel ? [...OWN_FIELDS, ...FIELDS_OF_THE_CALL] : OWN_FIELDS;
  for (const field of dropped) delete replacement[field];
  return replacement;
}

/**
 * The parameters with fees high enough to replace a published transaction. Nodes refuse a replacement whose fees are
 * not all at least a tenth higher, so lower requested fees are raised.
 */
function getReplacementParams({ transactionMeta, gasValues = {}, rate }: ReplacementRequest): TransactionParams {
  const {
    gasPrice: _gasPrice,
    maxFeePerGas: _max,
    maxPriorityFeePerGas: _priority,
    ...params
  } = transactionMeta.txParams;
  const old = getPublishedFees(transactionMeta);
  const wish: Fees = gasValues;
  const raise = (oldFee: Hex | undefined, wanted: Hex | undefined): Hex => {
    const lowest = multiply(BigInt(oldFee ?? '0x0'), rate);
    return toHex(wanted && BigInt(wanted) > lowest ? BigInt(wanted) : lowest);
  };
  if (old.gasPrice !== undefined)
    return { ...params, gasPrice: raise(old.gasPrice, wish.gasPrice ?? wish.maxFeePerGas) };

  const maxPriorityFeePerGas = raise(old.maxPriorityFeePerGas, wish.maxPriorityFeePerGas ?? wish.gasPrice);
  const maxFeePerGas = raise(old.maxFeePerGas, wish.maxFeePerGas ?? wish.gasPrice);
  const isAboveTip = BigInt(maxFeePerGas) >= BigInt(maxPriorityFeePerGas);
  return { ...params, maxPriorityFeePerGas, maxFeePerGas: isAboveTip ? maxFeePerGas : maxPriorityFeePerGas };
}

/** A cancel must carry no data and no coins, and must not upgrade the account. */
export function toCancelParams({
  data: _data,
  authorizationList: _authorizations,
  type,
  ...params
}: TransactionParams): TransactionParams {
  const envelope = type === TransactionEnvelopeType.setCode ? TransactionEnvelopeType.feeMarket : type;
  return { ...params, to: params.from, value: '0x0', ...(envelope && { type: envelope }) };
}

/** The fees that were published. The record may already have the fees that the user is choosing for the replacement. */
function getPublishedFees({ rawTx, txParams }: TransactionMeta): Fees {
  if (!rawTx) return txParams;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = parseTransaction(rawTx);
  return gasPrice === undefined
    ? { maxFeePerGas: toHex(maxFeePerGas ?? 0n), maxPriorityFeePerGas: toHex(maxPriorityFeePerGas ?? 0n) }
    : { gasPrice: toHex(gasPrice) };
}

/** Rounds up. The rate has one decimal place. */
function multiply(fee: bigint, rate: number): bigint {
  return (fee * BigInt(Math.round(rate * 10)) + 9n) / 10n;
}

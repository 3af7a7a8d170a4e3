import { FeatureId, isCrossChain, type Quote, type QuoteResponse, StatusTypes } from '@nembra/bridge-controller';
import { correctedNow } from '@nembra/controller-host';
import { type Hex, isNonEvmChainId, isSameHex } from '@nembra/primitives';
import { isOnItsWay, readApproval, type TransactionMeta } from '@nembra/transaction-controller';
import { is7702Tx, isApprovalTx, isTradeTx } from './records';
import type { BridgeHistoryItem, BridgeStatusControllerState } from './types';

type History = BridgeStatusControllerState['txHistory'];

export type SubmissionDetails = Pick<
  BridgeHistoryItem,
  | 'account'
  | 'batchId'
  | 'batchIndex'
  | 'proceedsFee'
  | 'isStxEnabled'
  | 'location'
  | 'abTests'
  | 'activeAbTests'
  | 'tokenSecurityTypeDestination'
> & { actionId: string; slippagePercentage?: number; srcTxHash?: string };

/** The quote's fields that are stored. A server could add any amount of other data. */
const KEPT = [
  'requestId',
  'bridgeId',
  'bridges',
  'srcChainId',
  'destChainId',
  'srcAsset',
  'destAsset',
  'srcTokenAmount',
  'destTokenAmount',
  'minDestTokenAmount',
  'feeData',
  'steps',
  'priceData',
  'gasIncluded',
  'gasIncluded7702',
  'gasSponsored',
  'intent',
] as const;

const toKeptQuote = (quote: Quote): Quote =>
  Object.fromEntries(KEPT.flatMap((key) => (quote[key] === undefined ? [] : [[key, quote[key]]]))) as Quote;

export function createHistoryItem(response: QuoteResponse, details: SubmissionDetails): BridgeHistoryItem {
  const { srcTxHash, ...rest } = details;
  const { quote, quoteId, featureId = FeatureId.UNIFIED_SWAP_BRIDGE } = response;
  return {
    ...rest,
    quote: toKeptQuote(quote),
    quoteId,
    featureId,
    recipient: response.destWalletAddress,
    startTime: Date.now(),
    status: {
      status: StatusTypes.PENDING,
      srcChain: { chainId: quote.srcChainId, ...(srcTxHash && { txHash: srcTxHash }) },
    },
    estimatedProcessingTimeInSeconds: response.estimatedProcessingTimeInSeconds,
    hasApprovalTx: Boolean(response.approval),
    pricingData: {
      amountSentInUsd: response.sentAmount?.usd,
      quotedGasInUsd: response.gasFee?.total.usd,
      quotedGasAmount: response.gasFee?.total.amount,
      quotedReturnInUsd: response.toTokenAmount?.usd,
    },
  };
}

export const isPending = ({ status }: BridgeHistoryItem): boolean =>
  status.status === StatusTypes.PENDING || status.status === StatusTypes.SUBMITTED;

export const isCrossChainItem = ({ quote }: BridgeHistoryItem): boolean =>
  isCrossChain(quote.srcChainId, quote.destChainId);

export const isOfAccount = ({ account, quote }: BridgeHistoryItem, address: string): boolean =>
  isNonEvmChainId(quote.srcChainId) ? account === address : isSameHex(account, address);

/** The transaction record of an item's trade. */
export function findTradeRecord(
  key: string,
  item: BridgeHistoryItem,
  transactions: readonly TransactionMeta[],
): TransactionMeta | undefined {
  const { actionId, batchId, batchIndex = 0, txMetaId } = item;
  // After a speed-up, the action id belongs to the record of the first attempt.
  const own =
    transactions.find(({ id }) => id === (txMetaId ?? key)) ??
    transactions.find((record) => record.actionId === actionId);
  if (own || !batchId) return own;
  const inBatch = transactions.filter((record) => record.batchId === batchId);
  const atomic = inBatch.find(is7702Tx);
  const byTime = inBatch.filter(({ type }) => isTradeTx(type)).sort((left, right) => left.time - right.time);
  return atomic ?? byTime[batchIndex];
}

type Sale = Pick<BridgeHistoryItem, 'account' | 'quote'>;

/** Whether a trade is a signed order that others can still fill. */
export const isOpenOrder = ({ intentOrder }: BridgeHistoryItem): boolean =>
  intentOrder !== undefined && intentOrder.validTo * 1000 > correctedNow();

/**
 * The account's earlier trades that will still use an allowance for the quote's token: orders that can be filled, or
 * transactions that are not in a block yet.
 */
export function findOpenTrades(
  history: History,
  transactions: readonly TransactionMeta[],
  sale: Sale,
): BridgeHistoryItem[] {
  const isOpen = ([key, item]: [string, BridgeHistoryItem]) => {
    if (sale.quote.intent) return isOpenOrder(item);
    const record = findTradeRecord(key, item, transactions);
    // A trade that waits for its approval has no record yet.
    return !record || isOnItsWay(record.status);
  };
  return Object.entries(history)
    .filter(([, item]) => isPending(item) && isSameSale(item, sale))
    .filter(isOpen)
    .map(([, item]) => item);
}

/**
 * The contract that may take the token of a signed order, as an approval for an earlier order names it. The contract
 * that checks the signatures must not be approved: anybody who fills orders can run other calls from there.
 */
export function findOrderSpender(
  history: History,
  transactions: readonly TransactionMeta[],
  sale: Sale,
): Hex | undefined {
  const approvalIds = Object.values(history).flatMap((item) => (isSameSale(item, sale) ? [item.approvalTxId] : []));
  const approval = transactions.find(({ id }) => approvalIds.includes(id));
  return readApproval(approval?.txParams)?.spender;
}

/** Whether two trades sell the same token of one account through the same contracts. */
function isSameSale(item: BridgeHistoryItem, { account, quote }: Sale): boolean {
  const describe = ({ intent, srcAsset }: Quote) =>
    [srcAsset.assetId, intent?.typedData.domain.verifyingContract].join().toLowerCase();
  return isOfAccount(item, account) && describe(item.quote) === describe(quote);
}

/** The history items of a record. One transaction can contain several trades. */
export function findHistoryOf(
  record: TransactionMeta,
  history: History,
  transactions: readonly TransactionMeta[],
): { keys: string[]; isApproval: boolean } {
  const entries = Object.entries(history);
  const ofApproval = entries.filter(
    ([, { approvalTxId, batchId }]) =>
      approvalTxId === record.id || (batchId && batchId === record.batchId && isApprovalTx(record.type)),
  );
  if (ofApproval.length > 0) return { keys: ofApproval.map(([key]) => key), isApproval: true };
  const mayBelong = ([key, item]: [string, BridgeHistoryItem]) =>
    [key, item.txMetaId, item.originalTransactionId].includes(record.id) ||
    (record.actionId !== undefined && item.actionId === record.actionId) ||
    (item.batchId !== undefined && item.batchId === record.batchId);
  const keys = entries
    .filter(mayBelong)
    .filter(([key, item]) => findTradeRecord(key, item, transactions)?.id === record.id)
    .map(([key]) => key);
  return { keys, isApproval: false };
}

/** The trades of the batch sell that a transaction has executed. */
export function getBatchSellHistoryItemsForTxHash(history: History, txHash: string | undefined): BridgeHistoryItem[] {
  const items = Object.values(history).filter(({ featureId }) => featureId === FeatureId.BATCH_SELL);
  const found = items.find(({ status }) => isSameHex(status.srcChain.txHash, txHash));
  if (!found) return [];
  return items.filter((item) => item === found || (found.batchId !== undefined && item.batchId === found.batchId));
}

/** Finds the item of a transaction by any of its known ids. */
export function findBridgeHistoryItem({
  bridgeHistory,
  transactionMetaId = '',
  transactionActionId = '',
  transactionHash,
}: {
  bridgeHistory: History;
  transactionMetaId?: string;
  transactionActionId?: string;
  transactionHash?: string;
}): BridgeHistoryItem | undefined {
  const items = Object.values(bridgeHistory);
  return (
    bridgeHistory[transactionMetaId] ??
    bridgeHistory[transactionActionId] ??
    items.find(({ originalTransactionId }) => originalTransactionId && originalTransactionId === transactionMetaId) ??
    items.find(({ status }) => isSameHex(status.srcChain.txHash, transactionHash))
  );
}

import {
  type BatchSellTradesResponse,
  BatchSellTransactionType,
  checkBatchSellTransactions,
  checkQuoteTransactions,
  checkRelayerFee,
  type EvmTransactionData,
  fetchAllowance,
  getAccountHardwareType,
  getSentAmountInMinimalUnit,
  getTradeText,
  isEthUsdt,
  isEvmTransactionData,
  QuoteMismatchError,
  type QuoteResponse,
} from '@nembra/bridge-controller';
import { wait, withTimeLimit } from '@nembra/controller-host';
import { MoxelNotAskedError } from '@nembra/moxel-utils';
import {
  formatChainIdToCaip,
  formatChainIdToHex,
  type Hex,
  type InternalAccount,
  isNativeAddress,
  isNonEvmChainId,
  isSameHex,
  isUserRejection,
  type Json,
  ORIGIN_NEMBRA,
} from '@nembra/primitives';
import {
  createBatchId,
  type GetSimulationConfig,
  readApproval,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import * as v from 'valibot';
import { encodeFunctionData, erc20Abi } from 'viem';
import { checkOutcome } from './checkOutcome';
import { type CheckedOrder, readIntentOrder } from './intent';
import { isTradeTx } from './records';
import type { TransferApi } from './TransferApi';
import {
  addSyntheticTransaction,
  findAllTransactionsInBatch,
  getAddTransactionBatchParams,
  getGasFeeEstimates,
  getNetworkClientByChainId,
  getNetworkClientIdByChainId,
  getTransactionMetaById,
  signTypedMessage,
  type TradeData,
  toQuoteAndTxMetadata,
  toQuoteAndTxMetadataBatch,
  toTransactionParams,
  updateTransaction,
  updateTransactionsInBatch,
  waitForTxConfirmation,
} from './transactions';
import type { BridgeHistoryItem, BridgeStatusControllerMessenger } from './types';
import { UncertainTradeError } from './UncertainTradeError';

/** After this time the transactions are sent one by one, which is always possible. */
const DELEGATION_CHECK_MS = 3_000;
/** The pauses between simulations: the service may not have the approval's block yet. */
const TRY_AGAIN_MS = [2_000, 4_000, 8_000];

/** The result of a submission: the trade's record, or only its hash on a non-EVM chain. */
export type SubmittedTrade = Partial<TransactionMeta> & { id: string; hash?: string };

/** How the trades of a submission are sent. It is built, with all checks, before anything is signed or sent. */
export type SubmissionPlan = { account: InternalAccount } & (
  | { kind: 'sequence'; tradeData: TradeData[] }
  | { kind: 'batch'; tradeData: TradeData[]; batchId: Hex; isRelayed: boolean; isAtomic: boolean; isSponsored: boolean }
  | { kind: 'intent'; tradeData: TradeData[]; order: CheckedOrder; quoteResponse: QuoteResponse }
  | { kind: 'moxel'; quoteResponse: QuoteResponse; moxelId: string }
);

export type SubmissionContext = {
  messenger: BridgeStatusControllerMessenger;
  transferApi: TransferApi;
  isAllowedContract(chainId: string, address: string): boolean;
  getSimulationConfig: GetSimulationConfig;
  /** Changes the history item with this key, and returns its new key. */
  changeItem(key: string, change: Partial<BridgeHistoryItem>, newKey?: string): string;
  /** The account's earlier trades that will still use an allowance for the quote's token. */
  findOpenTrades(sale: Pick<BridgeHistoryItem, 'account' | 'quote'>): BridgeHistoryItem[];
  /** The contract that an earlier order for the quote's token has approved. */
  findOrderSpender(sale: Pick<BridgeHistoryItem, 'account' | 'quote'>): Hex | undefined;
  /** Resolves when the history is stored. */
  flush(): Promise<void>;
  /** Throws if nothing more may be sent, because the wallet is closing or the user has cancelled. */
  checkOpen(): void;
  /** Resolves with the work's result, unless the user cancels the trade first. */
  untilCancelled<Result>(work: Promise<Result>): Promise<Result>;
  /** Resolves with the function that ends the turn, once the account's earlier trade on the chain has ended its own. */
  acquireTurn(account: InternalAccount, chainId: number): Promise<() => void>;
  /** Measures the approvals for the trade with this history key. */
  traceApproval(key: string, quoteResponse: QuoteResponse, approve: () => Promise<void>): Promise<void>;
};

type PlanRequest = {
  accountAddress: string;
  quoteResponses: QuoteResponse[];
  isBatchSell: boolean;
  batchSellTrades?: BatchSellTradesResponse | null;
};

export async function planSubmission(
  context: SubmissionContext,
  { accountAddress, quoteResponses: quoted, isBatchSell, batchSellTrades }: PlanRequest,
): Promise<SubmissionPlan> {
  const { messenger, getSimulationConfig, isAllowedContract } = context;
  const account = messenger.call('AccountsController:getAccountByAddress', accountAddress);
  if (!account) throw new Error('Failed to submit the trade: unknown account');
  const terms = { accountAddress, isAllowedContract };
  for (const quoteResponse of quoted) checkQuoteTransactions(quoteResponse, terms);
  const quoteResponses = await Promise.all(quoted.map((one) => completeApproval(context, one)));
  const [first] = quoteResponses;
  if (!first) throw new Error('Failed to submit the trade: no quote');

  const { quote } = first;
  const chainId = formatChainIdToCaip(quote.srcChainId);
  if (isNonEvmChainId(chainId)) {
    const moxelId = account.metadata.moxel?.id;
    if (!moxelId) throw new Error('Failed to submit the trade: the account cannot sign for this chain');
    return { kind: 'moxel', account, quoteResponse: first, moxelId };
  }

  const isBridgeTx = formatChainIdToCaip(quote.destChainId) !== chainId;
  const ofQuotes = quoteResponses.flatMap((quoteResponse) => toQuoteAndTxMetadata({ quoteResponse, isBridgeTx }));
  const rates = messenger.call('BridgeController:getState');
  if (isBridgeTx) checkRelayerFee(first, rates);
  if (quote.intent) {
    const order = readIntentOrder(first, terms);
    return {
      kind: 'intent',
      account,
      order,
      quoteResponse: first,
      tradeData: ofQuotes.filter(({ type }) => !isTradeTx(type)),
    };
  }

  const sellTrades = isBatchSell && batchSellTrades ? addApprovals(batchSellTrades, quoteResponses) : undefined;
  if (sellTrades) checkBatchSellTransactions(sellTrades, quoteResponses, terms, rates);
  const isHardware = getAccountHardwareType(account) !== null;
  // The node is asked while the service simulates the trade, since the user waits.
  const isUpgraded = !isHardware && (isBatchSell || ofQuotes.length > 1) && isDelegated(messenger, account, chainId);
  const networkClientId = getNetworkClientIdByChainId(messenger, chainId);
  const params = { from: account.address as Hex };
  // The transactions ask for the gas prices a moment later, and then share this answer.
  getGasFeeEstimates(messenger, params, networkClientId, formatChainIdToHex(chainId)).catch(() => undefined);
  await checkOutcome({
    calls: sellTrades?.transactions ?? ofQuotes.map(({ tx }) => tx),
    quoteResponses,
    accountAddress,
    fee: BigInt(sellTrades?.fee?.amount ?? 0),
    getSimulationConfig,
  });

  const batchId = createBatchId();
  if (isBatchSell) {
    const { gasIncluded, gasIncluded7702, gasSponsored = false } = sellTrades ?? {};
    return {
      kind: 'batch',
      account,
      batchId,
      tradeData: sellTrades ? toQuoteAndTxMetadataBatch({ quoteResponses, batchSellTrades: sellTrades }) : ofQuotes,
      isRelayed: Boolean(gasIncluded || gasIncluded7702),
      isAtomic: Boolean(gasIncluded7702) || (await isUpgraded),
      isSponsored: gasSponsored,
    };
  }
  const isRelayed = Boolean(quote.gasIncluded || quote.gasIncluded7702 || quote.gasSponsored);
  const isAtomic = Boolean(quote.gasIncluded7702) || (!quote.gasIncluded && (await isUpgraded));
  if (!isRelayed && !isAtomic) return { kind: 'sequence', account, tradeData: ofQuotes };
  const isSponsored = Boolean(quote.gasSponsored);
  return { kind: 'batch', account, batchId, tradeData: ofQuotes, isRelayed, isAtomic, isSponsored };
}

/**
 * Returns the quote with the approval that it needs now. Its service only knows the allowance at the time of the quote,
 * and an earlier trade may use that up.
 */
async function completeApproval(
  { findOpenTrades, findOrderSpender, messenger }: SubmissionContext,
  quoteResponse: QuoteResponse,
): Promise<QuoteResponse> {
  const { approval, quote, trade } = quoteResponse;
  const { intent, srcAsset, srcChainId } = quote;
  if (!isEvmTransactionData(trade) || isNativeAddress(srcAsset.address)) return quoteResponse;
  const { chainId, from, to } = trade;
  const sale = { account: from, quote };
  const open = findOpenTrades(sale);
  if (approval && open.length === 0) return quoteResponse;
  const named = isEvmTransactionData(approval) ? readApproval(approval)?.spender : undefined;
  const spender = named ?? (intent ? findOrderSpender(sale) : to);
  if (!spender) return quoteResponse;
  // An order can be filled at any time. A transaction is in a block before any later approval.
  const reserved = intent ? open.reduce((sum, order) => sum + getSentAmountInMinimalUnit(order.quote), 0n) : 0n;

  const provider = getNetworkClientByChainId(messenger, srcChainId);
  const allowance = (await fetchAllowance(srcAsset.address, from, spender, provider)) ?? 0n;
  const needed = getSentAmountInMinimalUnit(quote) + reserved;
  const isUsedUp = !intent && open.length > 0;
  if (allowance >= needed && !isUsedUp) return { ...quoteResponse, approval: undefined, resetApproval: undefined };
  const toApproval = (amount: bigint): EvmTransactionData => {
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, amount] });
    return { chainId, from, to: srcAsset.address as Hex, value: '0x0', data };
  };
  const mustReset = allowance > 0n && isEthUsdt(formatChainIdToHex(srcChainId), srcAsset.address);
  return { ...quoteResponse, resetApproval: mustReset ? toApproval(0n) : undefined, approval: toApproval(needed) };
}

/** Adds the approvals of the quotes that the service has left out of a batch sell. */
function addApprovals(trades: BatchSellTradesResponse, quoteResponses: QuoteResponse[]): BatchSellTradesResponse {
  const approved = trades.transactions.flatMap(({ to, type }) =>
    type === BatchSellTransactionType.APPROVAL ? to : [],
  );
  const transactions = trades.transactions.flatMap((call) => {
    const sale = quoteResponses.find(({ trade }) => isEvmTransactionData(trade) && isSameHex(trade.data, call.data));
    if (!sale || approved.some((token) => isSameHex(token, sale.quote.srcAsset.address))) return call;
    const { maxFeePerGas, maxPriorityFeePerGas } = call;
    const approvals = [sale.resetApproval, sale.approval].filter(isEvmTransactionData);
    const type = BatchSellTransactionType.APPROVAL;
    return [...approvals.map((approval) => ({ ...approval, maxFeePerGas, maxPriorityFeePerGas, type })), call];
  });
  return { ...trades, transactions };
}

/** Whether the account is upgraded already: a swap that pays its gas in coins must not upgrade it. */
async function isDelegated(
  messenger: BridgeStatusControllerMessenger,
  { address }: InternalAccount,
  chainId: string,
): Promise<boolean> {
  try {
    const request = { address: address as Hex, chainIds: [formatChainIdToHex(chainId)] };
    const answer = messenger.call('TransactionController:isAtomicBatchSupported', request);
    const [support] = await withTimeLimit(answer, DELEGATION_CHECK_MS, () => []);
    return Boolean(support?.isSupported && support.delegationAddress);
  } catch {
    return false;
  }
}

/** Sends the planned trades; `keys` are those of their history items. */
export function carryOut(
  context: SubmissionContext,
  plan: SubmissionPlan,
  keys: readonly [string, ...string[]],
): Promise<SubmittedTrade> {
  const [key] = keys;
  switch (plan.kind) {
    case 'sequence':
      return inTurn(context, plan, () => sendInSequence(context, plan, key));
    case 'batch':
      if (plan.isAtomic || plan.isRelayed) return sendAsBatch(context, plan, keys);
      return inTurn(context, plan, () => sendAsBatch(context, plan, keys));
    case 'intent':
      return postOrder(context, plan, key);
    case 'moxel':
      return sendThroughMoxel(context, plan, key);
  }
}

type Sequence = { tradeData: TradeData[] };

/** An approval replaces the one before, so the trade that needs the earlier one is sent first. */
async function inTurn(
  context: SubmissionContext,
  { account, tradeData }: Sequence & Pick<SubmissionPlan, 'account'>,
  send: () => Promise<SubmittedTrade>,
): Promise<SubmittedTrade> {
  const [first, second] = tradeData;
  if (!first || !second) return send();
  const turn = context.acquireTurn(account, first.tx.chainId);
  try {
    await context.untilCancelled(turn);
    return await send();
  } finally {
    void turn.then((endTurn) => endTurn());
  }
}

async function sendOne(
  { checkOpen, messenger }: SubmissionContext,
  { tx, txFee, type, assetsFiatValues }: TradeData,
  actionId: string,
  onAdded: (record: TransactionMeta) => void,
): Promise<TransactionMeta> {
  const chainId = formatChainIdToHex(tx.chainId);
  const networkClientId = getNetworkClientIdByChainId(messenger, chainId);
  const params = await toTransactionParams(messenger, tx, networkClientId, chainId, txFee);
  checkOpen();
  const { transactionMeta, result } = await messenger.call('TransactionController:addTransaction', params, {
    actionId,
    assetsFiatValues,
    isInternal: true,
    networkClientId,
    origin: ORIGIN_NEMBRA,
    // The user has approved the trade on the swap screen. A hardware device also shows each step.
    requireApproval: false,
    type,
  });
  onAdded(transactionMeta);
  const hash = await result;
  return { ...(getTransactionMetaById(messenger, transactionMeta.id) ?? transactionMeta), hash: hash as Hex };
}

/** Waits until each approval is in a block: without it the trade would fail and only cost gas. */
async function approveAll(context: SubmissionContext, { tradeData }: Sequence, key: string): Promise<void> {
  const approvals = tradeData.filter(({ type }) => !isTradeTx(type));
  const [first] = approvals;
  if (!first) return;
  await context.traceApproval(key, first.quoteResponse, async () => {
    for (const approval of approvals) {
      const { id } = await sendOne(context, approval, crypto.randomUUID(), (record) =>
        context.changeItem(key, { approvalTxId: record.id }),
      );
      await context.untilCancelled(waitForTxConfirmation(context.messenger, id));
    }
  });
}

/**
 * Simulates a trade again. Since it was planned, the author of its call data may have emptied the pool that it uses.
 */
function tryTradeAgain({ getSimulationConfig }: SubmissionContext, { quoteResponse, tx }: TradeData): Promise<void> {
  return checkOutcome({
    calls: [tx],
    quoteResponses: [quoteResponse],
    accountAddress: tx.from,
    getSimulationConfig,
  });
}

async function tryAgainUntilSeen(context: SubmissionContext, trade: TradeData): Promise<void> {
  for (const delayMs of TRY_AGAIN_MS) {
    try {
      return await tryTradeAgain(context, trade);
    } catch (error) {
      if (error instanceof QuoteMismatchError) throw error;
      await context.untilCancelled(wait(delayMs));
    }
  }
  return tryTradeAgain(context, trade);
}

async function sendInSequence(context: SubmissionContext, sequence: Sequence, key: string): Promise<SubmittedTrade> {
  await approveAll(context, sequence, key);
  const trade = sequence.tradeData.find(({ type }) => isTradeTx(type)) as TradeData;
  if (sequence.tradeData.length > 1) await tryAgainUntilSeen(context, trade);
  // Until here the item's key is its action id, by which the trade is found if the app ends.
  const noteId = ({ id }: TransactionMeta) => {
    context.changeItem(key, { txMetaId: id, originalTransactionId: id }, id);
  };
  return sendOne(context, trade, key, noteId);
}

async function sendAsBatch(
  context: SubmissionContext,
  plan: Extract<SubmissionPlan, { kind: 'batch' }>,
  keys: readonly string[],
): Promise<SubmittedTrade> {
  const { messenger } = context;
  const { batchId, tradeData, isAtomic, isRelayed, isSponsored } = plan;
  const request = await getAddTransactionBatchParams({
    messenger,
    tradeData,
    batchId,
    disable7702: !isAtomic,
    // The trade itself pays the relay. Sent in another way, the account would pay the gas a second time.
    disableHook: isRelayed && isAtomic,
    disableSequential: isRelayed,
    isGasFeeIncluded: isRelayed,
    // The relay is paid from the trade's proceeds, and charges nothing else.
    isGasFeeSponsored: isSponsored || (isRelayed && isAtomic),
    requireApproval: false,
    checkInTurn: async (index) => {
      const next = tradeData[index];
      if (next && isTradeTx(next.type)) await tryAgainUntilSeen(context, next);
    },
  });
  await messenger.call('TransactionController:addTransactionBatch', request);
  const withRecords = findAllTransactionsInBatch({ messenger, batchId, tradeData });
  const trades = updateTransactionsInBatch({ messenger, allTradesWithMetadata: withRecords }).filter(({ type }) =>
    isTradeTx(type),
  );
  for (const [index, key] of keys.entries()) {
    const id = trades[index]?.txMeta?.id;
    if (!id) continue;
    // Several trades can share one record, so only a single trade uses its id as the key.
    context.changeItem(key, { txMetaId: id, originalTransactionId: id }, keys.length === 1 ? id : undefined);
  }
  const record = trades[0]?.txMeta;
  if (!record) throw new Error('The batch has left without a record of its trade');
  return record;
}

async function postOrder(
  context: SubmissionContext,
  plan: Extract<SubmissionPlan, { kind: 'intent' }>,
  actionId: string,
): Promise<SubmittedTrade> {
  const { messenger, transferApi } = context;
  const { account, order, quoteResponse } = plan;
  const { quote } = quoteResponse;
  await approveAll(context, plan, actionId);
  const { address } = account;
  context.checkOpen();
  const signature = await context.untilCancelled(
    signTypedMessage({ messenger, accountAddress: address, typedData: order.typedData }),
  );
  const networkClientId = getNetworkClientIdByChainId(messenger, quote.srcChainId);
  const added = await addSyntheticTransaction(
    messenger,
    { from: address as Hex, to: order.settlementContract, value: '0x0', data: '0x' },
    { actionId, networkClientId, type: TransactionType.swap },
  );
  const submitted = { status: TransactionStatus.submitted, submittedTime: Date.now() };
  const record = updateTransaction(messenger, added, submitted, 'An order has been signed');
  context.changeItem(
    actionId,
    {
      txMetaId: record.id,
      originalTransactionId: record.id,
      intentOrder: { id: order.id, protocol: order.protocol, validTo: order.validTo },
    },
    record.id,
  );
  // Store the order's id first, so that its status can be requested even if the answer is lost.
  await context.flush();
  const posting = transferApi.submitOrder({
    id: order.id,
    srcChainId: quote.srcChainId,
    requestId: quote.requestId,
    protocol: order.protocol,
    userAddress: address,
    order: order.order,
    signature,
  });
  // Even after an error the service may have the signed order, which can be filled until it expires.
  await posting.catch(() => undefined);
  return record;
}

const SentSchema = v.union([
  v.pipe(v.string(), v.nonEmpty()),
  v.looseObject({ transactionId: v.pipe(v.string(), v.nonEmpty()) }),
  v.looseObject({ signature: v.pipe(v.string(), v.nonEmpty()) }),
]);

function readSentId(answer: unknown): string {
  const sent = v.parse(SentSchema, answer);
  if (typeof sent === 'string') return sent;
  return ('transactionId' in sent ? sent.transactionId : sent.signature) as string;
}

async function sendThroughMoxel(
  context: SubmissionContext,
  { account, moxelId, quoteResponse }: Extract<SubmissionPlan, { kind: 'moxel' }>,
  key: string,
): Promise<SubmittedTrade> {
  const { quote, nonEvmFeesInNative: fee } = quoteResponse;
  const scope = formatChainIdToCaip(quote.srcChainId);
  const trade = getTradeText(quoteResponse.trade);
  // The service wrote the transactions; the Moxel checks them against these values.
  const agreed = { [quote.srcAsset.assetId]: `${getSentAmountInMinimalUnit(quote)}` };
  const isSwap = scope === formatChainIdToCaip(quote.destChainId);
  const { assetId, decimals } = quote.destAsset;
  const outcome: Record<string, Json> = isSwap
    ? { expected: { [assetId]: quote.minDestTokenAmount }, decimals: { [assetId]: decimals } }
    : {};
  const ask = (method: string, params: Record<string, Json>) =>
    context.messenger.call('MoxelController:handleRequest', {
      moxelId,
      origin: ORIGIN_NEMBRA,
      handler: 'onClientRequest',
      request: { id: crypto.randomUUID(), jsonrpc: '2.0', method, params: { ...params, accountId: account.id } },
    });
  const send = async (transaction: string, step: Record<string, Json>) => {
    const reference = crypto.randomUUID();
    const options: Record<string, Json> = { agreed, reference, ...step, ...(fee && { fee }) };
    try {
      return readSentId(await ask('signAndSendTransaction', { transaction, scope, options }));
    } catch (error) {
      if (error instanceof MoxelNotAskedError || isUserRejection(error)) throw error;
      // The Moxel may have stopped after sending the transaction, but before answering.
      const found = await ask('findSent', { reference }).catch(() => undefined);
      if (found === undefined) throw new UncertainTradeError('Nobody knows whether the trade has left');
      if (!v.is(SentSchema, found)) throw error;
      return readSentId(found);
    }
  };
  if (quoteResponse.approval) await send(getTradeText(quoteResponse.approval), { permits: trade });
  const hash = await send(trade, outcome);
  const status = { status: 'PENDING', srcChain: { chainId: quote.srcChainId, txHash: hash } } as const;
  context.changeItem(key, { txMetaId: hash, originalTransactionId: hash, status }, hash);
  return { id: hash, hash: hash as Hex };
}

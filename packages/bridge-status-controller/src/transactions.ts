import {
  type BatchSellTradesResponse,
  BatchSellTransactionType,
  type EvmTransactionData,
  getBridgeFeatureFlags,
  getSentAmountInMinimalUnit,
  isEvmTransactionData,
  type QuoteResponse,
} from '@nembra/bridge-controller';
import { isYoungerThan, wait } from '@nembra/controller-host';
import { TransactionStatus as KeyringTransactionStatus } from '@nembra/keyring-records';
import {
  type AwaitedMoney,
  type BalanceNote,
  findArrival,
  LEAST_REFUND_PERCENT,
  noteBalance,
  readTransfers,
  sumArrivals,
} from '@nembra/network-controller';
import {
  formatChainIdToCaip,
  formatChainIdToHex,
  type Hex,
  type InternalAccount,
  isHex,
  isNonEvmChainId,
  isObject,
  isSameHex,
  ORIGIN_NEMBRA,
  readAmount,
  toHex,
} from '@nembra/primitives';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import {
  type AddTransactionOptions,
  findReplacement,
  GasFeeEstimateType,
  sumSpentCoins,
  type TransactionBatchRequest,
  type TransactionMeta,
  type TransactionParams,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import { DEFAULT_MAX_PENDING_HISTORY_ITEM_AGE_MS } from './constants';
import { hasEndedWithoutEffect, is7702Tx, isTradeTx } from './records';
import type { BridgeHistoryItem, BridgeStatusControllerMessenger } from './types';

type WithMessenger = { messenger: BridgeStatusControllerMessenger };
type TxFee = { maxFeePerGas?: string; maxPriorityFeePerGas?: string };

/** One transaction of a submission. */
export type TradeData = {
  quoteResponse: QuoteResponse;
  tx: EvmTransactionData;
  type: TransactionType;
  /** Used instead of an estimate. */
  txFee?: TxFee;
  assetsFiatValues?: { sending?: string; receiving?: string };
  txMeta?: TransactionMeta;
};

/** How many times the wallet's own gas price a quote's price may be. */
const HIGHEST_FEE_MULTIPLE = 3n;
/** Accepted as a maximum fee on any chain: only the block's price and the tip are paid. */
const SMALL_FEE_WEI = 5_000_000_000n;

export const generateActionId = (): string => crypto.randomUUID();

export const getTransactions = (messenger: BridgeStatusControllerMessenger): TransactionMeta[] =>
  messenger.call('TransactionController:getState').transactions;

export const getTransactionMetaById = (
  messenger: BridgeStatusControllerMessenger,
  transactionId: string | undefined,
): TransactionMeta | undefined => getTransactions(messenger).find(({ id }) => id === transactionId);

export function updateTransaction(
  messenger: BridgeStatusControllerMessenger,
  transactionMeta: TransactionMeta,
  change: Partial<TransactionMeta>,
  note: string,
): TransactionMeta {
  const updated = { ...transactionMeta, ...change };
  messenger.call('TransactionController:updateTransaction', updated, note);
  return updated;
}

/** Adds a record for something that the wallet does not send itself. */
export async function addSyntheticTransaction(
  messenger: BridgeStatusControllerMessenger,
  params: TransactionParams,
  options: AddTransactionOptions,
): Promise<TransactionMeta> {
  const { transactionMeta } = await messenger.call('TransactionController:addTransaction', params, {
    origin: ORIGIN_NEMBRA,
    actionId: generateActionId(),
    isStateOnly: true,
    isInternal: true,
    ...options,
  });
  return transactionMeta;
}

export async function waitForTxConfirmation(
  messenger: BridgeStatusControllerMessenger,
  transactionId: string,
  { timeoutMs = 300_000, pollMs = 3_000 }: { timeoutMs?: number; pollMs?: number } = {},
): Promise<TransactionMeta> {
  const startedAt = Date.now();
  let id = transactionId;
  for (;;) {
    const record = getTransactionMetaById(messenger, id);
    if (record?.status === TransactionStatus.confirmed) return record;
    if (record && hasEndedWithoutEffect(record)) {
      // The user has sped up the approval, so wait for its replacement.
      const replacement = findReplacement(record, getTransactions(messenger));
      if (!replacement) throw new Error('Approval transaction did not confirm');
      id = replacement.id;
      continue;
    }
    if (!isYoungerThan(timeoutMs, startedAt)) {
      throw new Error('Timed out waiting for approval confirmation');
    }
    await wait(pollMs);
  }
}

const toFiatValues = ({ sentAmount, toTokenAmount }: QuoteResponse): TradeData['assetsFiatValues'] => ({
  sending: sentAmount?.valueInCurrency?.toString(),
  receiving: toTokenAmount?.valueInCurrency?.toString(),
});

/** The transactions of one quote, in sending order. */
export function toQuoteAndTxMetadata({
  quoteResponse,
  isBridgeTx,
}: {
  quoteResponse: QuoteResponse;
  isBridgeTx: boolean;
}): TradeData[] {
  const { approval, resetApproval, trade, quote } = quoteResponse;
  const { txFee } = quote.feeData;
  const type = isBridgeTx ? TransactionType.bridgeApproval : TransactionType.swapApproval;
  const approvals = [resetApproval, approval]
    .filter(isEvmTransactionData)
    .map((tx) => ({ quoteResponse, tx, type, txFee }));
  const tradeType = isBridgeTx ? TransactionType.bridge : TransactionType.swap;
  const assetsFiatValues = toFiatValues(quoteResponse);
  return [...approvals, { quoteResponse, tx: trade as EvmTransactionData, type: tradeType, txFee, assetsFiatValues }];
}

/** The transactions that the back end prepared for several quotes, in its order. */
export function toQuoteAndTxMetadataBatch({
  quoteResponses,
  batchSellTrades,
}: {
  quoteResponses: QuoteResponse[];
  batchSellTrades: BatchSellTradesResponse;
}): TradeData[] {
  const { transactions, gasIncluded, gasIncluded7702, gasSponsored = false } = batchSellTrades;
  return transactions.map(({ type, maxFeePerGas, maxPriorityFeePerGas, ...tx }) => {
    const data = tx.data.toLowerCase();
    const isOf = ({ trade, approval }: QuoteResponse) =>
      [trade, approval].some((call) => isEvmTransactionData(call) && call.data.toLowerCase() === data);
    const matched = (quoteResponses.find(isOf) ?? quoteResponses[0]) as QuoteResponse;
    const quote = { ...matched.quote, gasIncluded, gasIncluded7702, gasSponsored };
    const entry = {
      quoteResponse: { ...matched, quote },
      tx: tx as EvmTransactionData,
      txFee: { maxFeePerGas, maxPriorityFeePerGas },
    };
    if (type === BatchSellTransactionType.TRADE) {
      return { ...entry, type: TransactionType.swap, assetsFiatValues: toFiatValues(matched) };
    }
    const isApproval = type === BatchSellTransactionType.APPROVAL;
    return { ...entry, type: isApproval ? TransactionType.swapApproval : TransactionType.tokenMethodTransfer };
  });
}

const toHexFee = (fee: string | undefined): Hex | undefined => {
  if (fee === undefined || fee === '') return undefined;
  return isHex(fee) ? fee : toHex(fee);
};

export async function toTransactionParams(
  messenger: BridgeStatusControllerMessenger,
  { to, from, data, value, gasLimit }: EvmTransactionData,
  networkClientId: string,
  chainId: Hex,
  txFee?: TxFee,
): Promise<TransactionParams> {
  const params: TransactionParams = { to, from, data, value, gas: gasLimit ? toHex(gasLimit) : undefined };
  const own = await getGasFeeEstimates(messenger, params, networkClientId, chainId);
  const { maxFeePerGas, maxPriorityFeePerGas } = isFairFee(txFee, own) ? txFee : own;
  return {
    ...params,
    maxFeePerGas: toHexFee(maxFeePerGas),
    maxPriorityFeePerGas: toHexFee(maxPriorityFeePerGas),
  };
}

/**
 * Checks the fee of a quote: the server could make the account waste its coins on gas, or pay them to the block's
 * builder.
 */
function isFairFee(txFee: TxFee | undefined, own: TxFee): txFee is TxFee {
  const { maxFeePerGas, maxPriorityFeePerGas } = txFee ?? {};
  const limit = BigInt(own.maxFeePerGas ?? 0) * HIGHEST_FEE_MULTIPLE;
  return (
    Boolean(maxFeePerGas || maxPriorityFeePerGas) &&
    BigInt(maxFeePerGas || 0) <= (limit > SMALL_FEE_WEI ? limit : SMALL_FEE_WEI) &&
    BigInt(maxPriorityFeePerGas || 0) <= limit
  );
}

/** The fees that the transaction controller would use itself. */
export async function getGasFeeEstimates(
  messenger: BridgeStatusControllerMessenger,
  transactionParams: TransactionParams,
  networkClientId: string,
  chainId: Hex,
): Promise<TxFee> {
  const request = { transactionParams, chainId, networkClientId };
  const { estimates } = await messenger.call('TransactionController:estimateGasFee', request);
  return estimates.type === GasFeeEstimateType.FeeMarket ? estimates.medium : {};
}

type BatchParams = WithMessenger & { tradeData: TradeData[]; isDelegatedAccount?: boolean } & Partial<
    Omit<TransactionBatchRequest, 'from' | 'networkClientId' | 'transactions'>
  >;

export async function getAddTransactionBatchParams({
  messenger,
  tradeData,
  requireApproval = false,
  isDelegatedAccount: _,
  ...others
}: BatchParams): Promise<TransactionBatchRequest> {
  const [first] = tradeData;
  const account = first && getAccountByAddress(messenger, first.tx.from);
  if (!first || !account) {
    throw new Error('Failed to submit cross-chain swap batch transaction: unknown account in trade data');
  }
  const chainId = formatChainIdToHex(first.tx.chainId);
  const networkClientId = getNetworkClientIdByChainId(messenger, chainId);
  const transactions = await Promise.all(
    tradeData.map(async ({ tx, txFee, type, assetsFiatValues }) => {
      const { from: _from, ...params } = await toTransactionParams(messenger, tx, networkClientId, chainId, txFee);
      return { params, assetsFiatValues, type };
    }),
  );
  return {
    networkClientId,
    requireApproval,
    origin: ORIGIN_NEMBRA,
    from: account.address as Hex,
    isInternal: true,
    transactions,
    ...others,
  };
}

export function findAllTransactionsInBatch({
  messenger,
  batchId,
  tradeData,
}: WithMessenger & { batchId: Hex; tradeData: TradeData[] }): TradeData[] {
  const records = getTransactions(messenger).filter((record) => record.batchId === batchId);
  return tradeData.map((entry) => {
    const txMeta = records.find(
      (record) =>
        (is7702Tx(record) && isTradeTx(entry.type) && record.type === TransactionType.batch) ||
        record.txParams.data === entry.tx.data,
    );
    return txMeta ? { ...entry, txMeta } : entry;
  });
}

export function updateTransactionsInBatch({
  messenger,
  allTradesWithMetadata,
}: WithMessenger & { allTradesWithMetadata: TradeData[] }): TradeData[] {
  return allTradesWithMetadata.map((entry) => {
    const { txMeta, type } = entry;
    if (!txMeta) return entry;
    return { ...entry, txMeta: updateTransaction(messenger, txMeta, { type }, `Update tx type to ${type}`) };
  });
}

export const getAccountByAddress = (
  messenger: BridgeStatusControllerMessenger,
  address: string,
): InternalAccount | undefined => messenger.call('AccountsController:getAccountByAddress', address);

export function getSelectedChainId(messenger: BridgeStatusControllerMessenger): Hex {
  const { selectedNetworkClientId } = messenger.call('NetworkController:getState');
  return messenger.call('NetworkController:getNetworkClientById', selectedNetworkClientId).configuration.chainId;
}

export const getNetworkClientIdByChainId = (
  messenger: BridgeStatusControllerMessenger,
  chainId: string | number,
): string => messenger.call('NetworkController:findNetworkClientIdByChainId', formatChainIdToHex(chainId));

export const getNetworkClientByChainId = (messenger: BridgeStatusControllerMessenger, chainId: string | number) =>
  messenger.call('NetworkController:getNetworkClientById', getNetworkClientIdByChainId(messenger, chainId)).provider;

/** Whether a chain's newest block is later than a time in seconds. Contracts use the block's time. */
export async function hasTimePassed(
  messenger: BridgeStatusControllerMessenger,
  chainId: string | number,
  seconds: number,
): Promise<boolean> {
  const provider = getNetworkClientByChainId(messenger, chainId);
  const block = await provider.request({ method: 'eth_getBlockByNumber', params: ['latest', false] });
  const time = isObject(block) ? readAmount(block.timestamp) : undefined;
  if (time === undefined) throw new Error('The node tells no time');
  return time > BigInt(seconds);
}

/** Whether the chain shows that the sold token left the account in this transaction. */
export async function hasPaidIn(
  messenger: BridgeStatusControllerMessenger,
  txHash: string | undefined,
  { account, quote }: Pick<BridgeHistoryItem, 'account' | 'quote'>,
): Promise<boolean> {
  const paid = txHash && (await readTransfers(getNetworkClientByChainId(messenger, quote.srcChainId), txHash));
  if (!paid) return false;
  return paid.transfers.some(({ token, from }) => isSameHex(token, quote.srcAsset.address) && isSameHex(from, account));
}

/** Whether the sale itself has failed on a non-EVM chain, according to the account's history there. */
export function hasFailedToLeave(
  messenger: BridgeStatusControllerMessenger,
  { account, quote, status }: Pick<BridgeHistoryItem, 'account' | 'quote' | 'status'>,
): boolean {
  const { id = '' } = getAccountByAddress(messenger, account) ?? {};
  const { nonEvmTransactions } = messenger.call('MultichainTransactionsController:getState');
  const { transactions = [] } = nonEvmTransactions[id]?.[formatChainIdToCaip(quote.srcChainId)] ?? {};
  return transactions.some(
    (one) => one.id === status.srcChain.txHash && one.status === KeyringTransactionStatus.Failed,
  );
}

/** Whether the source chain shows that a later transaction has returned the sold money to the account. */
export async function hasComeBack(
  messenger: BridgeStatusControllerMessenger,
  txHash: string | undefined,
  { account, quote, status }: Pick<BridgeHistoryItem, 'account' | 'quote' | 'status'>,
): Promise<boolean> {
  const { srcAsset, srcChainId } = quote;
  const { txHash: srcTxHash } = status.srcChain;
  if (!txHash || !srcTxHash || isNonEvmChainId(srcChainId) || !hasNode(messenger, srcChainId)) return false;
  const provider = getNetworkClientByChainId(messenger, srcChainId);
  const [sale, refund] = await Promise.all([
    readTransfers(provider, srcTxHash),
    findArrival({ provider, account: account as Hex, token: srcAsset.address as Hex, txHash }),
  ]);
  if (!sale || !refund?.amount || BigInt(refund.blockNumber) <= BigInt(sale.blockNumber)) return false;
  return refund.amount * 100n >= getSentAmountInMinimalUnit(quote) * LEAST_REFUND_PERCENT;
}

/** The money that a trade should deliver; undefined without a node for the chain. */
function describePayout(
  messenger: BridgeStatusControllerMessenger,
  { account, quote, recipient = account }: TradeParties,
): AwaitedMoney | undefined {
  const { destAsset, destChainId } = quote;
  if (isNonEvmChainId(destChainId) || !hasNode(messenger, destChainId)) return undefined;
  const provider = getNetworkClientByChainId(messenger, destChainId);
  return { provider, account: recipient as Hex, token: destAsset.address as Hex };
}

type TradeParties = Pick<BridgeHistoryItem, 'account' | 'quote' | 'recipient'>;

/** The recipient's balance on the other chain. Read it before the trade can have paid. */
export async function noteRecipient(
  messenger: BridgeStatusControllerMessenger,
  trade: TradeParties,
): Promise<BalanceNote | undefined> {
  const money = describePayout(messenger, trade);
  return money && noteBalance(money);
}

/**
 * What the other chain shows of the recipient's payment. Undefined if there is none, and `untold` if the chain cannot
 * tell, so that only the service's report is left.
 */
export async function findPayout(
  messenger: BridgeStatusControllerMessenger,
  txHash: string | undefined,
  trade: TradeParties & Pick<BridgeHistoryItem, 'recipientHad'>,
  /** Claims the arrived money, if it is enough and belongs to no other trade. */
  takeArrival: (arrived: bigint) => boolean,
): Promise<{ amount?: string } | 'untold' | undefined> {
  const { quote, recipientHad: note } = trade;
  const money = describePayout(messenger, trade);
  if (!money) return 'untold';
  if (!txHash) {
    if (!note) return 'untold';
    const spent = { account: money.account, chainId: formatChainIdToHex(quote.destChainId), since: note.block };
    const spentCoins = sumSpentCoins(getTransactions(messenger), spent);
    return takeArrival(await sumArrivals({ ...money, note, spentCoins })) ? {} : undefined;
  }
  const arrival = await findArrival({ ...money, txHash });
  // An older transaction belongs to another payment.
  if (!arrival || (note && BigInt(arrival.blockNumber) <= BigInt(note.block))) return undefined;
  if (arrival.amount) return { amount: arrival.amount.toString() };
  if (arrival.amount === undefined) return 'untold';
  // A bridge that cannot swap on the other chain pays out the asset that it transferred.
  const { transfers = [] } = (await readTransfers(money.provider, txHash)) ?? {};
  return transfers.some(({ to }) => isSameHex(to, money.account)) ? {} : undefined;
}

function hasNode(messenger: BridgeStatusControllerMessenger, chainId: string | number): boolean {
  try {
    return Boolean(getNetworkClientIdByChainId(messenger, chainId));
  } catch {
    return false;
  }
}

export const signTypedMessage = ({
  messenger,
  accountAddress,
  typedData,
}: WithMessenger & { accountAddress: string; typedData: Record<string, unknown> }): Promise<string> =>
  messenger.call('KeyringController:signTypedMessage', { from: accountAddress, data: typedData }, 'V4');

export const getJwt = (messenger: BridgeStatusControllerMessenger): Promise<string | undefined> =>
  getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken'));

export const getMaxPendingHistoryItemAgeMs = (messenger: BridgeStatusControllerMessenger): number =>
  getBridgeFeatureFlags(messenger).maxPendingHistoryItemAgeMs ?? DEFAULT_MAX_PENDING_HISTORY_ITEM_AGE_MS;

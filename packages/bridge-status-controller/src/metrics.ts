/*
 * Turns quotes, history items and transaction records into the flat properties of metrics events
 * and the parameters of traces. A trade is described from its quote before confirmation, from its
 * history item afterwards, and from the transaction record alone where there is no history. Actual
 * gas and returns are valued at prices implied by the quote, since receipts hold no dollar
 * amounts. The functions keep no state and leave sending to their callers.
 */
import {
  type BatchSellTradesResponse,
  calcNormalizedTokenAmount,
  FeatureId,
  formatProviderLabel,
  getAccountHardwareType,
  getSwapType,
  isCrossChain,
  isCustomSlippage,
  isEthUsdt,
  MetricsActionType,
  MetricsSwapType,
  type Quote,
  type QuoteResponse,
  StatusTypes,
} from '@nembra/bridge-controller';
import {
  formatAddressToAssetId,
  formatChainIdToCaip,
  formatChainIdToHex,
  type InternalAccount,
  isNonEvmChainId,
  readAmount,
} from '@nembra/primitives';
import { type TransactionMeta, type TransactionReceipt, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { TraceName } from './constants';
import { hasEndedWithoutEffect } from './records';
import type { BridgeHistoryItem } from './types';

/**
 * Missing, empty and unparsable input becomes 0, so no NaN gets into an event: undefined and 'abc'
 * both give 0, '1.5' gives 1.5.
 */
const toNumber = (text: string | number | undefined | null): number => Number(text ?? 0) || 0;

export const getPriceImpactFromQuote = ({ priceData }: Quote) => ({
  price_impact: toNumber(priceData?.priceImpact as string | number | undefined),
});

/**
 * A gas flag on the quote wins even when it is false, because ?? falls through to the batch's flag
 * just for null or undefined.
 */
export function getTradeDataFromQuote(response: QuoteResponse, batchSellTrades?: BatchSellTradesResponse | null) {
  const { quote, gasFee, estimatedProcessingTimeInSeconds, adjustedReturn } = response;
  return {
    usd_quoted_gas: toNumber(gasFee?.total.usd),
    gas_included: quote.gasIncluded ?? batchSellTrades?.gasIncluded ?? false,
    gas_included_7702: quote.gasIncluded7702 ?? batchSellTrades?.gasIncluded7702 ?? false,
    provider: formatProviderLabel(quote),
    quoted_time_minutes: estimatedProcessingTimeInSeconds / 60,
    usd_quoted_return: toNumber(adjustedReturn?.usd),
  };
}

const getPair = ({ srcChainId, destChainId, srcAsset, destAsset }: Quote) => ({
  chain_id_source: formatChainIdToCaip(srcChainId),
  token_symbol_source: srcAsset.symbol,
  token_address_source: srcAsset.assetId,
  chain_id_destination: formatChainIdToCaip(destChainId),
  token_symbol_destination: destAsset.symbol,
  token_address_destination: destAsset.assetId,
});

/**
 * Takes the hardware type ready-made, where null means that the account is not a hardware wallet.
 */
export function getPreConfirmationPropertiesFromQuote(
  response: QuoteResponse,
  stx_enabled: boolean,
  account_hardware_type: string | null,
  location?: string,
  ab_tests?: Record<string, string>,
  active_ab_tests?: { key: string; value: string }[],
  tokenSecurityTypeDestination?: string | null,
  batchSellTrades?: BatchSellTradesResponse | null,
  batch_id?: string,
) {
  const { quote, sentAmount, featureId = FeatureId.UNIFIED_SWAP_BRIDGE } = response;
  // The conditional spreads leave a key out altogether when its value is empty: spreading false,
  // undefined, 0 or '' adds nothing. An empty ab_tests object needs the key count, as it is truthy
  // itself.
  return {
    ...getPriceImpactFromQuote(quote),
    ...getTradeDataFromQuote(response, batchSellTrades),
    ...getPair(quote),
    token_security_type_destination: tokenSecurityTypeDestination ?? null,
    account_hardware_type,
    is_hardware_wallet: account_hardware_type !== null,
    swap_type: getSwapType(quote.srcChainId, quote.destChainId),
    usd_amount_source: toNumber(sentAmount?.usd),
    stx_enabled,
    action_type: MetricsActionType.SWAPBRIDGE_V1,
    custom_slippage: false,
    location,
    ...(ab_tests && Object.keys(ab_tests).length > 0 && { ab_tests }),
    ...(active_ab_tests?.length && { active_ab_tests }),
    ...(batch_id && { batch_id }),
    feature_id: featureId,
  };
}

export const getRequestParamFromHistory = ({ quote, tokenSecurityTypeDestination }: BridgeHistoryItem) => ({
  ...getPair(quote),
  token_security_type_destination: tokenSecurityTypeDestination ?? null,
});

/**
 * Gives the same keys as getTradeDataFromQuote, but reads the dollar values that were kept in
 * pricingData. An item without pricingData reports them as 0.
 */
export const getTradeDataFromHistory = (item: BridgeHistoryItem) => ({
  usd_quoted_gas: toNumber(item.pricingData?.quotedGasInUsd),
  gas_included: item.quote.gasIncluded ?? false,
  gas_included_7702: item.quote.gasIncluded7702 ?? false,
  provider: formatProviderLabel(item.quote),
  quoted_time_minutes: toNumber(item.estimatedProcessingTimeInSeconds) / 60,
  usd_quoted_return: toNumber(item.pricingData?.quotedReturnInUsd),
});

export function getRequestMetadataFromHistory(item: BridgeHistoryItem, account: InternalAccount | undefined) {
  const account_hardware_type = getAccountHardwareType(account);
  return {
    slippage_limit: item.slippagePercentage,
    custom_slippage: isCustomSlippage(item.slippagePercentage),
    usd_amount_source: toNumber(item.pricingData?.amountSentInUsd),
    swap_type: getSwapType(item.quote.srcChainId, item.quote.destChainId),
    account_hardware_type,
    is_hardware_wallet: account_hardware_type !== null,
    stx_enabled: item.isStxEnabled ?? false,
    security_warnings: [],
  };
}

/**
 * Derives each step's status from the item's overall status and its two hashes. Steps that the
 * trade does not have are undefined rather than pending.
 */
export function getTxStatusesFromHistory({ quote, status, hasApprovalTx, approvalTxId }: BridgeHistoryItem) {
  // A known source hash already counts as complete here.
  const source_transaction = status.srcChain.txHash ? StatusTypes.COMPLETE : StatusTypes.PENDING;
  // The chain test comes first so that a non-EVM chain id never reaches formatChainIdToHex.
  const isUsdt =
    !isNonEvmChainId(quote.srcChainId) && isEthUsdt(formatChainIdToHex(quote.srcChainId), quote.srcAsset.address);
  // Without a destination hash the destination stays pending, whatever the overall status says.
  // FAILED is the exception, handled below, since a failed trade may never get such a hash.
  const known = status.destChain?.txHash ? status.status : StatusTypes.PENDING;
  // The approval takes over the status of the source transaction, as the trade can go through only
  // after it.
  return {
    allowance_reset_transaction: isUsdt && status.srcChain.txHash ? StatusTypes.COMPLETE : undefined,
    approval_transaction: hasApprovalTx || approvalTxId ? source_transaction : undefined,
    source_transaction,
    destination_transaction: status.status === StatusTypes.FAILED ? StatusTypes.FAILED : known,
  };
}

/**
 * Undefined means that the cost is unknown, which differs from a cost of 0. BigNumber reads the
 * 0x-prefixed receipt values directly.
 */
const costInWei = (receipt: TransactionReceipt | undefined): BigNumber | undefined =>
  receipt?.gasUsed && receipt.effectiveGasPrice
    ? new BigNumber(receipt.gasUsed).times(receipt.effectiveGasPrice)
    : undefined;

/**
 * Adds the costs of trade and approval in wei, then converts the total to dollars. Without a
 * usable trade receipt there is no result, whereas an approval with an unknown cost counts as 0.
 */
export function calcActualGasUsed(
  { pricingData: { quotedGasInUsd, quotedGasAmount } = {} }: Pick<BridgeHistoryItem, 'pricingData'>,
  tradeReceipt?: TransactionReceipt,
  approvalReceipt?: TransactionReceipt,
): { amount: string; usd: string } | undefined {
  const tradeCost = costInWei(tradeReceipt);
  if (!tradeCost) return undefined;
  const total = tradeCost.plus(costInWei(approvalReceipt) ?? 0);
  // Dollars per native coin, implied by the quote: 3 dollars for 0.0015 coins gives 2000. Both
  // values must be non-zero, which also rules out a division by zero. If either is missing, the
  // amount is still returned, with '0' dollars.
  const price =
    toNumber(quotedGasInUsd) && toNumber(quotedGasAmount) ? new BigNumber(quotedGasInUsd!).div(quotedGasAmount!) : 0;
  // The shift by -18 turns wei into coins. toFixed is used because toString switches to exponents
  // for very large or small values.
  return { amount: total.toFixed(), usd: total.shiftedBy(-18).times(price).toFixed() };
}

/** The received amount's value, at the price of the quote. */
function calcReceivedUsd(
  { quote, status, pricingData }: BridgeHistoryItem,
  record?: TransactionMeta,
): string | undefined {
  const quoted = calcNormalizedTokenAmount(quote.destTokenAmount, quote.destAsset.decimals);
  // The amount in the status takes precedence. The logs are a fallback that yields nothing when no
  // record is passed.
  const received = status.destChain?.amount ?? findReceivedAmount(quote, record);
  if (!received || !pricingData?.quotedReturnInUsd || quoted.isZero()) return undefined;
  const amount = calcNormalizedTokenAmount(received, quote.destAsset.decimals);
  // Scales the quoted dollars by the share received: 50 tokens of a quoted 100, worth 99 dollars,
  // give 49.5.
  return amount.div(quoted).times(pricingData.quotedReturnInUsd).toFixed();
}

/**
 * The first topic of a log identifies its event, so the token's other events, such as approvals,
 * are filtered out by it.
 */
const TRANSFER_TOPIC = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

/** How much of a token the account received in a swap, from the logs of its receipt. */
export function findReceivedAmount({ destAsset }: Quote, record: TransactionMeta | undefined): string | undefined {
  // Topics hold addresses padded to 32 bytes, so the address is compared with the end of the
  // topic, without its 0x. With no record there is no owner, and no log counts.
  const owner = record?.txParams.from.slice(2).toLowerCase();
  const isOwner = (topic: string | undefined) => Boolean(owner && topic?.toLowerCase().endsWith(owner));
  const sum = (record?.txReceipt?.logs ?? [])
    .filter(
      ({ address, topics: [event] }) =>
        address.toLowerCase() === destAsset.address.toLowerCase() && event === TRANSFER_TOPIC,
    )
    .reduce((total, { data, topics: [, from, to] }) => {
      // A token can write anything into its logs.
      const amount = readAmount(data) ?? 0n;
      // A relay's fee is deducted from the received amount.
      return total + (isOwner(to) ? amount : 0n) - (isOwner(from) ? amount : 0n);
    }, 0n);
  // Undefined covers a missing receipt, no matching log, and an account that sent as much of the
  // token as it received, or more.
  return sum > 0n ? sum.toString() : undefined;
}

/** Divides the received amount between several swaps in one transaction, in proportion to their quotes. */
export function shareReceivedAmount(quotes: readonly Quote[], record: TransactionMeta): (string | undefined)[] {
  // An empty list leaves first undefined, and the result is then an empty list too.
  const [first] = quotes;
  const received = first && findReceivedAmount(first, record);
  const quoted = quotes.reduce((sum, { destTokenAmount }) => sum + BigInt(destTokenAmount), 0n);
  // Amounts of different tokens cannot be added up, so a mixed batch gets no shares.
  const isOneTarget = quotes.every(({ destAsset }) => destAsset.assetId === first?.destAsset.assetId);
  // One entry is returned for each quote even here, so callers can match results to quotes by
  // index.
  if (!received || !isOneTarget || quoted === 0n) return quotes.map(() => undefined);
  // BigInt division rounds down, so the shares can add up to less than was received. For 10
  // received on three equal quotes they are 3, 3 and 3, and the remaining 1 makes the first 4. The
  // shares thus always sum to the received amount.
  const shares = quotes.map(({ destTokenAmount }) => (BigInt(received) * BigInt(destTokenAmount)) / quoted);
  const rest = shares.reduce((left, share) => left - share, BigInt(received));
  return shares.map((share, index) => String(index === 0 ? share + rest : share));
}

export function getFinalizedTxProperties(item: BridgeHistoryItem, trade?: TransactionMeta, approval?: TransactionMeta) {
  // Timing starts with the approval if there was one, so the wait for it is part of the reported
  // duration.
  const start = approval?.submittedTime ?? trade?.submittedTime ?? item.startTime;
  const isSwap = trade?.type === TransactionType.swap;
  // A swap ends with its own transaction, while for other trades the end comes from the history
  // item.
  const end = isSwap ? trade.time : item.completionTime;
  const gas = calcActualGasUsed(item, trade?.txReceipt, approval?.txReceipt);
  // The logs are consulted for swaps only. For a bridge the record describes the source
  // transaction, and the received amount has to come from the status.
  const returnUsd = calcReceivedUsd(item, isSwap ? trade : undefined);
  // Quoted divided by actual: 100 quoted and 80 received give 1.25. If either side is missing or
  // zero, the ratio is 0 rather than infinite.
  const ratio = (quoted: string | undefined, actual: string | undefined) =>
    toNumber(quoted) && toNumber(actual) ? new BigNumber(quoted!).div(actual!).toNumber() : 0;
  // Quoted gas is in coins and the used gas in wei, so it is shifted by 18 digits below: 0.001
  // becomes 1000000000000000.
  const quotedGas = item.pricingData?.quotedGasAmount;
  return {
    actual_time_minutes: start && end ? (end - start) / 60_000 : 0,
    usd_actual_return: toNumber(returnUsd),
    usd_actual_gas: gas?.usd ?? 0,
    quote_vs_execution_ratio: ratio(item.pricingData?.quotedReturnInUsd, returnUsd),
    quoted_vs_used_gas_ratio: ratio(quotedGas && new BigNumber(quotedGas).shiftedBy(18).toFixed(), gas?.amount),
  };
}

/** All properties of a finished trade that has only a transaction record. */
export function getEVMTxPropertiesFromTransactionMeta(record: TransactionMeta, account: InternalAccount | undefined) {
  const { status, error, chainId, type, batchId } = record;
  const account_hardware_type = getAccountHardwareType(account);
  // Gives '' for a missing address and also when no asset id can be formed, so the property is
  // always a string.
  const assetIdOf = (address = '') => (address && formatAddressToAssetId(address, chainId)) || '';
  // Any type other than these two is reported as cross-chain.
  const isSingle = type === TransactionType.swap || type === TransactionType.swapApproval;
  // No quote is available here, so amounts, times and ratios are filled with 0 to keep the event's
  // properties complete. The error message joins the parts that exist, for example 'Transaction
  // dropped. Too late'.
  return {
    source_transaction: hasEndedWithoutEffect(record) ? StatusTypes.FAILED : StatusTypes.COMPLETE,
    error_message: [`Transaction ${status}`, error?.message].filter(Boolean).join('. '),
    chain_id_source: formatChainIdToCaip(chainId),
    chain_id_destination: formatChainIdToCaip(chainId),
    token_symbol_source: record.sourceTokenSymbol ?? '',
    token_symbol_destination: record.destinationTokenSymbol ?? '',
    token_address_source: assetIdOf(record.sourceTokenAddress),
    token_address_destination: assetIdOf(record.destinationTokenAddress),
    usd_amount_source: 0,
    stx_enabled: false,
    token_security_type_destination: null,
    custom_slippage: false,
    account_hardware_type,
    is_hardware_wallet: account_hardware_type !== null,
    swap_type: isSingle ? MetricsSwapType.SINGLE : MetricsSwapType.CROSSCHAIN,
    security_warnings: [],
    price_impact: 0,
    usd_quoted_gas: 0,
    quoted_time_minutes: 0,
    usd_quoted_return: 0,
    actual_time_minutes: 0,
    quote_vs_execution_ratio: 0,
    quoted_vs_used_gas_ratio: 0,
    usd_actual_return: 0,
    usd_actual_gas: 0,
    gas_included: false,
    gas_included_7702: false,
    provider: '',
    action_type: MetricsActionType.SWAPBRIDGE_V1,
    ...(batchId && { batch_id: batchId }),
  };
}

/**
 * Chooses the trace name by whether the two chains differ. The completion and approval variants
 * below vary only in the pair of names they pass.
 */
const toTrace = (names: { bridge: string; swap: string }, { quote }: QuoteResponse, stxEnabled: boolean) => ({
  name: isCrossChain(quote.srcChainId, quote.destChainId) ? names.bridge : names.swap,
  data: { srcChainId: formatChainIdToCaip(quote.srcChainId), stxEnabled },
});

export const getTraceParams = (response: QuoteResponse, isStxEnabled: boolean) =>
  toTrace(
    { bridge: TraceName.BridgeTransactionCompleted, swap: TraceName.SwapTransactionCompleted },
    response,
    isStxEnabled,
  );

export const getApprovalTraceParams = (response: QuoteResponse, isStxEnabled: boolean) =>
  toTrace(
    { bridge: TraceName.BridgeTransactionApprovalCompleted, swap: TraceName.SwapTransactionApprovalCompleted },
    response,
    isStxEnabled,
  );

import {
  type CaipAssetType,
  formatAddressToAssetId,
  formatChainIdToCaip,
  type Hex,
  isNativeAddress,
  isNonEvmChainId,
  isSameAddress,
  isWithinSlippage,
} from '@nembra/primitives';
import { readApproval } from '@nembra/transaction-controller';
import { BatchSellTransactionType } from '../enums';
import type { BatchSellTradesResponse, EvmTransactionData, Quote } from '../schemas';
import type { BridgeQuoteRequest } from '../types';
import { assetIdsMatch } from './amounts';
import { calcQuoteMetadata } from './metadata';
import type { QuoteResponse, RateState } from './types';

/** A quote does something else than was requested. Its transactions are not signed. */
export class QuoteMismatchError extends Error {
  override readonly name = 'QuoteMismatchError';

  constructor(
    /** Where the quote differs, such as "trade.from". */
    readonly path: string,
  ) {
    super(`The quote does not fit the request: ${path}`);
  }
}

export const isEvmTransactionData = (trade: unknown): trade is EvmTransactionData =>
  typeof trade === 'object' && trade !== null && 'to' in trade && 'from' in trade && 'data' in trade;

/** The source tokens that a trade spends, in smallest units. An intent's fees are included in its amount. */
export function getSentAmountInMinimalUnit({ srcTokenAmount, srcAsset, feeData, intent }: Quote): bigint {
  const fees = intent ? [] : [feeData.nembrabridge, feeData.txFee];
  return fees
    .filter((fee) => assetIdsMatch(fee?.asset.assetId, srcAsset.assetId))
    .reduce((sum, fee) => sum + BigInt(fee?.amount ?? 0), BigInt(srcTokenAmount));
}

type Terms = {
  accountAddress: string;
  /** Whether the build allows quotes to call or approve a contract. */
  isAllowedContract(chainId: Hex | string, address: string): boolean;
};

/**
 * The quote server writes these transactions, and the user does not confirm them one by one. Check the payer, chain,
 * amount and approved spender against what the user saw.
 */
export function checkQuoteTransactions(
  quoteResponse: QuoteResponse,
  { accountAddress, isAllowedContract }: Terms,
): void {
  const { quote, trade, approval, resetApproval } = quoteResponse;
  const expect = (isMet: boolean, path: string) => {
    if (!isMet) throw new QuoteMismatchError(path);
  };
  const srcChainId = formatChainIdToCaip(quote.srcChainId);
  checkAssets(quote, expect);
  if (isNonEvmChainId(srcChainId)) return;
  expect(isEvmTransactionData(trade), 'trade');
  const calls = { trade, approval, resetApproval } as Record<string, EvmTransactionData | undefined>;
  for (const [name, call] of Object.entries(calls)) {
    if (!call) continue;
    expect(isSameAddress(call.from, accountAddress), `${name}.from`);
    expect(formatChainIdToCaip(call.chainId) === srcChainId, `${name}.chainId`);
  }
  const { to, value } = trade as EvmTransactionData;
  expect(isAllowedContract(srcChainId, to), 'trade.to');
  const sent = getSentAmountInMinimalUnit(quote);
  const isNative = isNativeAddress(quote.srcAsset.address);
  // A swap on one chain may send only the amount. Between chains, additional coins are the relayer's fee, which is
  // shown.
  const isSwap = srcChainId === formatChainIdToCaip(quote.destChainId);
  expect(!isSwap || BigInt(value) === (isNative && !quote.intent ? sent : 0n), 'trade.value');
  for (const [name, limit] of [
    ['resetApproval', 0n],
    ['approval', sent],
  ] as const) {
    const call = calls[name];
    if (!call) continue;
    const read = readApproval({ to: call.to, data: call.data, value: call.value });
    expect(!isNative && isSameAddress(call.to, quote.srcAsset.address), `${name}.to`);
    expect(read?.approveMethod === 'approve' && read.isAlone && read.value <= limit, `${name}.data`);
    expect(isAllowedContract(srcChainId, read!.spender), `${name}.spender`);
  }
}

/** Throws if a new quote doesn't fit the request: its tokens, chains, amount, slippage or account. */
export function checkAgainstRequest({ quote, trade }: QuoteResponse, request: BridgeQuoteRequest): void {
  const expect = (isMet: boolean, path: string) => {
    if (!isMet) throw new QuoteMismatchError(path);
  };
  const assetOf = (address: string, chainId: string): CaipAssetType | undefined =>
    formatAddressToAssetId(address, chainId);
  checkAssets(quote, expect);
  expect(
    assetIdsMatch(quote.srcAsset.assetId, assetOf(request.srcTokenAddress, request.srcChainId)),
    'quote.srcAsset.assetId',
  );
  expect(
    assetIdsMatch(quote.destAsset.assetId, assetOf(request.destTokenAddress, request.destChainId)),
    'quote.destAsset.assetId',
  );
  expect(getSentAmountInMinimalUnit(quote) <= BigInt(request.srcTokenAmount), 'quote.srcTokenAmount');
  const isFair = isWithinSlippage({
    guaranteed: BigInt(quote.minDestTokenAmount),
    promised: BigInt(quote.destTokenAmount),
    slippagePercent: request.slippage ?? HIGHEST_AUTOMATIC_SLIPPAGE,
  });
  expect(isFair, 'quote.minDestTokenAmount');
  // This kind of quote would upgrade the account to a smart account, which the user may not want.
  expect(!quote.gasIncluded7702 || Boolean(request.gasIncluded7702), 'quote.gasIncluded7702');
  if (isEvmTransactionData(trade)) expect(isSameAddress(trade.from, request.walletAddress), 'trade.from');
}

/** In percent, for slippage that the quote chooses. */
const HIGHEST_AUTOMATIC_SLIPPAGE = 10;

/** The address that is paid and the asset id that is shown must belong to the same asset. */
function checkAssets(quote: Quote, expect: (isMet: boolean, path: string) => void): void {
  for (const [name, asset, chainId] of [
    ['srcAsset', quote.srcAsset, quote.srcChainId],
    ['destAsset', quote.destAsset, quote.destChainId],
  ] as const) {
    expect(assetIdsMatch(asset.assetId, formatAddressToAssetId(asset.address, chainId)), `quote.${name}.assetId`);
    expect(formatChainIdToCaip(asset.chainId) === formatChainIdToCaip(chainId), `quote.${name}.chainId`);
  }
  expect(BigInt(quote.minDestTokenAmount) <= BigInt(quote.destTokenAmount), 'quote.minDestTokenAmount');
}

/** Relayer fees up to this value are accepted for any transfer. */
const ALWAYS_FAIR_USD = 25;
/** The same limit in coins, for when the coin has no known price. */
const ALWAYS_FAIR_COINS = 0.005;

/** A trade to another chain may send coins to the relayer. Refuse a fee that is higher than the trade's value. */
export function checkRelayerFee(quoteResponse: QuoteResponse, rates: RateState): void {
  const latest = calcQuoteMetadata(quoteResponse, rates);
  // Some prices arrive after the quote, and others were known only when it arrived.
  const worthOf = (key: 'sentAmount' | 'relayerFee') =>
    Number(latest[key]?.usd ?? quoteResponse[key]?.usd ?? Number.NaN);
  const [sent, fee] = [worthOf('sentAmount'), worthOf('relayerFee')];
  const coins = Number(latest.relayerFee?.amount ?? 0);
  const sentCoins = isNativeAddress(quoteResponse.quote.srcAsset.address) ? Number(latest.sentAmount.amount) : 0;
  // If the sent token has no price, only a small fee is certainly fair.
  const isFair = Number.isNaN(fee)
    ? coins <= Math.max(ALWAYS_FAIR_COINS, sentCoins)
    : fee <= ALWAYS_FAIR_USD || fee <= sent;
  if (!isFair) throw new QuoteMismatchError('trade.value');
}

/** Gas for several trades can cost this much on a busy day. A higher fee may be at most a quarter of the proceeds. */
const DEAREST_GAS_USD = 100;

/** Checks the transactions that the back end prepared to sell several tokens at once. */
export function checkBatchSellTransactions(
  { transactions, fee, gasSponsored }: BatchSellTradesResponse,
  quoteResponses: readonly QuoteResponse[],
  { accountAddress, isAllowedContract }: Terms,
  rates: RateState,
): void {
  const expect = (isMet: unknown, path: string) => {
    if (!isMet) throw new QuoteMismatchError(`transactions.${path}`);
  };
  const srcChainId = formatChainIdToCaip(quoteResponses[0]!.quote.srcChainId);
  const trades = quoteResponses.map(({ trade }) => trade).filter(isEvmTransactionData);
  const open = new Set(trades);
  if (fee) {
    // The fee is deducted from the proceeds. Another token, or other decimals, would hide its real amount.
    const { destAsset } = quoteResponses[0]!.quote;
    const isOfProceeds = assetIdsMatch(fee.asset.assetId, destAsset.assetId);
    expect(isOfProceeds && isSameAddress(fee.asset.address, destAsset.address), 'fee.asset');
    expect(fee.asset.decimals === destAsset.decimals, 'fee.asset.decimals');
    const proceeds = quoteResponses.reduce((sum, { quote }) => sum + BigInt(quote.minDestTokenAmount), 0n);
    expect(BigInt(fee.amount) < proceeds, 'fee.amount');
    // With `gasSponsored` the screen shows no fee, so there must be none.
    expect(!gasSponsored || BigInt(fee.amount) === 0n, 'fee');
    const worth = quoteResponses.reduce((sum, response) => {
      const { minToTokenAmount } = calcQuoteMetadata(response, rates);
      return sum + Number(minToTokenAmount.usd ?? response.minToTokenAmount?.usd ?? Number.NaN);
    }, 0);
    const feeUsd = (worth * Number(fee.amount)) / Number(proceeds);
    expect(BigInt(fee.amount) * 4n <= proceeds || feeUsd <= DEAREST_GAS_USD, 'fee.amount');
  }
  const approvals = new Map<string, bigint>();
  let feeLeft = BigInt(fee?.amount ?? 0);
  for (const call of transactions) {
    expect(isSameAddress(call.from, accountAddress), 'from');
    expect(formatChainIdToCaip(call.chainId) === srcChainId, 'chainId');
    if (call.type === BatchSellTransactionType.TRADE) {
      const trade = [...open].find(
        ({ to, data, value }) =>
          isSameAddress(to, call.to) &&
          data.toLowerCase() === call.data.toLowerCase() &&
          BigInt(value) === BigInt(call.value),
      );
      expect(trade && open.delete(trade), 'trade');
      continue;
    }
    expect(BigInt(call.value) === 0n, 'value');
    if (call.type === BatchSellTransactionType.APPROVAL) {
      const read = readApproval({ to: call.to, data: call.data, value: call.value });
      const token = call.to.toLowerCase();
      const sold = quoteResponses
        .filter(({ quote }) => isSameAddress(quote.srcAsset.address, token))
        .reduce((sum, { quote }) => sum + getSentAmountInMinimalUnit(quote), 0n);
      // A higher approval than the trades need would leave an allowance behind.
      const approved = (approvals.get(token) ?? 0n) + (read?.value ?? 0n);
      approvals.set(token, approved);
      expect(read?.approveMethod === 'approve' && read.isAlone && approved <= sold, 'approval');
      expect(isAllowedContract(srcChainId, read!.spender), 'spender');
      continue;
    }
    // Any other call must transfer the shown fee, and no more in total.
    const amount = readTransferAmount(call.data);
    expect(fee && isSameAddress(call.to, fee.asset.address) && amount !== undefined && amount <= feeLeft, 'transfer');
    feeLeft -= amount ?? 0n;
  }
  expect(open.size === 0, 'trades');
}

const TRANSFER = /^0xa9059cbb[\da-f]{64}([\da-f]{64})$/i;
const readTransferAmount = (data: string): bigint | undefined => {
  const amount = TRANSFER.exec(data)?.[1];
  return amount === undefined ? undefined : BigInt(`0x${amount}`);
};

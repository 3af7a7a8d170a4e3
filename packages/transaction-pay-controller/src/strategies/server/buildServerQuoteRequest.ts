/*
 * Builds the body that asks the server for offers, and decides whether calls on the target chain
 * have to travel with it. The request is first normalized for the perpetuals exchange, and
 * everything after that reads the normalized chains, tokens and amounts. Plain transfers and
 * exchange payments go out without calls, other transactions with data get a transfer plus their
 * delegated calls, and money account deposits get theirs from a loop that asks for quotes itself.
 * byOutput ranks the offers, both in that loop and for the callers that choose a quote.
 */
import { createModuleLogger } from '@nembra/controller-host';
import { fromTokenMinimalUnitString, isSameHex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { CHAIN_ID_HYPERCORE, PaymentOverride } from '../../constants';
import { getSlippage, isEIP7702Chain } from '../../flags';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { delegatePaidCalls } from '../../utils/delegatePaidCalls';
import { projectLogger } from '../../utils/log';
import { normalizeAuthorizationList } from '../../utils/normalizeAuthorizationList';
import { buildTransferData, getSingleCall, paysPerpsBridge, readTokenTransfer } from '../../utils/paidCalls';
import { normalizeServerPerpsRequest } from './perps';
import { fetchServerQuote, type ServerQuoteRequestBody, type ServerResult, ServerTradeType } from './serverApi';

const log = createModuleLogger(projectLogger, 'server-quotes');
const BASIS_POINTS = 10_000;

export async function buildServerQuoteRequest(
  quoteRequest: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
  accountSupports7702: boolean,
  signal?: AbortSignal,
): Promise<ServerQuoteRequestBody> {
  const request = normalizeServerPerpsRequest(quoteRequest, transaction);
  const { from, sourceChainId, sourceTokenAddress, targetChainId, targetTokenAddress } = request;
  // In these cases the amount to spend is fixed and the output follows from it. Otherwise the
  // output is fixed, and body.amount holds the minimum that must arrive.
  const isExactInput = Boolean(request.isMaxAmount || request.isPostQuote || request.isHyperliquidSource);
  const isHypercore = [sourceChainId, targetChainId].includes(CHAIN_ID_HYPERCORE);
  const call = getSingleCall(transaction);
  // With the exchange as target, or for a post-quote, the transaction's own transfer must not
  // redirect the money, so the recipient stays the sender.
  const transfer = targetChainId === CHAIN_ID_HYPERCORE || request.isPostQuote ? undefined : readTokenTransfer(call);
  const isPlainTransfer = isSameHex(transfer?.token, targetTokenAddress);

  // Slippage is sent as whole basis points: a fraction of 0.005 becomes 50, and rounding removes
  // floating-point remainders.
  const body: ServerQuoteRequestBody = {
    source: { chainId: Number(sourceChainId), token: sourceTokenAddress },
    target: { chainId: Number(targetChainId), token: targetTokenAddress },
    amount: isExactInput ? request.sourceTokenAmount : request.targetAmountMinimum,
    tradeType: isExactInput ? ServerTradeType.ExactInput : ServerTradeType.ExpectedOutput,
    sender: from,
    recipient: isPlainTransfer && transfer ? transfer.recipient : from,
    slippage: Math.round(getSlippage(messenger, sourceChainId, sourceTokenAddress) * BASIS_POINTS),
    supportsGasless:
      sourceChainId !== CHAIN_ID_HYPERCORE && accountSupports7702 && isEIP7702Chain(messenger, sourceChainId),
  };
  if (request.isPostQuote) {
    const isForMoneyAccount = request.paymentOverride === PaymentOverride.MoneyAccount;
    return isForMoneyAccount ? processMoneyAccountPostQuote(transaction, request, body, messenger, signal) : body;
  }
  // Deposits in USDC on Arbitrum were already redirected to HyperCore by the normalization, so
  // this catches payments to the bridge that arrive with another target token or chain.
  if (!isHypercore && paysPerpsBridge(transaction)) throw new Error('A provider cannot pay the exchange for the user');
  // A plain transfer needs no calls because body.recipient already names its receiver.
  if (isHypercore || isPlainTransfer || !call.data || call.data === '0x') return body;
  // The transaction has a fixed amount, which would not match what arrives, and without its calls it would not happen
  // at all.
  if (request.isMaxAmount) throw new Error('Max amount quotes do not support included transactions');

  // The authorizations are taken out of the delegated call because the body carries them beside
  // the calls, in the server's number format.
  const { authorizationList, ...delegated } = await delegatePaidCalls({ messenger, transaction });
  // This has to be the first call: the delegated calls spend the user's tokens, so the money must
  // reach the account before they run. describeArrival also reads the first call to learn the
  // receiver and the amount.
  const transferCall = {
    to: targetTokenAddress,
    value: toHex(0),
    data: buildTransferData(transaction.txParams.from, request.targetAmountMinimum),
  };
  return {
    ...body,
    calls: [transferCall, delegated],
    ...(authorizationList?.length && { authorizationList: normalizeAuthorizationList(authorizationList) }),
  };
}

/**
 * Adds the deposit into the money account. Only a quote shows the arriving amount (the provider deducts its fee, and
 * the decimals may differ), and the deposit calls cost something too, so it is requested twice.
 */
export async function processMoneyAccountPostQuote(
  transaction: TransactionMeta,
  request: TransactionPayQuoteRequest,
  body: ServerQuoteRequestBody,
  messenger: TransactionPayControllerMessenger,
  signal?: AbortSignal,
): Promise<ServerQuoteRequestBody> {
  const transactionData = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  const decimals = transactionData?.paymentToken?.decimals;
  if (!transactionData || decimals === undefined) throw new Error('The token of the money account is not known');
  let current = { ...body, tradeType: ServerTradeType.ExactInput, amount: request.sourceTokenAmount };
  // The first round asks without calls, the second with the calls built from the first answer.
  // With 6 decimals, a first output of 1000000 gives calls for 1 token; if the second output is
  // 990000, the calls are rebuilt for 0.99. The final body is returned without being quoted again
  // here.
  for (let look = 0; look < 2; look++) {
    const [best] = (await fetchServerQuote(messenger, current, signal)).sort(byOutput);
    if (!best) throw new Error('No provider pays the money account');
    const arriving = best.quote.output.raw;
    const { authorizationList, calls, recipient } = await messenger.call(
      'TransactionPayController:getPaymentOverrideData',
      { amount: fromTokenMinimalUnitString(arriving, decimals), transaction, transactionData },
    );
    // Without calls there is nothing to deposit, so the original body is returned and whatever the
    // loop has built so far is discarded.
    if (calls.length === 0) {
      log('No payment override calls for money account post-quote');
      return body;
    }
    const transferCall = {
      to: request.targetTokenAddress,
      value: toHex(0),
      data: buildTransferData(recipient ?? request.from, arriving),
    };
    const overrideCalls = calls.map(({ data, to, value = toHex(0) }) => ({ data, to, value }));
    current = {
      ...current,
      calls: [transferCall, ...overrideCalls],
      ...(authorizationList?.length && { authorizationList: normalizeAuthorizationList(authorizationList) }),
    };
  }
  log('Added money account post-quote calls to server quote body', { callCount: current.calls?.length });
  return current;
}

/** Sorts by the highest output; among equals, by the lowest cost. */
export function byOutput({ quote: first }: ServerResult, { quote: second }: ServerResult): number {
  // The amounts are decimal strings, so they are compared as BigInt: as text, "9" would rank above
  // "10".
  const compare = (a: string, b: string) => (BigInt(a) === BigInt(b) ? 0 : BigInt(a) < BigInt(b) ? -1 : 1);
  // The outputs are passed in reverse to sort downwards. Outputs of 100 and 90 put the 100 first;
  // on a tie the comparison gives 0 and the inputs decide.
  return compare(second.output.raw, first.output.raw) || compare(first.input.raw, second.input.raw);
}

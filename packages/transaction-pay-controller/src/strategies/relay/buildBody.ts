/*
 * Translates a payment request into the body of a Relay quote request. The basic fields come
 * first, and then one of three paths completes them: a separate recipient without calls, a deposit
 * into the money account, or the paid transaction's own calls. The helper for the paid calls
 * changes the body in place, while the money account helper returns a new one. Data for a payment
 * override comes from the controller's state and messenger.
 */
import { fromTokenMinimalUnitString, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { CHAIN_ID_HYPERCORE, PaymentOverride } from '../../constants';
import { getSlippage } from '../../flags';
import type { PaymentOverrideData, TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { delegatePaidCalls } from '../../utils/delegatePaidCalls';
import { normalizeAuthorizationList } from '../../utils/normalizeAuthorizationList';
import { buildTransferData, getSingleCall, paysPerpsBridge, readTokenTransfer } from '../../utils/paidCalls';
import { log } from './log';
import { getDepositWalletAddress } from './polymarket';
import { fetchRelayQuote, type RelayQuoteRequestBody, RelayTradeType } from './relayApi';

type Context = { messenger: TransactionPayControllerMessenger; signal?: AbortSignal; transaction: TransactionMeta };

/**
 * Slippage is sent as a whole number of basis points: a share of 0.005 becomes 0.005 × 10,000 =
 * 50.
 */
const BASIS_POINTS = 10_000;

/** Builds the quote request, with all calls that the service runs on the target chain. */
export async function buildRelayBody(
  request: TransactionPayQuoteRequest,
  { messenger, signal, transaction }: Context,
): Promise<RelayQuoteRequestBody> {
  const { from, isMaxAmount, isPostQuote, sourceChainId, sourceTokenAddress } = request;
  // An exact input fixes what is spent and lets the output vary; otherwise the target minimum is
  // fixed and the input varies. The amount and trade type must follow the same choice.
  const isExactInput = Boolean(isMaxAmount || isPostQuote || request.isHyperliquidSource);
  const body: RelayQuoteRequestBody = {
    user: from,
    recipient: request.recipient ?? from,
    refundTo: request.refundTo ?? from,
    originChainId: Number(sourceChainId),
    destinationChainId: Number(request.targetChainId),
    originCurrency: sourceTokenAddress,
    destinationCurrency: request.targetTokenAddress,
    amount: isExactInput ? request.sourceTokenAmount : request.targetAmountMinimum,
    tradeType: isExactInput ? RelayTradeType.ExactInput : RelayTradeType.ExactOutput,
    slippageTolerance: String(Math.round(getSlippage(messenger, sourceChainId, sourceTokenAddress) * BASIS_POINTS)),
  };
  if (request.isPolymarketDepositWallet) {
    // Refunds go back to the deposit wallet, which can spend them again.
    body.user = body.refundTo = await getDepositWalletAddress(messenger, from);
    body.useDepositAddress = true;
  }
  // A recipient found here ends the work, because the paid calls run on their own and must not be
  // in the body. Without one, the steps below still run.
  const nonAtomicRecipient = await resolveNonAtomicRecipient(transaction, request, messenger);
  if (nonAtomicRecipient) {
    body.recipient = nonAtomicRecipient;
    return body;
  }
  const isForMoneyAccount = isPostQuote && request.paymentOverride === PaymentOverride.MoneyAccount;
  if (isForMoneyAccount) return processMoneyAccountPostQuote(transaction, body, messenger, signal);
  await processTransactions(transaction, request, body, messenger);
  return body;
}

/**
 * Has the service execute the paid transaction with the money that it delivers. True when nothing else has to be done.
 */
export async function processTransactions(
  transaction: TransactionMeta,
  request: TransactionPayQuoteRequest,
  body: RelayQuoteRequestBody,
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  const { atomic, from, isMaxAmount, isPolymarketDepositWallet, isPostQuote, targetTokenAddress } = request;
  // An explicit false wins over isPostQuote. A post-quote request is normally skipped, but
  // submitSimpleRelay sets the flag to false to have the calls included.
  const isSkipped = request.skipProcessTransactions ?? isPostQuote;
  if (isSkipped || isPolymarketDepositWallet || atomic === false) return false;
  const isToHypercore = request.targetChainId === CHAIN_ID_HYPERCORE;
  if (!isToHypercore && paysPerpsBridge(transaction))
    throw new Error('A provider cannot pay the exchange for the user');
  const call = getSingleCall(transaction);
  const transfer = isToHypercore ? undefined : readTokenTransfer(call);
  // Only a transfer of the very token that is delivered can be replaced by paying its recipient
  // directly; a transfer of another token still has to run as a call.
  const isPlainTransfer = transfer !== undefined && isSameHex(transfer.token, targetTokenAddress);
  if (isPlainTransfer) {
    body.recipient = transfer.recipient;
    log('Updating recipient as token transfer');
  }
  // Nothing has to run after the delivery in these cases, so the trade type and amount stay as
  // they were. This includes maximum amounts, which are refused only below.
  if (isToHypercore || isPlainTransfer || !call.data || call.data === '0x') {
    log('Skipping delegation as token transfer or Hypercore deposit');
    return true;
  }
  if (isMaxAmount) throw new Error('Max amount quotes do not support included transactions');

  const { authorizationList, data, to, value } = await delegatePaidCalls({ messenger, transaction });
  const sender = transaction.txParams.from;
  // The first nested call that reads as a token transfer names the recipient, and refunds then go
  // to the payer, even if the request named another refund address.
  const nested = transaction.nestedTransactions?.map(readTokenTransfer).find((one) => one !== undefined);
  if (nested) {
    body.recipient = nested.recipient;
    body.refundTo = from;
  }
  if (authorizationList?.length) body.authorizationList = normalizeAuthorizationList(authorizationList);
  // The calls need a certain amount, so even a body with an exact input becomes one with an exact
  // output here. That is why submitSimpleRelay compares the quoted input with what was bought.
  body.tradeType = RelayTradeType.ExactOutput;
  body.amount = request.targetAmountMinimum;
  // The order matters: the delivered tokens first go to the sender, and then the delegated calls
  // can spend them. Values are sent as decimal text, so 0x10 becomes "16".
  body.txs = [
    { to: targetTokenAddress, data: buildTransferData(sender, request.targetAmountMinimum), value: '0' },
    { to, data, value: BigInt(value).toString() },
  ];
  return true;
}

/**
 * Has the service deposit what it delivers into the money account's vault. Only a quote shows that amount, and the
 * deposit calls cost something too, so it is requested twice. Any remainder stays in the account.
 */
export async function processMoneyAccountPostQuote(
  transaction: TransactionMeta,
  body: RelayQuoteRequestBody,
  messenger: TransactionPayControllerMessenger,
  signal?: AbortSignal,
): Promise<RelayQuoteRequestBody> {
  // Asked with a zero amount just to learn the recipient, which the first quote already needs; the
  // calls of this answer are dropped.
  const { recipient } = await getOverrideData(transaction, messenger, '0');
  if (!recipient) throw new Error('The money account is not known');
  let current: RelayQuoteRequestBody = { ...body, recipient };
  // The first pass quotes without deposit calls, the second with those built from the first. If
  // the passes show 100 and then 99.8 arriving, the returned calls deposit 99.8, since txs is
  // replaced and not extended.
  for (let look = 0; look < 2; look++) {
    const { currencyOut } = (await fetchRelayQuote(messenger, current, signal)).details;
    // The minimum is preferred because a deposit of the expected amount could fail when slippage
    // leaves less.
    const arriving = currencyOut.minimumAmount ?? currencyOut.amount;
    // The transfer takes raw units, the override human ones: 2500000 at six decimals is 2.5.
    const amount = fromTokenMinimalUnitString(arriving, currencyOut.currency.decimals);
    const { authorizationList, calls } = await getOverrideData(transaction, messenger, amount);
    current = {
      ...current,
      ...(authorizationList?.length && { authorizationList: normalizeAuthorizationList(authorizationList) }),
      txs: [
        { to: body.destinationCurrency, data: buildTransferData(recipient, arriving), value: '0' },
        ...calls.map(({ to, data, value = '0x0' }) => ({ to, data, value: BigInt(value).toString() })),
      ],
    };
  }
  log('Added money account deposit calls to quote body', { callCount: current.txs?.length });
  return current;
}

/** The recipient of the money if the paid transaction's calls run separately from the payment. */
export async function resolveNonAtomicRecipient(
  transaction: TransactionMeta,
  { atomic, from, isPostQuote }: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
) {
  // Only an explicit false means separate calls; undefined counts as atomic.
  if (atomic !== false) return undefined;
  if (!isPostQuote) return transaction.txParams.from ?? from;
  return (await getOverrideData(transaction, messenger)).recipient;
}

const getData = (transaction: TransactionMeta, messenger: TransactionPayControllerMessenger) =>
  messenger.call('TransactionPayController:getState').transactionData[transaction.id];
const getFirstToken = (transaction: TransactionMeta, messenger: TransactionPayControllerMessenger) =>
  getData(transaction, messenger)?.tokens[0];

/** The payment override's calls for the required amount, unless another one is given. */
export async function getOverrideData(
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
  amount = getFirstToken(transaction, messenger)?.amountHuman ?? '0',
): Promise<PaymentOverrideData> {
  // A transaction without an entry gives neither calls nor a recipient, which makes
  // processMoneyAccountPostQuote throw.
  const transactionData = getData(transaction, messenger);
  if (!transactionData) return { calls: [] };
  return messenger.call('TransactionPayController:getPaymentOverrideData', { amount, transaction, transactionData });
}

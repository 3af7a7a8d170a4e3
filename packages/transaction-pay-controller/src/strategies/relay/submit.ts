import { ConnectionLostError, correctedNow, RequestTimeoutError } from '@nembra/controller-host';
import { type Hex, isHex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { CHAIN_ID_HYPERCORE, HANDED_OVER_LIFE_MS } from '../../constants';
import { buildStepsRequest } from '../../payments/buildStepsRequest';
import { checkBeforeSending } from '../../payments/checkBeforeSending';
import { getRelayDepositType } from '../../payments/depositTypes';
import { PayError } from '../../payments/errors';
import { followClaim } from '../../payments/followClaim';
import { followPayment } from '../../payments/followPayment';
import { getFundingCalls } from '../../payments/getFundingCalls';
import type { StepsRequest } from '../../payments/paymentSteps';
import { type PaymentWay, payOneByOne, type Reference, resumeOneByOne } from '../../payments/payOneByOne';
import type {
  PayStrategyExecuteRequest,
  PayStrategyResult,
  PayStrategyResumeRequest,
  TransactionPayControllerMessenger,
} from '../../types';
import { isServiceRefusal, ServiceError } from '../../utils/askService';
import { isApprovalCall } from '../../utils/fitCallsToPayment';
import { isEnded, noteSourceHash } from '../../utils/transactions';
import { log } from './log';
import { payByExecute } from './payByExecute';
import { payFromHyperliquid } from './payFromHyperliquid';
import {
  getDepositWalletAddress,
  readUsdceBalanceOrZero,
  submitPolymarketWithdraw,
  sweepPolymarketDepositWallet,
} from './polymarket';
import {
  describeSettlement,
  readSettlement,
  resumePostNonAtomic,
  submitPostNonAtomic,
  withSettlement,
} from './postNonAtomic';
import type { RelayOriginal, RelayPayQuote } from './quotes';
import { FALLBACK_HASH, getRelayStatus, RELAY_FAILURE_STATUSES, RELAY_POLLING_INTERVAL } from './relayApi';

/** How long the service may still find what the exchange has sent to it. */
const EXCHANGE_LIFE_MS = 45 * 60_000;

type Run = Pick<PayStrategyResumeRequest, 'messenger' | 'signal' | 'transaction'>;

/** Pays the quotes one after another, each to its end. */
export async function submitRelayQuotes(request: PayStrategyExecuteRequest<RelayOriginal>): Promise<PayStrategyResult> {
  const { quotes } = request;
  log('Executing quotes', { count: quotes.length, transactionId: request.transaction.id });
  if (quotes.length === 0) throw new Error('No quotes to submit');
  const apart = quotes.find((quote) => quote.request.atomic === false);
  if (!apart) return payOneByOne(request, createRelayWay(request));
  if (quotes.length > 1) throw new Error('Only one payment can be followed by a deposit');
  const settlement = describeSettlement(apart);
  const journal = withSettlement(request.journal, settlement);
  const { transactionHash } = await payOneByOne({ ...request, journal }, createRelayWay(request));
  return submitPostNonAtomic(settlement, transactionHash, request);
}

/** Follows a payment that `submitRelayQuotes` started in an earlier run of the app. */
export async function resumeRelayQuotes(request: PayStrategyResumeRequest): Promise<PayStrategyResult> {
  const { settlement, payment, deposit } = readSettlement(request.progress);
  if (!settlement) return resumeOneByOne(request, createRelayWay(request));
  if (deposit) return resumePostNonAtomic(settlement, deposit, request);
  const { transactionHash } = await resumeOneByOne({ ...request, progress: payment ?? null }, createRelayWay(request));
  return submitPostNonAtomic(settlement, transactionHash, request);
}

const createRelayWay = ({ messenger, signal, transaction }: Run): PaymentWay<RelayOriginal> => ({
  getReference: async ({ original, request }) => ({
    requestId: original.requestId,
    ...(request.sourceChainId === request.targetChainId && { isOnOneChain: 'true' }),
    ...(request.isPolymarketDepositWallet && (await describeDepositWallet(request.from, messenger))),
    // If the app closes before these payments are sent, nothing sends them later, so they expire.
    ...((original.nembra.isExecute || request.sourceChainId === CHAIN_ID_HYPERCORE) && {
      expiresAt: String(correctedNow() + (original.nembra.isExecute ? HANDED_OVER_LIFE_MS : EXCHANGE_LIFE_MS)),
    }),
  }),
  prepare: async (quote) => {
    if (isSentBySigning(quote)) return undefined;
    await checkBeforeSending(quote, quote.original.calls, { messenger, service: 'relay', transaction });
    if (quote.original.nembra.isExecute) return undefined;
    return buildSteps(quote, transaction, messenger);
  },
  handOver: async (quote): Promise<undefined> => {
    if (quote.original.nembra.isExecute) await payByExecute(quote, transaction, messenger);
    if (!isSentBySigning(quote)) return;
    try {
      if (quote.request.isPolymarketDepositWallet) {
        await submitPolymarketWithdraw(quote, quote.request.from, messenger);
      } else await payFromHyperliquid(quote, messenger);
    } catch (error) {
      // Without an answer the money may still have left.
      if (!isWithoutAnswer(error)) throw error;
      log('Nobody knows yet whether the payment has left', error);
    }
  },
  getRefundee: async ({ request: { from, isPolymarketDepositWallet, refundTo = from } }) =>
    isPolymarketDepositWallet ? getDepositWalletAddress(messenger, from) : refundTo,
  follow: (reference, sourceHash, expectation) =>
    waitForRelayCompletion(reference, { expectation, messenger, signal, sourceHash, transactionId: transaction.id }),
});

/** Stores the balance before the payment, to recognise a refund later. */
async function describeDepositWallet(owner: Hex, messenger: TransactionPayControllerMessenger): Promise<Reference> {
  const balance = await readUsdceBalanceOrZero(messenger, await getDepositWalletAddress(messenger, owner));
  return { depositWalletOwner: owner, depositWalletBalance: balance.toString() };
}

const isSentBySigning = ({ request }: RelayPayQuote): boolean =>
  request.sourceChainId === CHAIN_ID_HYPERCORE || Boolean(request.isPolymarketDepositWallet);

const isWithoutAnswer = (error: unknown): boolean =>
  error instanceof RequestTimeoutError ||
  error instanceof ConnectionLostError ||
  (error instanceof ServiceError && !isServiceRefusal(error));

async function buildSteps(
  quote: RelayPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<StepsRequest> {
  const { original, request, sourceAmount } = quote;
  const calls = [
    ...(await getFundingCalls(sourceAmount.human, request, transaction, messenger)),
    ...original.calls.map(({ data, to, value }) => ({
      data,
      to,
      value: toHex(value),
      type: isApprovalCall({ data }) ? ('tokenMethodApprove' as const) : getRelayDepositType(transaction),
    })),
  ];
  return buildStepsRequest({ calls, gas: original.nembra, messenger, quote });
}

async function waitForRelayCompletion(
  { depositWalletBalance = '0', depositWalletOwner, expiresAt, isOnOneChain, requestId = '' }: Reference,
  context: Pick<
    Parameters<typeof followClaim>[0],
    'expectation' | 'messenger' | 'signal' | 'sourceHash' | 'transactionId'
  >,
): Promise<Hex> {
  const { messenger, signal } = context;
  let relayStatus = '';
  const sweep = async () => {
    if (!isHex(depositWalletOwner) || !relayStatus || isEnded(context.transactionId, messenger)) return true;
    const preSubmitUsdceBalance = BigInt(depositWalletBalance);
    await sweepPolymarketDepositWallet(depositWalletOwner, messenger, { relayStatus, preSubmitUsdceBalance });
    return true;
  };
  const followed = followClaim({
    ...context,
    expiresAt: Number(expiresAt ?? 0),
    intervalMs: RELAY_POLLING_INTERVAL,
    ask: async () => {
      const { status, inTxHashes = [], txHashes = [] } = await getRelayStatus(messenger, requestId);
      noteSourceHash(inTxHashes.find(isHex), context);
      const hasArrived = status === 'success';
      if (status === 'waiting' && expiresAt && correctedNow() > Number(expiresAt)) {
        throw new PayError('The payment was never sent', 'interrupted');
      }
      if (!hasArrived && !RELAY_FAILURE_STATUSES.includes(status)) return undefined;
      relayStatus = status;
      // On a single chain, the money may arrive in the same transaction that pays.
      const hashes = isOnOneChain ? [...inTxHashes, ...txHashes] : txHashes;
      return {
        end: hasArrived ? 'arrived' : status === 'failure' ? 'failed' : 'refunded',
        hash: hashes.findLast(isHex) ?? FALLBACK_HASH,
        hashes,
        takenBy: inTxHashes,
        message: `Relay request failed with status: ${status}`,
      };
    },
  });
  // The sweep is retried if a request fails; it does not change the payment's result.
  return followed.finally(() => followPayment({ ask: sweep, signal, intervalMs: RELAY_POLLING_INTERVAL }));
}

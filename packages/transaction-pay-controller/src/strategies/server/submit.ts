/*
 * Carries out a payment that was quoted by the server. A quote can need transactions from the
 * account, signatures posted to the provider, or, if gasless, one delegated call that the server
 * executes; prepare covers the first and handOver the other two. Both transaction routes get their
 * calls from buildCalls, so they run the same calls in the same order. getReference records the
 * id, the provider and, where something is handed over, an expiry, which follow later passes to
 * the status polling. An error from handOver means that no signature that can move money is known
 * to be out; once one is, trouble is reported as false.
 */
import { correctedNow, createModuleLogger } from '@nembra/controller-host';
import { type Hex, toErrorMessage, toHex } from '@nembra/primitives';
import { type NestedTransaction, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { HANDED_OVER_LIFE_MS, HANDED_OVER_SECONDS } from '../../constants';
import { getServerPollingInterval, getServerPollingTimeout } from '../../flags';
import { buildStepsRequest } from '../../payments/buildStepsRequest';
import { checkBeforeSending } from '../../payments/checkBeforeSending';
import { getRelayDepositType } from '../../payments/depositTypes';
import { PayError } from '../../payments/errors';
import { followClaim } from '../../payments/followClaim';
import { getFundingCalls } from '../../payments/getFundingCalls';
import type { Claim } from '../../payments/judgeClaim';
import type { StepsRequest } from '../../payments/paymentSteps';
import type { PaymentWay, Reference } from '../../payments/payOneByOne';
import type { PayStrategyResumeRequest, TransactionPayControllerMessenger, TransactionPayQuote } from '../../types';
import { isApprovalCall } from '../../utils/fitCallsToPayment';
import { projectLogger } from '../../utils/log';
import { normalizeAuthorizationList } from '../../utils/normalizeAuthorizationList';
import { createContractCheck } from '../../utils/quoteChecks';
import { getNetworkClientId } from '../../utils/rpc';
import { getTransaction, noteSourceHash } from '../../utils/transactions';
import { getPermitLife, NONCE_MAPPING } from './checkSignature';
import type { ServerQuote } from './quotes';
import { getServerStatus, isSignatureStep, isTransactionStep, ServerStatus, submitServerIntent } from './serverApi';
import { LostAnswerError, submitSignatureStep } from './submitSignatureStep';

const log = createModuleLogger(projectLogger, 'server-submit');

/** Well after the exchange has stopped accepting the signature. */
const EXCHANGE_LIFE_MS = 24 * 3_600_000;

/**
 * A status without an entry, pending or unknown, gives undefined, and the polling takes that as
 * "not finished yet".
 */
const ENDS = new Map<string, Claim['end']>([
  [ServerStatus.Confirmed, 'arrived'],
  [ServerStatus.Refunded, 'refunded'],
  [ServerStatus.Failed, 'failed'],
]);

type Quote = TransactionPayQuote<ServerQuote>;
type Call = NestedTransaction & { to: Hex };
type Context = Pick<PayStrategyResumeRequest, 'messenger' | 'signal' | 'transaction'>;

export const createServerWay = ({ messenger, signal, transaction }: Context): PaymentWay<ServerQuote> => ({
  // With transaction steps alone and no gasless flag the account sends the payment itself, so the
  // reference has no expiry. Otherwise expiresAt is a time in milliseconds, kept as text and read
  // back with Number while polling.
  getReference: ({ original: { gasless, id, provider, steps }, request }) => ({
    id,
    provider,
    // If the app closes before it hands over the payment, nothing does so later, so the payment expires.
    ...((gasless || steps.some(isSignatureStep) || !steps.some(isTransactionStep)) && {
      expiresAt: String(correctedNow() + getLife(steps, request)),
    }),
  }),
  prepare: async (quote) => {
    const { gasless, steps } = quote.original;
    // Without transaction steps there is nothing for the account to send. Undefined leaves the
    // payment to handOver, and a quote that has nothing to hand over either is an error.
    if (!steps.some(isTransactionStep)) {
      if (gasless || steps.some(isSignatureStep)) return undefined;
      throw new Error('Server quote has no steps to submit');
    }
    // Runs before the gasless case returns, so calls that the server will execute are checked as
    // well as those that the account sends.
    await checkBeforeSending(quote, steps.filter(isTransactionStep), { messenger, service: 'server', transaction });
    return gasless ? undefined : buildSteps(quote, transaction, messenger);
  },
  handOver: (quote) => handOver(quote, transaction, messenger),
  // With a source hash the expiry is left out, so the polling cannot report "never sent" for a
  // payment that is on the chain.
  follow: ({ expiresAt = '', ...reference }, sourceHash, expectation) =>
    waitForServerCompletion(
      // A payment that the account has sent does not expire.
      { ...reference, ...(!sourceHash && { expiresAt }) },
      { expectation, messenger, signal, sourceHash, transactionId: transaction.id },
    ),
});

/** How long the server may still use what it was given, or find the result. */
function getLife(steps: ServerQuote['steps'], { isHyperliquidSource }: Quote['request']): number {
  // Must come first: without signatures the Math.max below would get no values and return
  // -Infinity.
  if (!steps.some(isSignatureStep)) return HANDED_OVER_LIFE_MS;
  if (isHyperliquidSource) return EXCHANGE_LIFE_MS;
  // The longest-lived permit decides, as the provider could use that one last. Permits of 5 and 20
  // minutes give 20 minutes plus HANDED_OVER_LIFE_MS, the margin for blocks and status answers
  // that lag behind.
  return Math.max(...steps.filter(isSignatureStep).map(({ sign }) => getPermitLife(sign))) + HANDED_OVER_LIFE_MS;
}

/**
 * Signs the provider's messages, and hands over the calls that it sends itself. False if the provider has a usable
 * signature but has not confirmed the payment.
 */
async function handOver(
  quote: Quote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  const { gasless, steps } = quote.original;
  const isAllowed = createContractCheck(messenger, 'server', quote.request.sourceChainId);
  const terms = { ...quote.sourceAmount, isAllowed, request: quote.request };
  const { signatureOrigins } = messenger.call('TransactionPayController:getServices');
  // isAgreed turns false when an answer to a signature is lost. isOut turns true once a signature
  // that can move money has been posted. The first stops the delegated submission; the second
  // decides whether a later error may still be thrown.
  let isAgreed = true;
  let isOut = false;
  try {
    // One at a time and in the quote's order, so after a refusal the remaining messages are not
    // signed.
    for (const step of steps.filter(isSignatureStep)) {
      await submitSignatureStep(step, terms, messenger, signatureOrigins).catch((error: unknown) => {
        // After a lost answer the provider may still use the signature.
        if (!(error instanceof LostAnswerError)) throw error;
        // Without this message the provider might not know whose money arrives, so nothing is sent.
        if (step.sign.primaryType === NONCE_MAPPING) throw new Error(error.message);
        log('No answer to a signature', error.message);
        isAgreed = false;
      });
      // Also reached after a lost answer, since the signature may have arrived. A NONCE_MAPPING
      // message does not count: if a later step fails after it alone, the error is still thrown.
      isOut ||= step.sign.primaryType !== NONCE_MAPPING;
    }
    // After a lost answer the calls stay back. The provider may already be using the signature,
    // and sending the calls too could pay twice.
    if (isAgreed && gasless && steps.some(isTransactionStep)) {
      await submitViaServerExecute(quote, transaction, messenger);
    }
  } catch (error) {
    // If a permit was accepted and the second message is then refused, the result is false. A
    // thrown error would suggest that nothing is under way.
    if (!isOut) throw error;
    log('A payment was not handed over in full', toErrorMessage(error));
    return false;
  }
  return isAgreed;
}

/** All calls of the account, after those that fund it. */
async function buildCalls(
  { original, request, sourceAmount }: Quote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<Call[]> {
  const steps = original.steps.filter(isTransactionStep);
  // The funding calls come first because the steps may spend what they bring in. The order has to
  // survive, and only the last step can get the deposit type.
  return [
    ...(await getFundingCalls(sourceAmount.human, request, transaction, messenger)),
    ...steps.map(({ data, to, value }, index) => ({
      data,
      to,
      value: toHex(value),
      type: getStepType({ data }, index === steps.length - 1, transaction),
    })),
  ];
}

async function buildSteps(
  quote: Quote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<StepsRequest> {
  // Reached only through prepare and only for quotes that are not gasless, where the account pays
  // for gas itself and needs the quote's figures.
  const { client: gas } = quote.original;
  if (!gas) throw new Error('The quote tells no gas');
  return buildStepsRequest({ calls: await buildCalls(quote, transaction, messenger), gas, messenger, quote });
}

/** Gives the server one delegated call that runs all of the account's calls. The server pays the gas. */
async function submitViaServerExecute(
  quote: Quote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { id, provider } = quote.original;
  const { from, sourceChainId: chainId } = quote.request;
  const calls = await buildCalls(quote, transaction, messenger);
  // A copy of the transaction in which the calls replace its nested ones, moved to the source
  // chain and the paying account. The original stays unchanged. Missing data and value become '0x'
  // and '0x0', and the step types are dropped.
  const source: TransactionMeta = {
    ...transaction,
    chainId,
    networkClientId: getNetworkClientId(messenger, chainId),
    nestedTransactions: calls.map(({ data = '0x', to, value = '0x0' }) => ({ data, to, value })),
    txParams: { ...transaction.txParams, from },
  };
  // The validity limits how long the server can run the calls. It has to fit the life that getLife
  // grants, or the payment could be declared unsent while it can still run.
  const { authorizationList, data, to, value } = await messenger.call(
    'TransactionPayController:getDelegationTransaction',
    { transaction: source, validForSeconds: HANDED_OVER_SECONDS },
  );
  log('Delegation result for server source calls', { callCount: calls.length });
  // The server takes plain numbers here: chain '0x1' is sent as 1 and a value of '0x10' as '16'. A
  // missing or empty authorization list is left out of the body.
  const body = {
    provider,
    id,
    chainId: Number(chainId),
    to,
    data,
    value: BigInt(value).toString(),
    ...(authorizationList?.length && { authorizationList: normalizeAuthorizationList(authorizationList) }),
  };
  // Even after an error the server has the calls, and can execute them until they expire. Its status shows the result.
  const { error, success } = await submitServerIntent(messenger, body).catch((reason) => ({
    error: toErrorMessage(reason),
    success: false,
  }));
  // Logged and not thrown, so handOver can still return true and the polling finds out what became
  // of the calls.
  if (!success) log('The submission was not confirmed', error);
}

/** Follows an intent until the server reports its end, and returns the hash on the target chain. */
export function waitForServerCompletion(
  { expiresAt, id = '', provider = '' }: Reference,
  context: Pick<
    Parameters<typeof followClaim>[0],
    'expectation' | 'messenger' | 'signal' | 'sourceHash' | 'transactionId'
  >,
): Promise<Hex> {
  const { messenger, transactionId } = context;
  const pollingInterval = getServerPollingInterval(messenger);
  // A time-out of 0 is passed on as undefined, which means no limit of its own here.
  const pollingTimeout = getServerPollingTimeout(messenger);
  log('Server polling config', { pollingInterval, pollingTimeout });
  return followClaim({
    ...context,
    expiresAt: Number(expiresAt ?? 0),
    intervalMs: pollingInterval,
    // After the time-out the result is still unknown, and the payment stays pending.
    limitMs: pollingTimeout || undefined,
    ask: async () => {
      // Read afresh on each poll, because a hash can be recorded while the polling runs. A
      // recorded source hash takes precedence over the transaction's own hash.
      const { hash, nembraPay } = getTransaction(transactionId, messenger) ?? {};
      const sentHash = nembraPay?.sourceHash ?? hash;
      const answer = await getServerStatus(messenger, { provider, id, hash: sentHash });
      log('Polled status', { status: answer.status });
      // Needs all three: the server says pending, it names no source hash, and no hash is known
      // here. A single hash shows that money may have moved, and then the expiry no longer ends
      // the polling.
      const hasSeenNothing = answer.status === ServerStatus.Pending && !answer.sourceHash && !sentHash;
      // Checked after the status request, so a payment that the server reports at the last moment
      // still counts.
      if (hasSeenNothing && expiresAt && correctedNow() > Number(expiresAt)) {
        throw new PayError('The payment was never sent', 'interrupted');
      }
      const { sourceHash, targetHash } = answer;
      // Comes before the check for an end, so the hash is noted even while the intent is pending.
      noteSourceHash(sourceHash, context);
      const end = ENDS.get(answer.status);
      if (!end) return undefined;
      const message = `Server intent ${answer.status.toLowerCase()}`;
      // A refund or failure is returned just like an arrival, with end telling them apart. Without
      // a target hash, hash is '0x' and hashes is empty.
      return {
        end,
        hash: targetHash ?? '0x',
        hashes: targetHash ? [targetHash] : [],
        message,
        takenBy: sourceHash ? [sourceHash] : [],
      };
    },
  });
}

function getStepType(call: { data: Hex }, isLast: boolean, transaction: TransactionMeta): TransactionType | undefined {
  // An approval keeps its own type even as the last step. For an approval followed by a deposit
  // the types are tokenMethodApprove and the deposit type; another call before the last gets none.
  if (!isLast || isApprovalCall(call)) return isApprovalCall(call) ? TransactionType.tokenMethodApprove : undefined;
  return getRelayDepositType(transaction);
}

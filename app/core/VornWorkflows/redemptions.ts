/*
 * Turns VORN into USDT in three steps that the user can start apart or together: take a quote,
 * sign and send a request for it, then transfer the VORN and report the transfer. The state of the
 * loader holds what the screen shows, while the stored workflow and the stored signed request let
 * a later run continue where an earlier one stopped. Each step writes its result to storage before
 * the next step relies on it, so a stop in between does not lead to a second payment. An await may
 * outlast the wallet or the action it began for, hence the repeated checks between steps.
 */
import { areAddressesEqual } from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';
import {
  buildVornRedemptionAuthorization,
  buildVornRedemptionTypedData,
  getVornSettlementSymbol,
  isFinalVornStatus,
  isHash,
  parseVornTypedData,
  VornApiError,
  type VornRedemptionAuthorization,
  type VornRedemptionOrder,
  type VornRedemptionQuote,
  VornRedemptionStatus,
} from '@nembra/vorn-protocol';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import {
  attachVornRedemptionDeposit,
  createVornRedemption,
  createVornRedemptionQuote,
  getVornRedemption,
  getVornRedemptionNonce,
  parseVornAmount,
  prepareVornRedemptionPayment,
  VornTransactionPendingError,
  VornWalletContextChangedError,
} from '~/util/vorn';
import type { VornRedemptionSubmission } from '~/util/vorn/redemption-submission';
import { isVornPaymentUnsent, submitVornTokenTransfer } from '~/util/vorn/transactions';
import {
  clearStoredVornCreationRequest,
  clearStoredVornWorkflow,
  getStoredVornRedemptionSubmission,
  getStoredVornWorkflow,
  type StoredVornWorkflow,
  storeVornRedemptionSubmissionIfRequestMatches,
  storeVornWorkflow,
} from '~/util/vorn/workflow-store';
import { getOrCreateVornCreationRequest } from './creationRequests';
import { findOwnVornPayment } from './ownPayments';
import { hasUnsettledRedemptionEvidence, isDepositKnown, isVornRefusal } from './paymentEvidence';
import { bookPayment, isPast, preflightTransfers, requireDue, requireVornContracts, retrySync } from './payments';
import { requireReceiptProof } from './settlement';
import { signVornTypedData } from './signing';
import { NO_MESSAGES } from './WorkflowFrame';
import type { WorkflowLoader } from './WorkflowLoader';

/**
 * Names the delivery that the caller has seen. Both values must still match, since the state may
 * hold another redemption by the time the clearing runs.
 */
export type ExpectedDelivery = { id: string; payoutTxHash: string };

/**
 * Statuses that count as paid out when a redemption is cleared, in addition to the final ones. The
 * wide element type lets includes take any status.
 */
const DELIVERED: readonly string[] = [VornRedemptionStatus.PayoutConfirmed, VornRedemptionStatus.Completed];

export async function quoteRedemption(workflows: WorkflowLoader, amountText: string): Promise<void> {
  // A new quote sets the redemption in the state to undefined, which must not happen while its
  // payment is running.
  if (workflows.redemptionPaymentInFlight) return;
  await workflows.runAction('quote-redemption', undefined, async (assertCurrent) => {
    await workflows.requireLoaded();
    await takeQuote(workflows, amountText, assertCurrent);
    return 'Redemption quote ready';
  });
}

/**
 * Redeems the shown quote, continues a redemption that waits for its VORN, or quotes and redeems an amount in one
 * step. In the last case `leastUsdtRaw` is the amount that the user was shown: a lower quote is shown first.
 */
export async function payRedemption(
  workflows: WorkflowLoader,
  amountText?: string,
  leastUsdtRaw?: bigint,
): Promise<void> {
  // Returns before the reload at the end, so a second tap has no effect at all. The flag covers a
  // running payment, the action id any other action.
  if (workflows.redemptionPaymentInFlight || workflows.currentActionId !== undefined) return;
  await workflows.runAction('pay-redemption', undefined, async (assertCurrent) => {
    // Raised inside the action, so that a call which runAction does not start leaves the flag
    // alone. The finally block lowers it on each way out, including the early return with a lower
    // quote.
    workflows.redemptionPaymentInFlight = true;
    try {
      await workflows.requireLoaded();
      await requireVornContracts(workflows.context.config);
      assertCurrent();
      const { redemption } = workflows.state;
      // An open redemption is continued and amountText is then ignored. Without an open one and
      // without an amount, the quote already in the state is used.
      const isOpen = redemption && !isFinalVornStatus(redemption.status);
      if (!isOpen && amountText !== undefined) {
        const { netUsdt } = await takeQuote(workflows, amountText, assertCurrent);
        // The comparison is strict: with leastUsdtRaw at 5000000n, a quote of '5000000' goes on to
        // signing, while '4990000' stops here. The new quote is already in the state, so the user
        // sees it and can start again.
        if (leastUsdtRaw !== undefined && BigInt(netUsdt) < leastUsdtRaw) return 'Redemption quote ready';
      }
      const current = isOpen ? redemption : await createRedemption(workflows, assertCurrent);
      // The check of the action is not handed on. From here the context check of the workflow
      // applies instead, so that an action whose time has run out can still store the evidence of
      // its payment.
      await payDeposit(workflows, current);
      return undefined;
    } finally {
      // The screen clears a redemption that is paid out as soon as the action has ended.
      workflows.redemptionPaymentInFlight = false;
    }
  });
  // Also reached after a failed action, since runAction hands a failure back instead of throwing
  // it. The reload picks up what the back end has recorded meanwhile.
  await workflows.loadWorkflows({ isSilent: true });
}

/**
 * Clears the redemption, so that another one can begin. With `expected`, only if that delivery is still the current
 * one.
 */
export async function clearRedemption(workflows: WorkflowLoader, expected?: ExpectedDelivery): Promise<boolean> {
  // False tells the caller that nothing was cleared; the payment still needs its record.
  if (workflows.redemptionPaymentInFlight) return false;
  let isCleared = false;
  const { failure } = await workflows.runAction('clear-settlement', 'redemption', async (assertCurrent) => {
    const { config, wallet } = workflows.context;
    const owner = [wallet, config.chainId] as const;
    // The device may know of a payment that the back end has not heard of yet, so the stored
    // record is weighed along with the one in the state.
    const stored = await getStoredVornWorkflow(...owner, 'REDEMPTION');
    assertCurrent();
    // Read after the await, so that the expected delivery is compared with the redemption of this
    // moment.
    const { redemption } = workflows.state;
    if (expected) assertDeliveryCurrent(redemption, expected);
    // Without a redemption in the state this is undefined, so the clearing is not waved through
    // and the stored evidence decides.
    const isOver = redemption && (isFinalVornStatus(redemption.status) || DELIVERED.includes(redemption.status));
    // The back end refunds only VORN that it knows, also after the redemption has ended.
    const isAnswered = isOver && (isDepositKnown(redemption) || workflows.state.isRedemptionPaymentRefused);
    // A function, because the search for a deposit needs the network client. It runs only if the
    // redemption is not answered yet and neither the state nor the storage shows evidence.
    const isUnderWay = async () =>
      hasUnsettledRedemptionEvidence(redemption, stored) ||
      (redemption !== undefined && (await findDeposit(workflows, redemption)) !== undefined);
    if (!isAnswered && (await isUnderWay())) {
      throw new Error('The current VORN payment must be recovered before clearing');
    }
    // The search above may have taken a while, so the context is checked again before anything is
    // deleted.
    assertCurrent();
    // Storage is emptied before the state. In the other order, a stop in between would bring the
    // cleared redemption back at the next load.
    await clearStoredVornCreationRequest(...owner, 'REDEMPTION');
    await clearStoredVornWorkflow(...owner, 'REDEMPTION');
    assertCurrent();
    workflows.setState({
      redemption: undefined,
      redemptionQuote: undefined,
      redemptionLockedAmount: undefined,
      hasPendingRedemptionTransaction: false,
      redemptionPaymentId: undefined,
      redemptionPaymentTransactionId: undefined,
      redemptionPaymentTxHash: undefined,
      ...NO_MESSAGES,
    });
    // Set last, so that true means both storage and state were cleared.
    isCleared = true;
    return undefined;
  });
  // A changed wallet, or a delivery that is no longer the current one, is no error for the caller
  // and gives false. Other failures, such as a payment that must be recovered first, are passed
  // on.
  if (failure && !(failure instanceof VornWalletContextChangedError)) throw failure;
  return isCleared;
}

/**
 * Throws the error that clearRedemption turns into false. The hashes are compared without regard
 * to letter case, and a redemption without a payout hash does not match.
 */
function assertDeliveryCurrent(redemption: VornRedemptionOrder | undefined, { id, payoutTxHash }: ExpectedDelivery) {
  const isCurrent =
    redemption?.id === id &&
    DELIVERED.includes(redemption.status) &&
    isHash(payoutTxHash) &&
    redemption.payoutTxHash?.toLowerCase() === payoutTxHash.toLowerCase();
  if (!isCurrent) throw new VornWalletContextChangedError();
}

/**
 * Checks that nothing is left to settle, then puts a new quote in the state in place of the old
 * redemption. Throws without touching the state if one of the checks fails.
 */
async function takeQuote(
  workflows: WorkflowLoader,
  amountText: string,
  assertCurrent: () => void,
): Promise<VornRedemptionQuote> {
  const { config, wallet } = workflows.context;
  const { order, redemption, redemptionLockedAmount } = workflows.state;
  if (!config.settings.redemptionsEnabled) throw new Error('VORN redemptions are paused');
  // A locked amount means that a signed request is out and its fate is unknown. Another amount now
  // could end in two redemptions.
  if (redemptionLockedAmount !== undefined) {
    throw new Error('The current signed redemption must be recovered before changing amount');
  }
  // Positions are bought and redeemed one at a time: an unfinished order blocks a redemption too.
  // Missing records are skipped.
  if ([order, redemption].some((record) => record && !isFinalVornStatus(record.status))) {
    throw new Error('An active settlement must finish before a new redemption');
  }
  const stored = await getStoredVornWorkflow(wallet, config.chainId, 'REDEMPTION');
  assertCurrent();
  // Needed even for a final redemption, because the record is dropped from the state below and its
  // payment may still be unsettled.
  if (hasUnsettledRedemptionEvidence(redemption, stored)) {
    throw new Error('The current VORN payment must be recovered before clearing');
  }
  const amountRaw = parseVornAmount(amountText, config.vornDecimals);
  // Checked on the raw amount, so that a zero written with decimals is caught as well. The request
  // carries the raw amount as text.
  if (amountRaw === 0n) throw new Error('VORN amount must be greater than zero');
  const redemptionQuote = await workflows.withWorkflowSession((session) =>
    createVornRedemptionQuote(config, session, String(amountRaw)),
  );
  assertCurrent();
  workflows.setState({ redemptionQuote, redemption: undefined });
  return redemptionQuote;
}

/** Sends the signed request. A stored one is used again, so that a lost answer does not lead to a second redemption. */
async function createRedemption(workflows: WorkflowLoader, assertCurrent: () => void): Promise<VornRedemptionOrder> {
  const { config, wallet } = workflows.context;
  const owner = [wallet, config.chainId] as const;
  // A stored request skips sign altogether, and with it the expiry check of the quote and the
  // check of the balance. It needs no quote in the state.
  const submission = (await getStoredVornRedemptionSubmission(...owner)) ?? (await sign(workflows, assertCurrent));
  assertCurrent();
  const { authorization, signature } = submission;
  // Stays set if sending fails without a clear refusal, as the back end may have accepted the
  // request. Until then takeQuote rejects a new amount.
  workflows.setState({ redemptionLockedAmount: authorization.vornAmount });
  let redemption: VornRedemptionOrder;
  try {
    // Each try sends the same authorization and signature, so the back end can recognise a
    // repeated request by its content.
    redemption = await retrySync(
      () => workflows.withWorkflowSession((session) => createVornRedemption(config, session, authorization, signature)),
      workflows.assertWorkflowContext,
    );
  } catch (error) {
    // The back end has refused the request and has no record of it, so the amount is unlocked.
    if (isVornRefusal(error)) {
      await clearStoredVornCreationRequest(...owner, 'REDEMPTION');
      // The quote goes too, so the next attempt has to begin with a new one.
      workflows.setState({ redemptionLockedAmount: undefined, redemptionQuote: undefined });
    }
    throw error;
  }
  // Stored before the context check: the redemption now exists at the back end, and its id must be
  // kept for the wallet that signed, even if the user has moved to another one.
  await storeVornWorkflow(...owner, { kind: 'REDEMPTION', id: redemption.id });
  workflows.assertWorkflowContext();
  workflows.setState({ redemption, redemptionQuote: undefined });
  return redemption;
}

/**
 * Turns the quote in the state into a signed request and stores it before returning, so that
 * createRedemption does not send anything that a later run could not send again.
 */
async function sign(workflows: WorkflowLoader, assertCurrent: () => void): Promise<VornRedemptionSubmission> {
  const { config, wallet } = workflows.context;
  const { redemptionQuote: quote } = workflows.state;
  if (!quote || isPast(quote.expiresAt)) throw new Error('VORN redemption quote has expired');
  const { vornToken: token, vornReceivingAddress: recipient, vornAmount } = quote;
  // A redemption that cannot be paid would only block others.
  await preflightTransfers(config, wallet, [{ token, recipient, amountRaw: BigInt(vornAmount) }]);
  assertCurrent();
  const owner = [wallet, config.chainId] as const;
  // The request id becomes part of the signed authorization, and the request itself is the key
  // under which the signature is accepted into storage below.
  const request = await getOrCreateVornCreationRequest(...owner, 'REDEMPTION', quote.quoteId, 'redemption');
  // The same nonce goes into the authorization and the typed data. Two separate reads could differ
  // and leave the two at odds.
  const nonce = await workflows.withWorkflowSession((session) => getVornRedemptionNonce(config, session));
  assertCurrent();
  const authorization = buildVornRedemptionAuthorization({ ...quote, wallet }, nonce, request.requestId);
  const form = buildVornRedemptionTypedData(config, wallet, authorization, nonce);
  // The wallet is given only the parsed form, so a form that does not fit the Redemption schema or
  // the configuration ends here.
  const typedData = parseVornTypedData(form, 'Redemption', config);
  // The time that a device needs for its signature is not meant to use up the time limit of the
  // action.
  const signature = await workflows.waitForSignature(signVornTypedData(typedData, wallet));
  assertCurrent();
  const submission = { wallet, chainId: config.chainId, authorization, signature };
  // A false result means that the creation request was replaced while the user was signing. The
  // signature then belongs to nothing that is stored and is not sent.
  if (!(await storeVornRedemptionSubmissionIfRequestMatches(...owner, request, submission))) {
    throw new VornWalletContextChangedError();
  }
  return submission;
}

/**
 * Pays the VORN of an open redemption at most once: it first looks for a payment from an earlier
 * run and sends a new one only if there is no trace of any. Then it reports the transfer to the
 * back end.
 */
async function payDeposit(workflows: WorkflowLoader, current: VornRedemptionOrder): Promise<void> {
  const { config, wallet } = workflows.context;
  const owner = [wallet, config.chainId] as const;
  const { id } = current;
  // Nothing to do once the redemption has left the waiting status or the back end already has the
  // deposit.
  if (current.status !== VornRedemptionStatus.WaitingVorn || current.depositTxHash) return;
  let stored: StoredVornWorkflow = { kind: 'REDEMPTION', id };
  const known = await getStoredVornWorkflow(...owner, 'REDEMPTION');
  // A stored record of another redemption is ignored, since its hash would prove the wrong
  // payment.
  if (known?.id === id) stored = known;
  workflows.assertWorkflowContext();

  // The variable changes before the write, so the callbacks and the catch block below build on the
  // newest evidence even if writing fails.
  const persist = async (workflow: StoredVornWorkflow) => {
    workflows.assertWalletIsThere();
    stored = workflow;
    await storeVornWorkflow(...owner, workflow);
    workflows.assertWorkflowContext();
  };
  // An earlier run may have sent the VORN and stopped before it could store the transaction, so
  // the wallet's own payments are searched.
  if (!stored.txHash && !stored.transactionId) {
    const own = await findDeposit(workflows, current);
    workflows.assertWorkflowContext();
    // A payment found without a hash is stored by its id alone; requireReceiptProof then looks up
    // the hash.
    if (own) await persist({ ...stored, transactionId: own.id, ...(own.hash && { txHash: own.hash }) });
  }

  const { chainHex: chainId } = config;
  const { networkClientId, provider } = await requireVornNetworkClient(config);
  const { vornToken: token, vornReceivingAddress: recipient, vornAmount } = current;
  const amountRaw = BigInt(vornAmount);
  try {
    // Three outcomes: a proof skips the transfer, undefined allows it, and an error, such as a
    // pending payment, ends the run before a second transfer. A hash found on the way is written
    // into the stored object itself.
    let proof = await requireReceiptProof(provider, chainId, stored, token, wallet, recipient, amountRaw);
    if (!proof) {
      const authorization = (await getStoredVornRedemptionSubmission(...owner))?.authorization;
      // Also fails if this device has no signed request for comparison, so no VORN is sent on
      // terms that cannot be checked.
      if (!isOnSignedTerms(current, authorization)) {
        throw new VornApiError('VORN redemption does not match authorization');
      }
      // Repeated although sign did the same, since a continued redemption may be paid long after
      // its signature and the balance may have changed.
      await preflightTransfers(config, wallet, [{ token, recipient, amountRaw }]);
      const prepared = await workflows.withWorkflowSession((session) =>
        prepareVornRedemptionPayment(config, session, current),
      );
      if (prepared.status !== VornRedemptionStatus.WaitingVorn) throw new Error('The VORN redemption has ended');
      const payment = { recordId: id, assetId: 'VORN', position: 1, count: 1 };
      const { vornDecimals: decimals } = config;
      const usdtSymbol = getVornSettlementSymbol(config.chainId);
      const received = { amount: current.netUsdt, decimals: config.usdtDecimals, symbol: usdtSymbol };
      const purpose = { payment, step: 'sell', received } as const;
      const information = { amount: vornAmount, contractAddress: token, decimals, symbol: 'VORN', ...purpose };
      // The callbacks below can run after the screen has moved on. Evidence is stored in any case,
      // but the state is touched only for the same redemption.
      const isShown = () => workflows.state.redemption?.id === id;
      // Reads the redemption afresh for the transfer, as the confirmation can stay open for long.
      // It throws if the terms differ from the signed ones, the deposit is already known, or the
      // redemption is closed or expired.
      const lookAgain = async () => {
        const now = await workflows.withWorkflowSession((session) => getVornRedemption(config, session, id));
        if (!isOnSignedTerms(now, authorization)) throw new NoLongerDueError('changed');
        const isOpen = now.status === VornRedemptionStatus.WaitingVorn;
        requireDue({ isPaid: isDepositKnown(now), isOpen, expiresAt: now.expiresAt });
      };
      proof = await submitVornTokenTransfer({
        token,
        owner: wallet,
        recipient,
        amountRaw,
        chainId,
        networkClientId,
        provider,
        transferInformation: information,
        options: { isPaused: workflows.isPaused, lookAgain },
        onTransactionAdded: async ({ id: transactionId }) => {
          // Replaces earlier evidence as a whole. Until the hash is there, this id is the only
          // trace from which a later run can find the payment.
          await persist({ kind: 'REDEMPTION', id, transactionId });
          if (isShown()) {
            workflows.setState({ redemptionPaymentId: id, redemptionPaymentTransactionId: transactionId });
          }
        },
        onTransactionHash: async (txHash) => {
          // Keeps the transaction id beside the hash. Storage comes before the state, because the
          // evidence matters more than the notice.
          await persist({ ...stored, txHash });
          if (!isShown()) return;
          workflows.setState({
            hasPendingRedemptionTransaction: true,
            redemptionPaymentId: id,
            redemptionPaymentTxHash: txHash,
            notice: 'Transaction submitted and awaiting confirmation',
            noticeScope: 'redemption',
          });
        },
      });
    }
    const { txHash, logIndex } = proof;
    // Stored before booking: if the report fails, the next run finds the log index, takes the
    // proof from storage and only has to report again.
    await persist({ ...stored, txHash, logIndex });
    const redemption = await bookPayment(
      txHash,
      () =>
        workflows.withWorkflowSession((session) => attachVornRedemptionDeposit(config, session, id, txHash, logIndex)),
      workflows.assertWorkflowContext,
    );
    workflows.setState({ redemption, notice: undefined, noticeScope: undefined });
  } catch (error) {
    // An unsent payment takes the evidence back to the bare record, so that the next run may pay.
    // A pending one is stored again, since requireReceiptProof may have added a hash to it. After
    // other errors the last stored evidence stays.
    if (isVornPaymentUnsent(error)) await persist({ kind: 'REDEMPTION', id });
    else if (error instanceof VornTransactionPendingError) await persist(stored);
    throw error;
  }
}

/**
 * Searches the wallet's own payments for this redemption. Token, recipient and amount alone could
 * fit an equal redemption from before, so the record id and creation time go along.
 */
async function findDeposit({ context: { config, wallet } }: WorkflowLoader, redemption: VornRedemptionOrder) {
  const { id, vornToken: token, vornReceivingAddress: recipient, vornAmount, createdAt } = redemption;
  const terms = { token, sender: wallet, recipient, amountRaw: BigInt(vornAmount), chainId: config.chainHex };
  const purpose = { recordId: id, assetId: 'VORN', since: createdAt };
  return findOwnVornPayment(terms, purpose, (await requireVornNetworkClient(config)).provider);
}

/**
 * Compared strictly as they are, so a different spelling of the same number counts as a change.
 */
const SIGNED_TERMS = ['quoteId', 'vornAmount', 'grossUsdt', 'feeUsdt', 'netUsdt', 'rateVersion'] as const;
/**
 * Kept apart from the other terms because the same address can be written in different letter
 * case.
 */
const SIGNED_ADDRESSES = ['vornReceivingAddress', 'uPayoutAddress', 'usdtRecipient'] as const;

/**
 * Whether the redemption still has the terms that the wallet has signed, since the back end could change them later.
 */
function isOnSignedTerms(redemption: VornRedemptionOrder, signed: VornRedemptionAuthorization | undefined): boolean {
  // Without a signed authorization the answer is no. If netUsdt was signed as '4990000' and the
  // record now says '4980000', the answer is also no, and payDeposit stops before the transfer.
  return (
    signed !== undefined &&
    SIGNED_TERMS.every((term) => redemption[term] === signed[term]) &&
    SIGNED_ADDRESSES.every((term) => areAddressesEqual(redemption[term], signed[term]))
  );
}

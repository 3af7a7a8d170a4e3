/*
 * Carries out what a user can do with an order: get a price, pay, resume, cancel or set aside.
 * Each action runs through `runAction`, whose check is repeated after waiting, so that an
 * overtaken action stops before it changes anything. Paying and resuming share `runOrderPayment`,
 * which holds `orderPaymentGuard` and hands the order to `payLegs`. There each leg is looked up,
 * sent if needed, proved by its receipt, stored and then booked. The ORDER record in the storage
 * is the memory of all this: it is written before money moves, and one wallet and chain has one
 * such record.
 */
import { areAddressesEqual } from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';
import {
  getVornPaymentLegs,
  isFinalVornStatus,
  isVornPaymentLegPaid,
  VornApiError,
  type VornOrder,
  type VornOrderQuote,
  type VornPaymentLeg,
} from '@nembra/vorn-protocol';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import {
  cancelVornOrder,
  createVornOrder,
  createVornOrderQuote,
  getVornOrder,
  parseVornAmount,
  VornTransactionFailedError,
  VornTransactionPendingError,
  type VornTransferProof,
} from '~/util/vorn';
import { submitVornTokenTransfer } from '~/util/vorn/transactions';
import {
  archiveStoredVornOrderPayment,
  clearArchivedVornOrderPayment,
  clearStoredVornCreationRequest,
  clearStoredVornWorkflow,
  getArchivedVornOrderPayments,
  getStoredVornWorkflow,
  hasPaymentEvidence,
  type StoredVornLegTerms,
  type StoredVornWorkflow,
  storeVornWorkflow,
} from '~/util/vorn/workflow-store';
import { getOrCreateVornCreationRequest } from './creationRequests';
import { listPayments } from './loadWork';
import { findOthersPayment } from './othersPayments';
import { findOwnVornPayment } from './ownPayments';
import {
  getStoredPaymentForLeg,
  hasSubmittedOrderPayment,
  toLegTerms,
  withoutStoredPaymentForLeg,
  withStoredPaymentForLeg,
} from './paymentEvidence';
import { bookPayment, isPast, preflightTransfers, requireDue, requireVornContracts, retrySync } from './payments';
import { attachLeg, requireReceiptProof } from './settlement';
import { NO_MESSAGES } from './WorkflowFrame';
import type { WorkflowLoader } from './WorkflowLoader';

/** Requests the price of an order with this value in USDT. */
export async function quoteOrder(workflows: WorkflowLoader, amountText: string, paymentMode?: string): Promise<void> {
  // A new quote would set aside the very order that is being paid.
  if (workflows.orderPaymentGuard) return;
  await workflows.runAction('quote-order', undefined, async (assertQuoteCurrent) => {
    const { config } = workflows.context;
    const { settings, usdtDecimals } = config;
    if (!settings.ordersEnabled) throw new Error('VORN orders are paused');
    // The next check reads the state, which says nothing about open settlements until the first
    // load is done.
    await workflows.requireLoaded();
    requireNoOpenSettlement(workflows);
    const amountRaw = parseVornAmount(amountText, usdtDecimals);
    if (amountRaw === 0n) throw new Error('USDT amount must be greater than zero');
    const minimum = settings.limits?.minOrderUsdt;
    // Both sides are in the smallest unit. With a minimum of "5000000", an amount of 4999999 is
    // rejected and 5000000 passes.
    if (minimum !== undefined && amountRaw < BigInt(minimum)) {
      const error = new VornApiError('order amount is below the configured minimum', 'ORDER_AMOUNT_BELOW_MINIMUM', 400);
      // The error carries the minimum and its decimals, so that whoever shows it can write out the
      // limit.
      throw Object.assign(error, { minimumUsdtRaw: minimum, decimals: usdtDecimals });
    }
    const quote = await workflows.withWorkflowSession((session) =>
      createVornOrderQuote(config, session, String(amountRaw), paymentMode),
    );
    assertQuoteCurrent();
    // The previous order is set aside only once the new quote is there. If the quote fails, the
    // order stays as it was. An open unpaid order cannot get here, because
    // `requireNoOpenSettlement` has stopped it.
    if (workflows.state.order) await detachOrder(workflows, workflows.state.order, assertQuoteCurrent);
    assertQuoteCurrent();
    workflows.setState({ orderQuote: quote, order: undefined, orderPayments: {}, hasPendingOrderTransaction: false });
    return 'Quote ready';
  });
}

/** Creates the order from the quote, and pays its legs one by one. */
export async function payOrder(workflows: WorkflowLoader): Promise<void> {
  await runOrderPayment(workflows, 'pay-order', async (assertCurrent) => {
    // An existing order goes before a quote, so a second attempt continues the same order and does
    // not create another.
    const { order, orderQuote } = workflows.state;
    // The order may have expired since it was last loaded.
    if (order) return { order: await readOrder(workflows, order.id) };
    if (!orderQuote || isPast(orderQuote.expiresAt)) throw new Error('VORN order quote has expired');
    // `createOrder` has just checked the balance, so `payLegs` need not do it again.
    return { order: await createOrder(workflows, orderQuote, assertCurrent), hasFunds: true };
  });
}

/** Continues an order that already exists, including one that was set aside. */
export async function resumeOrder(workflows: WorkflowLoader, orderId: string): Promise<void> {
  await runOrderPayment(workflows, 'resume-order', async (assertCurrent) => {
    const { config, wallet } = workflows.context;
    const owner = [wallet, config.chainId] as const;
    const order = await readOrder(workflows, orderId);
    assertCurrent();
    const active = await getStoredVornWorkflow(...owner, 'ORDER');
    // The order is already the active one, so nothing has to be moved.
    if (active?.id === orderId) return { order };
    requireNoOpenSettlement(workflows);
    const archived = (await getArchivedVornOrderPayments(...owner)).find(({ id }) => id === orderId);
    if (!archived) throw new Error('The VORN order is not known to this wallet');
    assertCurrent();
    // The ORDER record is about to be overwritten, so the payments of the order it holds must go
    // to the archive first.
    if (workflows.state.order) await detachOrder(workflows, workflows.state.order, assertCurrent);
    // Stored as active before the archived copy is deleted. If the app ends in between, the order
    // is in both places and not lost, and the load skips the archived copy.
    await storeVornWorkflow(...owner, archived);
    await clearArchivedVornOrderPayment(...owner, orderId);
    return { order };
  });
}

/** Cancels an order for which nothing was paid. */
export async function cancelOrder(workflows: WorkflowLoader): Promise<void> {
  if (workflows.orderPaymentGuard) return;
  await workflows.runAction('cancel-order', 'order', async (assertCurrent) => {
    const { order, hasPendingOrderTransaction } = workflows.state;
    const { config, wallet } = workflows.context;
    if (!order || hasSubmittedOrderPayment(order, hasPendingOrderTransaction)) {
      throw new Error('The current order has been paid');
    }
    const stored = await getStoredVornWorkflow(wallet, config.chainId, 'ORDER');
    // The state may not know a payment that the wallet has already started. One that is found
    // blocks the cancellation even if it has no hash yet.
    for (const leg of getVornPaymentLegs(order, config.usdtDecimals)) {
      if (await findPaymentOfLeg(workflows, order, leg)) throw new Error('The current order has been paid');
    }
    assertCurrent();
    if (stored && hasPaymentEvidence(stored)) throw new Error('The current order has been paid');
    await retrySync(
      () => workflows.withWorkflowSession((session) => cancelVornOrder(config, session, order.id)),
      assertCurrent,
    );
    // The local records go only after the back end has cancelled. If the request fails, the order
    // stays known and can still be paid or cancelled.
    await forgetOrder(workflows);
    assertCurrent();
    workflows.setState({ order: undefined, orderQuote: undefined, orderPayments: {} });
    return 'Order cancelled';
  });
}

/** Sets the order aside, so that another one can be created. Its payments are followed until they are booked. */
export async function clearOrder(workflows: WorkflowLoader): Promise<void> {
  if (workflows.orderPaymentGuard) return;
  const { failure } = await workflows.runAction('clear-settlement', 'order', async (assertCurrent) => {
    const { order, hasPendingOrderTransaction } = workflows.state;
    // An ended order may be set aside even without a payment. One that is open and unpaid must be
    // cancelled instead, or it would stay open at the back end without a record here.
    const isOver = order && isFinalVornStatus(order.status);
    if (!order || !(isOver || hasSubmittedOrderPayment(order, hasPendingOrderTransaction))) {
      throw new Error('The current order has not been submitted');
    }
    await detachOrder(workflows, order, assertCurrent);
    assertCurrent();
    workflows.setState({
      order: undefined,
      orderQuote: undefined,
      orderPayments: {},
      expiredOrderPaymentTxHash: undefined,
      hasPendingOrderTransaction: false,
      ...NO_MESSAGES,
    });
    return undefined;
  });
  // `runAction` hands a failure back and does not throw it. It is thrown here so that the caller
  // does not take the order for cleared.
  if (failure) throw failure;
  await workflows.loadWorkflows({ isSilent: true });
}

const readOrder = (workflows: WorkflowLoader, orderId: string) =>
  workflows.withWorkflowSession((session) => getVornOrder(workflows.context.config, session, orderId));

/** Moves the order's payments to the archive. An order without payments is deleted. */
async function detachOrder(workflows: WorkflowLoader, order: VornOrder, assertCanContinue: () => void): Promise<void> {
  const { config, wallet } = workflows.context;
  const owner = [wallet, config.chainId] as const;
  let snapshot = (await getStoredVornWorkflow(...owner, 'ORDER')) ?? { kind: 'ORDER' as const, id: order.id };
  assertCanContinue();
  // The record already belongs to another order, whose payments must not be filed under this id.
  if (snapshot.id !== order.id) return;
  // The back end may know payments that another phone has made.
  for (const leg of getVornPaymentLegs(order, config.usdtDecimals)) {
    const { txHash, logIndex } = leg;
    // Only fills gaps. A payment that is already in the record keeps its own evidence.
    if (txHash && !getStoredPaymentForLeg(snapshot, leg)) {
      snapshot = withStoredPaymentForLeg(snapshot, leg, { txHash, logIndex });
    }
  }
  const isArchived = await archiveStoredVornOrderPayment(...owner, order.id, snapshot, assertCanContinue);
  // The creation request goes in both cases. If it stayed, `adoptOrder` would take it for a
  // request without an answer and search for the order at later loads.
  if (isArchived) await clearStoredVornCreationRequest(...owner, 'ORDER');
  else await forgetOrder(workflows);
}

async function forgetOrder({ context: { config, wallet } }: WorkflowLoader): Promise<void> {
  // The request is deleted before the record. If the app ended between the steps in the reverse
  // order, the next load could find the order by its request and bring it back.
  await clearStoredVornCreationRequest(wallet, config.chainId, 'ORDER');
  await clearStoredVornWorkflow(wallet, config.chainId, 'ORDER');
}

function requireNoOpenSettlement({ state }: WorkflowLoader): void {
  const { order, redemption, expiredOrderPaymentTxHash, hasPendingOrderTransaction } = state;
  // An order with a submitted payment does not count as open here, so a new quote may set it
  // aside. An order that is open and unpaid blocks the quote.
  const isOrderOpen =
    order && !isFinalVornStatus(order.status) && !hasSubmittedOrderPayment(order, hasPendingOrderTransaction);
  const isRedemptionOpen = redemption && !isFinalVornStatus(redemption.status);
  // An ended order with an unsettled payment also blocks. `clearOrder` removes this block by
  // moving the order to the archive.
  if (isOrderOpen || (order && expiredOrderPaymentTxHash) || isRedemptionOpen) {
    throw new Error('An active settlement must finish before a new order');
  }
}

/** `hasFunds` is true if the wallet's balance was checked just now. */
type PayableOrder = { order: VornOrder; hasFunds?: boolean };

/**
 * `orderPaymentGuard` stays set until the outcome of the last payment is known, however long the user reads the
 * confirmation.
 */
async function runOrderPayment(
  workflows: WorkflowLoader,
  action: 'pay-order' | 'resume-order',
  getOrder: (assertCurrent: () => void) => Promise<PayableOrder>,
): Promise<void> {
  // The guard is set right after this check with no waiting in between, so a double tap cannot
  // start two payments. The second call returns without an error.
  if (workflows.orderPaymentGuard || workflows.currentActionId !== undefined) return;
  workflows.orderPaymentGuard = true;
  try {
    await workflows.runAction(action, 'order', async (assertCurrent) => {
      await workflows.requireLoaded();
      await requireVornContracts(workflows.context.config);
      assertCurrent();
      await payLegs(workflows, await getOrder(assertCurrent));
      return undefined;
    });
  } finally {
    workflows.orderPaymentGuard = false;
    workflows.setState({ payingLeg: undefined });
  }
  // Unlike `clearOrder`, this ignores a returned failure, so the state is loaded again after a
  // failed payment too.
  await workflows.loadWorkflows({ isSilent: true });
}

async function createOrder(
  workflows: WorkflowLoader,
  quote: VornOrderQuote,
  assertCurrent: () => void,
): Promise<VornOrder> {
  const { config, wallet } = workflows.context;
  const legs = getVornPaymentLegs(quote, config.usdtDecimals);
  // An order that cannot be paid would only block others.
  await preflightTransfers(config, wallet, legs.map(toTransfer));
  assertCurrent();
  // The agreed terms are stored with the request before the order exists. If the answer is lost,
  // `adoptOrder` can restore them, and the order remains payable.
  const legTerms = legs.map(toLegTerms);
  const { chainId } = config;
  const { requestId } = await getOrCreateVornCreationRequest(
    wallet,
    chainId,
    'ORDER',
    quote.quoteId,
    'order',
    legTerms,
  );
  assertCurrent();
  // From here on `assertWorkflowContext` is used and no longer `assertCurrent`. The order may
  // already exist at the back end, so its id must be stored even if the action itself was
  // overtaken. A retry sends the same request id.
  const order = await retrySync(
    () => workflows.withWorkflowSession((session) => createVornOrder(config, session, quote, requestId)),
    workflows.assertWorkflowContext,
  );
  // Without its stored id, the order would be lost together with its payments.
  await storeVornWorkflow(wallet, chainId, { kind: 'ORDER', id: order.id, legTerms });
  workflows.assertWorkflowContext();
  workflows.setState({ order, orderQuote: undefined, orderPayments: {} });
  return order;
}

async function payLegs(workflows: WorkflowLoader, { order: givenOrder, hasFunds }: PayableOrder): Promise<void> {
  const { config, wallet } = workflows.context;
  let order = givenOrder;
  let stored = await requireStoredOrder(workflows, order);
  requireOpenOrder(order);
  const legs = getVornPaymentLegs(order, config.usdtDecimals);
  // Checked before anything is sent, so the amounts and recipients are those the user agreed to.
  if (!hasAgreedTerms(stored, legs)) throw new VornApiError('VORN order does not match quote');

  // `stored` changes before the write is awaited, so `payLeg`, which reads it through a function,
  // sees the new record at once.
  const persist = async (workflow: StoredVornWorkflow) => {
    workflows.assertWalletIsThere();
    stored = workflow;
    await storeVornWorkflow(wallet, config.chainId, workflow);
    workflows.assertWorkflowContext();
    workflows.setState({ orderPayments: listPayments(order, stored) });
  };
  // This first pass sends nothing. It gathers the payments that already exist, from this wallet or
  // from another phone, so that the loop below books them and does not pay again.
  const unpaid: VornPaymentLeg[] = [];
  for (const leg of legs) {
    if (leg.txHash || isVornPaymentLegPaid(leg) || getStoredPaymentForLeg(stored, leg)) continue;
    const own = await findPaymentOfLeg(workflows, order, leg);
    workflows.assertWorkflowContext();
    // A payment without a hash has no known outcome yet. Sending another one could pay the leg
    // twice, so the whole run stops.
    if (own && !own.hash) throw new VornTransactionPendingError();
    // If `hasFunds` is set, the order was created a moment ago, and no other phone knows it.
    const others = own || hasFunds ? undefined : await findOthersPayment(workflows, order, leg);
    const payment = own?.hash ? { txHash: own.hash } : others;
    if (payment) await persist(withStoredPaymentForLeg(stored, leg, payment));
    else unpaid.push(leg);
  }
  // All unpaid legs are checked together before the first is sent, so that the order is not left
  // half paid for want of funds.
  if (unpaid.length > 0 && !hasFunds) await preflightTransfers(config, wallet, unpaid.map(toTransfer));
  workflows.assertWorkflowContext();

  // If the first of two legs has a stored payment, its round only proves and books it, and the
  // second round sends the other one.
  for (const [index, leg] of legs.entries()) {
    // Another phone may have paid this leg during the previous payment.
    const isSent = ({ assetId, txHash }: VornPaymentLeg) => assetId === leg.assetId && txHash !== undefined;
    // `leg` is from the start of the run, while `order` is replaced after each booking. Both are
    // needed to notice a leg that was paid in the meantime.
    if (isVornPaymentLegPaid(leg) || getVornPaymentLegs(order, config.usdtDecimals).some(isSent)) continue;
    // The order may have expired during the previous payment. A payment that was already sent is booked anyway.
    if (!getStoredPaymentForLeg(stored, leg)) requireOpenOrder(order);
    workflows.setState({ payingLeg: { assetId: leg.assetId, position: index + 1, count: legs.length } });
    const proof = await payLeg(workflows, { order, leg, index, count: legs.length }, () => stored, persist);
    // The proof is stored before it is booked. If the booking fails, a later load finds the
    // evidence and can repeat it.
    await persist(withStoredPaymentForLeg(stored, leg, proof));
    // The returned order replaces the old one, so the next round sees its current status and
    // hashes.
    order = await bookPayment(
      proof.txHash,
      () => workflows.withWorkflowSession((session) => attachLeg(config, session, order.id, leg, proof)),
      workflows.assertWorkflowContext,
    );
    workflows.setState({ order, hasPendingOrderTransaction: false });
  }
}

function requireOpenOrder({ status }: VornOrder): void {
  if (isFinalVornStatus(status)) throw new Error('The VORN order has ended');
}

type LegPayment = { order: VornOrder; leg: VornPaymentLeg; index: number; count: number };

/**
 * Returns the proof of one leg's transfer. It first tries to prove a payment that is in the
 * record, and sends a transfer if that gives no proof.
 */
async function payLeg(
  workflows: WorkflowLoader,
  { order, leg, index, count }: LegPayment,
  getStored: () => StoredVornWorkflow,
  persist: (workflow: StoredVornWorkflow) => Promise<void>,
): Promise<VornTransferProof> {
  const { config, wallet } = workflows.context;
  const { networkClientId, provider } = await requireVornNetworkClient(config);
  const { tokenAddress: token, collectionAddress: recipient, symbol, decimals, assetId } = leg;
  const amountRaw = BigInt(leg.amountRaw);
  const { chainHex: chainId } = config;

  // Stores the hash as soon as the transfer has one, before its receipt is known, so that it
  // survives the end of the app. Only the display depends on `isCurrent`. The record is written in
  // either case.
  const persistSubmittedLegHash = async (txHash: string) => {
    if (workflows.isCurrent()) workflows.setState({ hasPendingOrderTransaction: true });
    await persist(withStoredPaymentForLeg(getStored(), leg, { txHash }));
  };
  // Removing the hash of a failed transfer makes the leg payable again. Otherwise the next run
  // would try to prove the failed one.
  const clearFailedLegHash = async () => {
    await persist(withoutStoredPaymentForLeg(getStored(), leg));
    workflows.setState({ hasPendingOrderTransaction: false });
  };
  const payment = { recordId: order.id, assetId, position: index + 1, count };
  // Handed to the transfer as a last look, because the order may change while the user reads the
  // confirmation. It reads the order again and throws if the terms differ, the leg is paid, the
  // order has ended or expired, or another phone has paid.
  const lookAgain = async () => {
    const current = await readOrder(workflows, order.id);
    const legs = getVornPaymentLegs(current, config.usdtDecimals);
    if (!hasAgreedTerms(getStored(), legs)) throw new NoLongerDueError('changed');
    const isPaid = legs.some((one) => one.assetId === assetId && (one.txHash || isVornPaymentLegPaid(one)));
    requireDue({ isPaid, isOpen: !isFinalVornStatus(current.status), expiresAt: current.expiresAt });
    if (await findOthersPayment(workflows, order, leg)) throw new NoLongerDueError('paid');
  };
  try {
    const sent = getStoredPaymentForLeg(getStored(), leg);
    if (sent) {
      const evidence = { ...sent };
      // The receipt is checked against token, sender, recipient and amount, so a hash alone does
      // not count as payment of this leg.
      const proof = await requireReceiptProof(provider, chainId, evidence, token, wallet, recipient, amountRaw);
      if (proof) return proof;
    }
    return await submitVornTokenTransfer({
      token,
      owner: wallet,
      recipient,
      amountRaw,
      chainId,
      networkClientId,
      provider,
      transferInformation: { amount: leg.amountRaw, contractAddress: token, decimals, symbol, payment },
      onTransactionHash: persistSubmittedLegHash,
      options: { actionStage: 'order-payment', isPaused: workflows.isPaused, lookAgain },
    });
  } catch (error) {
    // Only a definite failure clears the hash. After any other error, such as one for a pending
    // transfer, it stays in the record, and the next run looks at that transfer before it sends
    // one.
    if (error instanceof VornTransactionFailedError) await clearFailedLegHash();
    throw error;
  }
}

async function findPaymentOfLeg(
  { context: { config, wallet } }: WorkflowLoader,
  order: VornOrder,
  leg: VornPaymentLeg,
) {
  const { chainHex: chainId } = config;
  const { provider } = await requireVornNetworkClient(config);
  // Searches with the same token, recipient and amount that the balance check uses, plus the
  // sender and the chain.
  const terms = { ...toTransfer(leg), sender: wallet, chainId };
  return findOwnVornPayment(terms, { recordId: order.id, assetId: leg.assetId, since: order.createdAt }, provider);
}

async function requireStoredOrder(
  { context: { config, wallet } }: WorkflowLoader,
  { id }: VornOrder,
): Promise<StoredVornWorkflow> {
  const stored = await getStoredVornWorkflow(wallet, config.chainId, 'ORDER');
  // This also fails if there is no record at all. Without one, the hash of a payment would have no
  // place to be stored.
  if (stored?.id !== id) throw new Error('The VORN order is not known to this wallet');
  return stored;
}

/** Whether the order still has the terms that the user agreed to, since the back end could change them later. */
function hasAgreedTerms({ legTerms }: StoredVornWorkflow, legs: VornPaymentLeg[]): boolean {
  const isSame = (agreed: StoredVornLegTerms, leg: VornPaymentLeg | undefined) =>
    leg?.assetId.toUpperCase() === agreed.assetId.toUpperCase() &&
    areAddressesEqual(leg.tokenAddress, agreed.tokenAddress) &&
    areAddressesEqual(leg.collectionAddress, agreed.collectionAddress) &&
    leg.decimals === agreed.decimals &&
    leg.amountRaw === agreed.amountRaw;
  // Legs are compared by position, so the same legs in another order do not match. A record
  // without terms never matches. Amounts are compared as text: "1000" agrees with "1000", but one
  // unit more is refused.
  return legTerms?.length === legs.length && legTerms.every((agreed, index) => isSame(agreed, legs[index]));
}

/**
 * The common form of a leg for the balance check and the payment search, with the amount as a
 * BigInt so that large values stay exact.
 */
const toTransfer = ({ tokenAddress, collectionAddress, amountRaw }: VornPaymentLeg) => ({
  token: tokenAddress,
  recipient: collectionAddress,
  amountRaw: BigInt(amountRaw),
});

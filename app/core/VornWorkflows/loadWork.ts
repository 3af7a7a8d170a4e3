/*
 * Brings the stored workflow records, the back end's answers and the payments in the wallet into
 * one state. A load reads the records, looks for an order that has none, drops records the back
 * end does not know, and adds payments found in the wallet. Only then does the recovery book what
 * is unbooked, first for the active records and then for the archive. The steps share the `stored`
 * map, which `persist` keeps equal to the storage, so their order matters. A kind whose payment is
 * in flight is left out of the recovery and of the returned state.
 */
import { isSameHex } from '@nembra/primitives';
import {
  getVornPaymentLegs,
  isFinalVornStatus,
  isRejectedSession,
  isVornPaymentLegPaid,
  VornApiError,
  type VornOrder,
  VornOrderStatus,
  type VornPaymentLeg,
  VornPaymentStatus,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { AppLogger } from '~/util/logger';
import { getVornOrder, getVornOrders, getVornPoints, getVornPositions } from '~/util/vorn';
import { isFailedVornTransactionStatus, VornWalletContextChangedError } from '~/util/vorn/transactions';
import {
  archiveStoredVornOrderPayment,
  clearArchivedVornOrderPayment,
  clearStoredVornCreationRequest,
  clearStoredVornWorkflowIfMatches,
  getArchivedVornOrderPayments,
  getStoredVornCreationRequest,
  getStoredVornRedemptionSubmission,
  getStoredVornWorkflow,
  hasPaymentEvidence,
  type StoredVornLegTerms,
  type StoredVornWorkflow,
  storeArchivedVornOrderPayment,
  storeVornWorkflow,
  VORN_WORKFLOW_KINDS,
} from '~/util/vorn/workflow-store';
import { findOwnVornPayment } from './ownPayments';
import {
  getStoredPaymentForLeg,
  hasUnattachedOrderEvidence,
  hasUnsettledRedemptionEvidence,
  isRetryablePaymentSyncError,
  toLegTerms,
  withStoredPaymentForLeg,
} from './paymentEvidence';
import {
  isUnknownRecord,
  loadWorkflowStatus,
  recoverStoredSettlementPayments,
  type StoredVornWorkflows,
} from './settlement';
import type { VornOrderPayment, VornPaymentToReview, VornWorkflowState } from './types';
import type { WorkflowFrame } from './WorkflowFrame';

/** The payments that are running during a load. The load leaves them alone, because they store their own evidence. */
export type PaymentsInFlight = { order: boolean; redemption: boolean };

/** Loads the state of all workflows, and books payments that an earlier run has sent and not booked. */
export async function readVornWorkflows(
  frame: WorkflowFrame,
  inFlight: PaymentsInFlight,
  assertLoadCurrent: () => void,
): Promise<Partial<VornWorkflowState>> {
  const { config, wallet } = frame.context;
  const owner = [wallet, config.chainId] as const;
  // The check after each answer stops a load that was overtaken while it waited, before the answer
  // is used or written to the storage.
  const call = async <Answer>(read: (session: VornWalletSession) => Promise<Answer>): Promise<Answer> => {
    const answer = await frame.withWorkflowSession(read);
    assertLoadCurrent();
    return answer;
  };
  const getProvider = async () => (await requireVornNetworkClient(config)).provider;

  const stored: StoredVornWorkflows = {};
  for (const kind of VORN_WORKFLOW_KINDS) stored[kind] = await getStoredVornWorkflow(...owner, kind);
  assertLoadCurrent();
  // Runs only without a record and without a running payment. A payment creates and stores its own
  // order, and adopting one at the same time would compete for the single ORDER record.
  if (!stored.ORDER && !inFlight.order) stored.ORDER = await adoptOrder();

  const { status, staleWorkflows } = await call((session) => loadWorkflowStatus(config, session, stored));
  for (const stale of staleWorkflows) {
    // The running payment still writes to this record, so it must not be archived or deleted here.
    if (stale.kind === 'ORDER' && inFlight.order) continue;
    await forgetStaleWorkflow(stale);
    stored[stale.kind] = undefined;
    assertLoadCurrent();
  }
  if (status.order && stored.ORDER && !inFlight.order) {
    // Comes before the recovery, which can only book payments that are in the record.
    stored.ORDER = await noteOwnPayments(status.order, stored.ORDER);
  }
  // This may replace `stored.REDEMPTION` through `persist`, so it has to run before the recovery
  // and the result read that entry.
  if (stored.REDEMPTION && !inFlight.redemption) await forgetWithdrawnDeposit(stored.REDEMPTION);

  // A kind in flight is passed as undefined, so that the recovery does not book a payment that is
  // just being made. Both callbacks are `persist`, so the evidence it finds is also in `stored`
  // when the result is built below.
  const recovered = await call((session) =>
    recoverStoredSettlementPayments({
      config,
      session,
      wallet,
      workflows: {
        ORDER: inFlight.order ? undefined : stored.ORDER,
        REDEMPTION: inFlight.redemption ? undefined : stored.REDEMPTION,
      },
      status,
      getProvider,
      assertCanContinue: assertLoadCurrent,
      persistOrderWorkflow: persist,
      persistRedemptionWorkflow: persist,
    }),
  );
  // A failed recovery is only logged. The load goes on with the status that was reached until
  // then.
  if (recovered.failure) reportRecovery(recovered.failure);
  const { order, release, claim, redemption } = recovered.status;
  const reviews = await workThroughArchive();
  // These are loaded last, because the bookings above change them and there may be no further poll.
  const [positions, points] = await Promise.all([
    loadOptionalWalletData('positions', () => call((session) => getVornPositions(config, session))),
    loadOptionalWalletData('points', () => call((session) => getVornPoints(config, session))),
  ]);
  assertLoadCurrent();

  if (redemption && isFinalVornStatus(redemption.status) && !inFlight.redemption) {
    await clearStoredVornCreationRequest(...owner, 'REDEMPTION');
  }
  const submission = await getStoredVornRedemptionSubmission(...owner);
  assertLoadCurrent();
  const { ORDER, REDEMPTION } = stored;
  // Keys are left out, not set to undefined, where this load has no say: for a payment in flight,
  // and for positions or points that could not be read. Merging the result therefore does not wipe
  // the values already shown.
  return {
    release,
    claim,
    ...(positions && { positions }),
    ...(points && { points }),
    ...(!inFlight.order && {
      order,
      orderPayments: order && ORDER ? listPayments(order, ORDER, recovered.refused) : {},
      hasPendingOrderTransaction: Boolean(order && ORDER && hasUnattachedOrderEvidence(order, ORDER)),
      expiredOrderPaymentTxHash: order && findUnsettledPayment(order, ORDER),
    }),
    ...reviews,
    redemptionLockedAmount: submission?.authorization.vornAmount,
    ...(!inFlight.redemption && {
      redemption,
      hasPendingRedemptionTransaction: hasUnsettledRedemptionEvidence(redemption, REDEMPTION),
      isRedemptionPaymentRefused: recovered.refused.some((hash) => isSameHex(hash, REDEMPTION?.txHash)),
      redemptionPaymentId: REDEMPTION?.transactionId || REDEMPTION?.txHash ? REDEMPTION.id : undefined,
      redemptionPaymentTransactionId: REDEMPTION?.transactionId,
      redemptionPaymentTxHash: REDEMPTION?.txHash,
    }),
  };

  // Writes the storage first and the map second, so that `stored` never holds a record whose
  // writing failed.
  async function persist(workflow: StoredVornWorkflow): Promise<void> {
    await storeVornWorkflow(...owner, workflow);
    stored[workflow.kind] = workflow;
  }

  /**
   * Finds the order whose answer was lost when the app ended, by its stored request. The first load also finds an
   * order that another phone has begun to pay.
   */
  async function adoptOrder(): Promise<StoredVornWorkflow | undefined> {
    const request = await getStoredVornCreationRequest(...owner, 'ORDER');
    assertLoadCurrent();
    // While its quote is on the screen, paying creates the order again under the same id.
    const isUnanswered = request !== undefined && frame.state.orderQuote?.quoteId !== request.quoteId;
    // Without an unanswered request, the back end is only asked during the first load. Later loads
    // end here and cost no request.
    if (!isUnanswered && frame.state.isLoaded) return undefined;
    const { orders } = await call((session) => getVornOrders(config, session)).catch(passOverUnreadable);
    const created = isUnanswered ? orders.find(({ quoteId }) => quoteId === request.quoteId) : undefined;
    // The request of an ended order has served its purpose. If it stayed, every later load without
    // an ORDER record would fetch the orders again.
    if (created && isFinalVornStatus(created.status)) await clearStoredVornCreationRequest(...owner, 'ORDER');
    // An order that was set aside stays in the archive. Otherwise a half-paid one would come back
    // as the active order.
    const setAside = (await getArchivedVornOrderPayments(...owner)).map(({ id }) => id);
    assertLoadCurrent();
    // The order of the lost answer goes first, then the half-paid ones as listed. If the created
    // order has ended and two others are half paid, the first of them that is not in the archive
    // is adopted.
    const order = [created, ...orders.filter(isHalfPaid)].find(
      (candidate) => candidate && !isFinalVornStatus(candidate.status) && !setAside.includes(candidate.id),
    );
    if (!order) return undefined;
    // The terms come from the request if this phone made the order, otherwise from the
    // configuration check. Without terms the order is still adopted and shown, but
    // `hasAgreedTerms` in the order payment refuses to pay it.
    const legTerms = order === created ? request?.legTerms : readConfiguredTerms(order, config);
    const workflow: StoredVornWorkflow = { kind: 'ORDER', id: order.id, ...(legTerms && { legTerms }) };
    await persist(workflow);
    assertLoadCurrent();
    return workflow;
  }

  /** The back end does not know this record. If something was paid for it, it stays visible. */
  async function forgetStaleWorkflow(workflow: StoredVornWorkflow): Promise<void> {
    // The back end has no legs for an unknown order, so the wallet's payments are searched by the
    // terms in the record. With evidence the record moves to the archive, and without it the
    // record is deleted.
    const known = workflow.kind === 'ORDER' ? await withOwnPayments(workflow) : workflow;
    if (workflow.kind === 'ORDER' && hasPaymentEvidence(known)) {
      await archiveStoredVornOrderPayment(...owner, workflow.id, known, assertLoadCurrent);
    } else {
      await clearStoredVornWorkflowIfMatches(...owner, workflow);
    }
  }

  async function noteOwnPayments(order: VornOrder, workflow: StoredVornWorkflow): Promise<StoredVornWorkflow> {
    const unsent = getVornPaymentLegs(order, config.usdtDecimals).filter(({ txHash }) => !txHash);
    const known = await withOwnPayments(workflow, unsent, order.createdAt);
    // `withOwnPayments` returns the same object if it found nothing new, so comparing the
    // references is enough to avoid a needless write.
    if (known !== workflow) await persist(known);
    assertLoadCurrent();
    return known;
  }

  // Adds the wallet's own payments to those legs that have none in the record. The default for
  // `since` is the latest moment a JavaScript date can hold, in the year 275760, so no payment can
  // be dated after it.
  async function withOwnPayments(
    workflow: StoredVornWorkflow,
    legs = workflow.legTerms ?? [],
    since = new Date(8.64e15).toISOString(),
  ): Promise<StoredVornWorkflow> {
    let known = workflow;
    for (const leg of legs) {
      // A payment already in the record is kept and never replaced by a search result.
      if (getStoredPaymentForLeg(known, leg)) continue;
      const { tokenAddress: token, collectionAddress: recipient, amountRaw, assetId } = leg;
      const terms = { token, sender: wallet, recipient, amountRaw: BigInt(amountRaw), chainId: config.chainHex };
      const payment = await findOwnVornPayment(terms, { recordId: workflow.id, assetId, since }, await getProvider());
      assertLoadCurrent();
      // A payment without a hash is passed over, because there is nothing yet that could be
      // booked.
      if (payment?.hash) known = withStoredPaymentForLeg(known, leg, { txHash: payment.hash });
    }
    return known;
  }

  /** If the user never confirmed the deposit, its record is gone. It must not keep the redemption locked. */
  async function forgetWithdrawnDeposit(workflow: StoredVornWorkflow): Promise<void> {
    const { id, transactionId, txHash } = workflow;
    // Only a deposit that has a transaction id but no hash, neither here nor at the back end, can
    // have been withdrawn. With a hash it may be on the chain.
    if (!transactionId || txHash || status.redemption?.depositTxHash) return;
    const [record] = EngineHolder.context.TransactionController.getTransactions({
      searchCriteria: { id: transactionId },
    });
    // A failed record that has a hash was sent, so it still counts as evidence.
    const isWithdrawn = !record || (isFailedVornTransactionStatus(record.status) && !record.hash);
    // Storing only the id removes the transaction id and keeps the redemption itself.
    if (isWithdrawn) await persist({ kind: 'REDEMPTION', id });
    assertLoadCurrent();
  }

  /** Books the payments of orders that were set aside, one after the other. */
  async function workThroughArchive(): Promise<
    Pick<VornWorkflowState, 'hasArchivedPendingOrderTransaction' | 'paymentsToReview'>
  > {
    const paymentsToReview: VornPaymentToReview[] = [];
    let hasPending = false;
    for (const archived of await getArchivedVornOrderPayments(...owner)) {
      assertLoadCurrent();
      // The active order was handled by the recovery above. It can also be in the archive for a
      // moment, because `resumeOrder` stores it as active before it deletes the archived copy.
      if (archived.id === stored.ORDER?.id) continue;
      // `last` follows the newest version of the record. The checks and reviews below must see the
      // evidence that the recovery adds, and not the copy read at the start.
      let last = archived;
      let known: VornOrder | undefined;
      let isUnknown = false;
      let refused: string[] = [];
      try {
        known = await call((session) => getVornOrder(config, session, archived.id));
        // This also applies to an order that has ended: the back end can only refund payments that it knows.
        if (hasUnattachedOrderEvidence(known, archived)) {
          const recovery = await call((session) =>
            recoverStoredSettlementPayments({
              config,
              session,
              wallet,
              workflows: { ORDER: archived },
              status: { order: known },
              getProvider,
              assertCanContinue: assertLoadCurrent,
              persistOrderWorkflow: async (workflow) => {
                last = workflow;
                await storeArchivedVornOrderPayment(...owner, workflow);
              },
            }),
          );
          known = recovery.status.order ?? known;
          refused = recovery.refused;
          if (recovery.failure) reportRecovery(recovery.failure);
        }
        // A settled order leaves the archive and gives no review, because `continue` skips the
        // loop at the end.
        if (isSettled(known, last)) {
          await clearArchivedVornOrderPayment(...owner, archived.id);
          continue;
        }
        // A payment is unheard while it is not booked and nothing was refused. An expired order
        // with such a payment is still pending. Once the back end refuses the payment, the order
        // is no longer pending, but it stays in the list for review.
        const isUnheard = hasUnattachedOrderEvidence(known, last) && refused.length === 0;
        hasPending ||= !isFinalVornStatus(known.status) || isUnheard;
      } catch (error) {
        // These two errors concern the whole wallet, so they end the load. Any other error
        // concerns this one order, and the loop goes on.
        if (error instanceof VornWalletContextChangedError || isRejectedSession(error)) throw error;
        // An order the back end does not know is neither pending nor logged, since waiting would
        // not change it. After another error the outcome is open, so it counts as pending.
        isUnknown = isUnknownRecord(error);
        hasPending ||= !isUnknown;
        if (!isUnknown) reportRecovery(error);
      }
      // This also runs after an error, so the payments stay visible. Their status is undefined if
      // the order could not be read.
      for (const review of toReviews(last)) {
        paymentsToReview.push({
          ...review,
          status: known?.status,
          isUnknown,
          isRefused: refused.includes(review.txHash),
        });
      }
    }
    return { hasArchivedPendingOrderTransaction: hasPending, paymentsToReview };
  }
}

/** One unreadable old order must not block everything else. */
function passOverUnreadable(error: unknown): { orders: VornOrder[] } {
  // Passes over only an API error that has no status and is not worth a retry. An error with
  // status 500, for example, is thrown again and ends the load.
  const isAnswer = error instanceof VornApiError && error.status === undefined && !isRetryablePaymentSyncError(error);
  if (!isAnswer) throw error;
  reportRecovery(error);
  return { orders: [] };
}

const isHalfPaid = ({ status, paymentStatus }: VornOrder) =>
  !isFinalVornStatus(status) && paymentStatus === VornPaymentStatus.Partial;

/**
 * Returns the order's own terms if all its tokens and recipients are in the programme's configuration. The user sees
 * the amounts.
 */
function readConfiguredTerms(order: VornOrder, config: VornPublicConfig): StoredVornLegTerms[] | undefined {
  // The main configuration counts as a route of its own, next to the optional payment routes. A
  // route without assets adds nothing.
  const assets = [config, ...(config.paymentRoutes ?? [])].flatMap(({ paymentAssets = [] }) => paymentAssets);
  const legs = getVornPaymentLegs(order, config.usdtDecimals);
  const isConfigured = (leg: VornPaymentLeg) =>
    assets.some(
      (asset) =>
        isSameHex(asset.tokenAddress, leg.tokenAddress) &&
        isSameHex(asset.collectionAddress, leg.collectionAddress) &&
        asset.decimals === leg.decimals,
    );
  // One unknown token, recipient or number of decimals is enough to give no terms for the whole
  // order.
  return legs.every(isConfigured) ? legs.map(toLegTerms) : undefined;
}

/** Returns undefined if the request fails. Only a changed wallet or a rejected session is thrown. */
async function loadOptionalWalletData<Answer>(
  operation: string,
  read: () => Promise<Answer>,
): Promise<Answer | undefined> {
  try {
    return await read();
  } catch (error) {
    if (error instanceof VornWalletContextChangedError || isRejectedSession(error)) throw error;
    AppLogger.error(error, {
      tags: { feature: 'vorn', operation: 'optional-wallet-data' },
      context: { name: 'vorn-optional-wallet-data', data: { operation } },
    });
    return undefined;
  }
}

const reportRecovery = (error: unknown) =>
  AppLogger.error(error, { tags: { feature: 'vorn', operation: 'settlement-recovery' } });

/** Whether the back end has booked all payments and owes nothing for them any more. */
function isSettled(order: VornOrder, archived: StoredVornWorkflow): boolean {
  const { status } = order;
  // Comes first, because even a completed order may have a payment that the back end has not
  // booked.
  if (hasUnattachedOrderEvidence(order, archived)) return false;
  if (status === VornOrderStatus.Completed || status === VornOrderStatus.Refunded) return true;
  // An order that ended in another way, for example by expiry, may still be owed a refund, so it
  // is not settled. An open order is settled once each leg has a booked hash or is paid.
  if (isFinalVornStatus(status)) return false;
  return getVornPaymentLegs(order).every((leg) => leg.txHash || isVornPaymentLegPaid(leg));
}

function findUnsettledPayment(order: VornOrder, stored: StoredVornWorkflow | undefined): string | undefined {
  const { status } = order;
  if (!isFinalVornStatus(status) || status === VornOrderStatus.Completed || status === VornOrderStatus.Refunded) {
    return undefined;
  }
  // The stored payment goes before the back end's leg, and without a record the leg itself is
  // used. If only the second of two legs has a hash, that hash is returned.
  const payments = getVornPaymentLegs(order).map((leg) => (stored && getStoredPaymentForLeg(stored, leg)) ?? leg);
  return payments.find(({ txHash }) => txHash)?.txHash;
}

/**
 * Gives the stored payments by asset id in upper case, so "usdt" is found under "USDT". Legs
 * without a stored payment have no entry, and `isRefused` is only present when it is true.
 */
export function listPayments(
  order: VornOrder,
  stored: StoredVornWorkflow,
  refused: readonly string[] = [],
): Record<string, VornOrderPayment> {
  return Object.fromEntries(
    getVornPaymentLegs(order).flatMap((leg) => {
      const payment = getStoredPaymentForLeg(stored, leg);
      if (!payment) return [];
      const isRefused = refused.includes(payment.txHash);
      return [[leg.assetId.toUpperCase(), { ...payment, ...(isRefused && { isRefused }) }]];
    }),
  );
}

function toReviews({ id, txHash, paymentLegs = {}, legTerms = [] }: StoredVornWorkflow) {
  // The hash at the top of a record belongs to the USDT leg. A USDT entry in `paymentLegs`
  // replaces it, so one leg does not give two reviews. A record with a top hash and one other leg
  // gives two.
  const payments = { ...(txHash && { USDT: { txHash } }), ...paymentLegs };
  return Object.entries(payments).map(([assetId, payment]) => ({
    orderId: id,
    txHash: payment.txHash,
    terms: legTerms.find((terms) => terms.assetId.toUpperCase() === assetId.toUpperCase()),
  }));
}

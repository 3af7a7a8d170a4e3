/*
 * Brings three sources together: the workflows stored on the device, their records at the back
 * end, and the transfers on the chain. The stored ids are first used to load the records. For
 * payments that the back end does not have yet, the stored evidence is then turned into a proof, a
 * hash with a log index, and reported. New evidence is handed to the caller's persist functions
 * before the report, so an interrupted recovery can be repeated. A transfer that is merely unseen
 * counts as pending, since treating it as failed could lead to a second payment.
 */
import type { Provider } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import {
  getVornPaymentLegs,
  isRejectedSession,
  VORN_USDT_ASSET_ID,
  VornApiError,
  type VornClaimOrder,
  type VornOrder,
  type VornPaymentLeg,
  type VornPositionRelease,
  type VornPublicConfig,
  type VornRedemptionOrder,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import {
  attachVornOrderPayment,
  attachVornRedemptionDeposit,
  getVornClaim,
  getVornOrder,
  getVornPositionRelease,
  getVornRedemption,
} from '~/util/vorn';
import {
  getTrackedTransaction,
  getVornTransactionReceipt,
  getVornTransferProofFromReceipt,
  isFailedVornTransactionStatus,
  recoverVornTokenTransferHash,
  VornTransactionFailedError,
  VornTransactionPendingError,
  type VornTransferProof,
  VornWalletContextChangedError,
} from '~/util/vorn/transactions';
import type { StoredVornWorkflow, VornWorkflowKind } from '~/util/vorn/workflow-store';
import { isKnownToNode } from './ownPayments';
import {
  getStoredPaymentForLeg,
  isVornRefusal,
  withoutStoredPaymentForLeg,
  withStoredPaymentForLeg,
} from './paymentEvidence';

/**
 * At most one workflow is kept for each kind.
 */
export type StoredVornWorkflows = Partial<Record<VornWorkflowKind, StoredVornWorkflow>>;
export type VornWorkflowStatus = {
  order?: VornOrder;
  release?: VornPositionRelease;
  claim?: VornClaimOrder;
  redemption?: VornRedemptionOrder;
};

/**
 * A 404 is a definite answer about the record, unlike a timeout or a server failure, which say
 * nothing about it.
 */
export const isUnknownRecord = (error: unknown) => error instanceof VornApiError && error.status === 404;

/**
 * Loads the state of each stored workflow. One that the back end does not know is stale, unless VORN was sent for it.
 */
export async function loadWorkflowStatus(
  config: VornPublicConfig,
  session: VornWalletSession,
  stored: StoredVornWorkflows,
): Promise<{ status: VornWorkflowStatus; staleWorkflows: StoredVornWorkflow[] }> {
  const staleWorkflows: StoredVornWorkflow[] = [];
  // Gives undefined if there is nothing stored, the record is unknown, or an optional one cannot
  // be read. The caller tells the second case from the others by the list of stale workflows.
  async function read<Answer>(
    kind: VornWorkflowKind,
    get: (config: VornPublicConfig, session: VornWalletSession, id: string) => Promise<Answer>,
  ): Promise<Answer | undefined> {
    const workflow = stored[kind];
    if (!workflow) return undefined;
    try {
      return await get(config, session, workflow.id);
    } catch (error) {
      if (isUnknownRecord(error)) {
        // A transaction id is enough here: the VORN may be on its way even without a known hash,
        // and the stored record is then needed to recover it.
        const isPaid = kind === 'REDEMPTION' && (workflow.txHash || workflow.transactionId);
        if (!isPaid) staleWorkflows.push(workflow);
        return undefined;
      }
      // Orders and redemptions involve payments, so their state must not silently appear empty. A
      // rejected session concerns all kinds. A release or claim that cannot be read is logged and
      // left out.
      if (kind === 'ORDER' || kind === 'REDEMPTION' || isRejectedSession(error)) throw error;
      AppLogger.error(error, {
        tags: { feature: 'vorn', operation: 'optional-workflow-status' },
        context: { name: 'vorn-optional-workflow-status', data: { kind } },
      });
      return undefined;
    }
  }
  // Read side by side; the first one that throws fails the whole load.
  const [order, release, claim, redemption] = await Promise.all([
    read('ORDER', getVornOrder),
    read('RELEASE', getVornPositionRelease),
    read('CLAIM', getVornClaim),
    read('REDEMPTION', getVornRedemption),
  ]);
  return { status: { order, release, claim, redemption }, staleWorkflows };
}

/**
 * Grows in steps: the id when the wallet adds the transaction, the hash once it is sent, and the
 * log index when the transfer has been found in a receipt.
 */
type PaymentEvidence = { txHash?: string; transactionId?: string; logIndex?: number };

/**
 * Returns the proof of a payment that an earlier run has sent, or undefined if there was none. Adds a hash that it
 * finds, of the record or its speed-up, to `evidence`, which the caller stores.
 */
export async function requireReceiptProof(
  provider: Provider,
  chainId: Hex,
  evidence: PaymentEvidence,
  token: string,
  sender: string,
  recipient: string,
  amountRaw: bigint,
): Promise<VornTransferProof | undefined> {
  // Assigned to the caller's object rather than a local variable, so the caller can store the hash
  // even if a later step throws.
  if (!evidence.txHash && evidence.transactionId) {
    const { transactionId } = evidence;
    evidence.txHash = await recoverVornTokenTransferHash(transactionId, token, sender, recipient, amountRaw, chainId);
  }
  // Neither a hash nor a transaction that leads to one. Callers take this as leave to pay, so no
  // other doubtful case may end here.
  if (!evidence.txHash) return undefined;
  // A stored log index means that the transfer was proved before, so the chain is not read again.
  if (evidence.logIndex !== undefined) return { txHash: evidence.txHash as Hex, logIndex: evidence.logIndex };
  let receipt = await getVornTransactionReceipt(provider, evidence.txHash, chainId);
  if (!receipt) {
    // Looked for only without a receipt: a payment that is in a block under its own hash needs no
    // successor.
    const successor = await findSuccessor(provider, evidence.txHash, chainId);
    if (successor) {
      evidence.txHash = successor;
      receipt = await getVornTransactionReceipt(provider, successor, chainId);
    }
  }
  // Throws instead of returning undefined, which payDeposit would take as a sign that nothing was
  // sent.
  if (!receipt) throw new VornTransactionPendingError(evidence.txHash);
  // By now the evidence may hold the hash of the speed-up, and the receipt is the one that belongs
  // to it.
  return getVornTransferProofFromReceipt(receipt, token, sender, recipient, amountRaw, evidence.txHash);
}

/**
 * Returns the hash that has replaced a payment's hash after a speed-up. Throws once the payment cannot arrive any
 * more.
 */
async function findSuccessor(provider: Provider, txHash: string, chainId: Hex): Promise<Hex | undefined> {
  const { TransactionController } = EngineHolder.context;
  // Matches hash and chain together, as the wallet's list can hold transactions of several chains.
  const [record] = TransactionController.getTransactions({
    searchCriteria: {
      hash: (hash: unknown) => isSameHex(hash as Hex | undefined, txHash),
      chainId: (id: unknown) => isSameHex(id as Hex | undefined, chainId),
    },
  });
  // Without a record in the wallet nothing can be said about a replacement, so the payment stays
  // pending.
  if (!record) return undefined;
  const { transaction, replacementChangedIntent } = getTrackedTransaction(record.id);
  if (replacementChangedIntent) {
    // Only a replacement in a block is final.
    if (transaction?.status !== TransactionStatus.confirmed) return undefined;
    throw new VornTransactionFailedError(txHash, 'VORN transaction was replaced with a different transaction');
  }
  // Another hash with the same intent is the speed-up; an equal hash means that nothing was
  // replaced.
  if (transaction?.hash && !isSameHex(transaction.hash, txHash)) return transaction.hash;
  const hasEnded = transaction && isFailedVornTransactionStatus(transaction.status);
  // The wallet's own verdict is not enough. While the node still knows the hash, the transfer
  // could yet arrive, so it stays pending.
  if (hasEnded && !(await isKnownToNode(provider, txHash))) throw new VornTransactionFailedError(txHash);
  return undefined;
}

/**
 * What a recovery needs from its caller. The provider is fetched only when there is evidence to
 * examine, and assertCanContinue is expected to throw once the work no longer applies.
 */
export type SettlementRecovery = {
  config: VornPublicConfig;
  session: VornWalletSession;
  wallet: Hex;
  workflows: StoredVornWorkflows;
  status: VornWorkflowStatus;
  getProvider: () => Promise<Provider>;
  assertCanContinue: () => void;
  persistOrderWorkflow: (workflow: StoredVornWorkflow) => Promise<void>;
  persistRedemptionWorkflow?: (workflow: StoredVornWorkflow) => Promise<void>;
};

/**
 * Finds the proof of payments that are not booked yet, and reports it to the back end. A payment that is still pending
 * or was refused does not stop the others, and its evidence is kept. Returns the first real failure, and the hashes
 * that the back end has refused.
 */
export async function recoverStoredSettlementPayments(
  recovery: SettlementRecovery,
): Promise<{ status: VornWorkflowStatus; refused: string[]; failure?: unknown }> {
  const { status, workflows } = recovery;
  const failures: unknown[] = [];
  const refused: string[] = [];
  // Notes the hash of a refused payment and throws on, so that attempt still counts the refusal as
  // a failure.
  const tell = async <Answer>(txHash: string, send: () => Promise<Answer>): Promise<Answer> => {
    try {
      return await send();
    } catch (error) {
      if (isVornRefusal(error)) refused.push(txHash);
      throw error;
    }
  };
  // Keeps one payment from stopping the next. A changed wallet or a rejected session does end the
  // recovery, since the remaining reports would fail or go to the wrong place. Pending payments
  // are left out of the failures.
  const attempt = async <Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> => {
    try {
      return await work();
    } catch (error) {
      if (error instanceof VornWalletContextChangedError || isRejectedSession(error)) throw error;
      if (!(error instanceof VornTransactionPendingError)) failures.push(error);
      return undefined;
    }
  };

  let { order, redemption } = status;
  // Changes with each stored leg. If the first leg adds its proof, the second must start from that
  // version, or its own write would erase the proof.
  let stored = workflows.ORDER;
  if (order && stored) {
    for (const leg of getVornPaymentLegs(order, recovery.config.usdtDecimals)) {
      const from: { order: VornOrder; stored: StoredVornWorkflow; leg: VornPaymentLeg } = { order, stored, leg };
      const persist = async (workflow: StoredVornWorkflow) => {
        stored = workflow;
        await recovery.persistOrderWorkflow(workflow);
      };
      // Each report returns the whole order, which the next leg then builds on. After a failed
      // attempt the previous order stays.
      order = (await attempt(() => recoverLeg(recovery, from, persist, tell))) ?? order;
    }
  }
  if (redemption && workflows.REDEMPTION) {
    const known = { redemption, stored: workflows.REDEMPTION };
    redemption = (await attempt(() => recoverDeposit(recovery, known, tell))) ?? redemption;
  }
  // The failure field is left out altogether if nothing went wrong. Further failures after the
  // first are not returned.
  return { status: { ...status, order, redemption }, refused, ...(failures.length > 0 && { failure: failures[0] }) };
}

type TellOfPayment = <Answer>(txHash: string, send: () => Promise<Answer>) => Promise<Answer>;

/**
 * Proves and reports the payment of one leg. Returns the order unchanged if there is nothing to
 * report.
 */
async function recoverLeg(
  { config, session, wallet, getProvider, assertCanContinue }: SettlementRecovery,
  { order, stored, leg }: { order: VornOrder; stored: StoredVornWorkflow; leg: VornPaymentLeg },
  persist: (workflow: StoredVornWorkflow) => Promise<void>,
  tell: TellOfPayment,
): Promise<VornOrder> {
  const known = getStoredPaymentForLeg(stored, leg);
  // Either this device knows of no payment for the leg, or the back end already has the same hash.
  if (!known || isSameHex(known.txHash, leg.txHash)) return order;
  // A copy, so that a hash found by requireReceiptProof can be told from the stored one in the
  // catch block.
  const evidence: PaymentEvidence = { ...known };
  const { tokenAddress, collectionAddress, amountRaw } = leg;
  let proof: VornTransferProof | undefined;
  try {
    const provider = await getProvider();
    assertCanContinue();
    const terms = [tokenAddress, wallet, collectionAddress, BigInt(amountRaw)] as const;
    proof = await requireReceiptProof(provider, config.chainHex, evidence, ...terms);
  } catch (error) {
    // Checked before the writes below, which would otherwise go ahead for a wallet that is no
    // longer in use.
    assertCanContinue();
    // The payment was never made, so the leg still has to be paid.
    if (error instanceof VornTransactionFailedError) await persist(withoutStoredPaymentForLeg(stored, leg));
    else if (evidence.txHash && !isSameHex(evidence.txHash, known.txHash)) {
      // Only the new hash is kept; it has no log index yet, so the next run looks for its receipt.
      await persist(withStoredPaymentForLeg(stored, leg, { txHash: evidence.txHash }));
    }
    throw error;
  }
  assertCanContinue();
  if (!proof) return order;
  // Stored before the report, so a lost answer costs only a repeated report and not another search
  // of the chain.
  await persist(withStoredPaymentForLeg(stored, leg, proof));
  assertCanContinue();
  return tell(proof.txHash, () => attachLeg(config, session, order.id, leg, proof));
}

export function attachLeg(
  config: VornPublicConfig,
  session: VornWalletSession,
  orderId: string,
  { assetId }: VornPaymentLeg,
  { txHash, logIndex }: VornTransferProof,
): Promise<VornOrder> {
  // The USDT leg is reported without a leg id, in whatever case it is written, while a leg such as
  // 'WLD' is named.
  const legId = assetId.toUpperCase() === VORN_USDT_ASSET_ID ? undefined : assetId;
  return attachVornOrderPayment(config, session, orderId, txHash, logIndex, {}, legId);
}

/**
 * Does for the deposit of a redemption what recoverLeg does for one leg. Without a persist
 * function it still reports, but new evidence is not kept.
 */
async function recoverDeposit(
  { config, session, wallet, getProvider, assertCanContinue, persistRedemptionWorkflow }: SettlementRecovery,
  { redemption, stored }: { redemption: VornRedemptionOrder; stored: StoredVornWorkflow },
  tell: TellOfPayment,
): Promise<VornRedemptionOrder> {
  const hasEvidence = stored.txHash !== undefined || stored.transactionId !== undefined;
  // A deposit hash at the back end settles the matter, even if it differs from the stored one.
  if (!hasEvidence || redemption.depositTxHash) return redemption;
  const evidence = { ...stored };
  const { vornToken, vornReceivingAddress, vornAmount } = redemption;
  let proof: VornTransferProof | undefined;
  try {
    const provider = await getProvider();
    assertCanContinue();
    const terms = [vornToken, wallet, vornReceivingAddress, BigInt(vornAmount)] as const;
    proof = await requireReceiptProof(provider, config.chainHex, evidence, ...terms);
  } catch (error) {
    assertCanContinue();
    // A failed transfer leaves the bare record, so the redemption can be paid again. Otherwise the
    // evidence is written only if its hash is new.
    if (error instanceof VornTransactionFailedError) {
      await persistRedemptionWorkflow?.({ kind: 'REDEMPTION', id: redemption.id });
    } else if (evidence.txHash !== stored.txHash) await persistRedemptionWorkflow?.(evidence);
    throw error;
  }
  assertCanContinue();
  if (!proof) return redemption;
  // The proof comes last in the spread, so its hash wins over an older one in the evidence.
  await persistRedemptionWorkflow?.({ ...evidence, ...proof });
  assertCanContinue();
  const { txHash, logIndex } = proof;
  return tell(txHash, () => attachVornRedemptionDeposit(config, session, redemption.id, txHash, logIndex));
}

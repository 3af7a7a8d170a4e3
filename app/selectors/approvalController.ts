import { type ApprovalRequest, ApprovalType, ORIGIN_NEMBRA } from '@nembra/primitives';
import { hasTransactionType, TransactionType } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';
import { selectTransactionMetadataById } from './transactionController';

export const selectPendingApprovals = (state: RootState) =>
  state.engine.backgroundState.ApprovalController?.pendingApprovals;

export const selectApprovalFlows = (state: RootState) => state.engine.backgroundState.ApprovalController?.approvalFlows;

/** The oldest pending request, so that a new one never replaces the one that the user is reading. */
export const selectCurrentApproval = (state: RootState): ApprovalRequest | undefined =>
  Object.values(selectPendingApprovals(state) ?? {}).find((approval) => !isHeldByItsSheet(state, approval));

/**
 * Whether a request is confirmed on the sheet that created it, as the payment for a bet is. Other requests do not wait
 * for it.
 */
function isHeldByItsSheet(state: RootState, { id, origin, type }: ApprovalRequest): boolean {
  if (type !== ApprovalType.Transaction || origin !== ORIGIN_NEMBRA) return false;
  return hasTransactionType(selectTransactionMetadataById(state, id), [TransactionType.predictDepositAndOrder]);
}

export const selectHasPendingApproval = (state: RootState) => selectCurrentApproval(state) !== undefined;

import { type ApprovalRequest, ApprovalType, ORIGIN_NEMBRA } from '@nembra/primitives';
import { hasTransactionType, TransactionType } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';
import { selectTransactionMetadataById } from './transactionController';

export const selectPendingApprovals = (state: RootState) =>
  state.engine.backgroundState.ApprovalController?.pendingApprovals;

export const selectApprovalFlows = (state: RootState) => state.engine.backgroundState.ApprovalController?.approvalFlows;

/** The one that has waited longest, so that a new request never takes the place of what the user is reading. */
export const selectCurrentApproval = (state: RootState): ApprovalRequest | undefined =>
  Object.values(selectPendingApprovals(state) ?? {}).find((approval) => !isHeldByItsSheet(state, approval));

/** The payment for a bet is confirmed with the bet, on the sheet that has prepared it. Other requests go past it. */
function isHeldByItsSheet(state: RootState, { id, origin, type }: ApprovalRequest): boolean {
  if (type !== ApprovalType.Transaction || origin !== ORIGIN_NEMBRA) return false;
  return hasTransactionType(selectTransactionMetadataById(state, id), [TransactionType.predictDepositAndOrder]);
}

export const selectHasPendingApproval = (state: RootState) => selectCurrentApproval(state) !== undefined;

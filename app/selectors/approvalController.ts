import type { ApprovalRequest } from '@nembra/primitives';
import type { RootState } from '~/store/types';

export const selectPendingApprovals = (state: RootState) =>
  state.engine.backgroundState.ApprovalController?.pendingApprovals;

export const selectApprovalFlows = (state: RootState) => state.engine.backgroundState.ApprovalController?.approvalFlows;

/** The one that has waited longest, so that a new request never takes the place of what the user is reading. */
export const selectCurrentApproval = (state: RootState): ApprovalRequest | undefined =>
  Object.values(selectPendingApprovals(state) ?? {})[0];

export const selectHasPendingApproval = (state: RootState) => selectCurrentApproval(state) !== undefined;

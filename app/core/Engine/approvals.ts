import type { AcceptResult } from '@nembra/approval-controller';
import { providerErrors } from '@nembra/primitives';
import { AppLogger } from '~/util/logger';
import { EngineHolder } from './holder';

export type AcceptPendingApprovalOptions = {
  waitForResult?: boolean;
  deleteAfterResult?: boolean;
  /** If false, failures reach the caller. Set this wherever success is reported to the user. */
  handleErrors?: boolean;
};

export async function acceptPendingApproval(
  id: string,
  requestData?: unknown,
  { waitForResult = false, deleteAfterResult = false, handleErrors = true }: AcceptPendingApprovalOptions = {},
): Promise<AcceptResult | undefined> {
  try {
    const { ApprovalController } = EngineHolder.context;
    return await ApprovalController.acceptRequest(id, requestData, { waitForResult, deleteAfterResult });
  } catch (error) {
    if (handleErrors === false) throw error;
    return undefined;
  }
}

export type RejectPendingApprovalOptions = { ignoreMissing?: boolean; logErrors?: boolean };

/** Never fails: a request that is gone cannot be answered any more. */
export function rejectPendingApproval(
  id: string,
  error: unknown = providerErrors.userRejectedRequest(),
  { ignoreMissing = false, logErrors = true }: RejectPendingApprovalOptions = {},
): void {
  try {
    const { ApprovalController } = EngineHolder.context;
    if (ignoreMissing && !ApprovalController.hasRequest({ id })) return;
    ApprovalController.rejectRequest(id, error);
  } catch (failure) {
    if (logErrors !== false) AppLogger.error(failure, 'Reject while rejecting pending connection request');
  }
}

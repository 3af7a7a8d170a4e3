import { ApprovalType } from '@nembra/primitives';
import type { PageMeta } from '@nembra/signature-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { selectCurrentApproval } from '~/selectors/approvalController';

/** The approval that has waited longest. Its two actions answer the one that was drawn, whatever has come since. */
export function useCurrentApprovalRequest() {
  const approvalRequest = useSelector(selectCurrentApproval);
  return useMemo(
    () => ({
      approvalRequest,
      pageMeta: approvalRequest?.requestData?.pageMeta as PageMeta | undefined,
      /** Ends when the requester has done its work, and fails when that has failed. */
      async onConfirm(): Promise<void> {
        if (!approvalRequest) return;
        // The calls of a batch wait for their blocks, and other requests must not wait with them.
        const deleteAfterResult = approvalRequest.type !== ApprovalType.TransactionBatch;
        const options = { waitForResult: true, deleteAfterResult, handleErrors: false };
        await Engine.acceptPendingApproval(approvalRequest.id, undefined, options);
      },
      onReject(): void {
        if (approvalRequest) Engine.rejectPendingApproval(approvalRequest.id, undefined, { ignoreMissing: true });
      },
    }),
    [approvalRequest],
  );
}

export { useCurrentApprovalRequest as usePendingApprovalRequest };

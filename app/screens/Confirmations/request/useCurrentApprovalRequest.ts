import { ApprovalType } from '@nembra/primitives';
import type { PageMeta } from '@nembra/signature-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { selectCurrentApproval } from '~/selectors/approvalController';

/**
 * The oldest waiting approval. Its two actions always answer the one that was drawn, even if newer ones have arrived.
 */
export function useCurrentApprovalRequest() {
  const approvalRequest = useSelector(selectCurrentApproval);
  return useMemo(
    () => ({
      approvalRequest,
      pageMeta: approvalRequest?.requestData?.pageMeta as PageMeta | undefined,
      /** Resolves when the requester has finished its work; rejects if that failed. */
      async onConfirm(): Promise<void> {
        if (!approvalRequest) return;
        // The calls of a batch wait for their blocks, and must not hold up other requests.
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

import { useEffect, useRef } from 'react';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';

/**
 * Calls `onReset` after the Solana Moxel's review of a send has closed. From then on it is also called whenever
 * `onReset` changes, so pass a stable function.
 */
export function useRecipientPageReset(onReset: () => void): void {
  const { approvalRequest } = useCurrentApprovalRequest();
  const remembered = useRef<typeof approvalRequest>(undefined);
  useEffect(() => {
    if (approvalRequest?.origin === SOLANA_WALLET_MOXEL_ID) remembered.current = approvalRequest;
    else if (remembered.current) onReset();
  }, [approvalRequest, onReset]);
}

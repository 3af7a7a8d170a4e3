import { useEffect, useRef } from 'react';
import { SOLANA_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';

/**
 * The Solana Moxel reviews a send in an approval of its own; once that has gone, the screen starts afresh. From then on
 * every new `onReset` is called too: hand in one that stays the same.
 */
export function useRecipientPageReset(onReset: () => void): void {
  const { approvalRequest } = useCurrentApprovalRequest();
  const remembered = useRef<typeof approvalRequest>(undefined);
  useEffect(() => {
    if (approvalRequest?.origin === SOLANA_WALLET_MOXEL_ID) remembered.current = approvalRequest;
    else if (remembered.current) onReset();
  }, [approvalRequest, onReset]);
}

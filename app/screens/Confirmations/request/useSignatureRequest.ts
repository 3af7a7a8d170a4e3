import type { SignatureRequest } from '@nembra/signature-controller';
import { useSelector } from 'react-redux';
import { selectCurrentApproval } from '~/selectors/approvalController';
import { selectSignatureRequestById } from '~/selectors/signatureController';
import type { RootState } from '~/store/types';
import { isSignatureRequest } from '../routing/shouldNavigateConfirmationModal';

export function useSignatureRequest(): SignatureRequest | undefined {
  return useSelector((state: RootState) => {
    const approval = selectCurrentApproval(state);
    return approval && isSignatureRequest(approval.type) ? selectSignatureRequestById(state, approval.id) : undefined;
  });
}

import { ApprovalType } from '@nembra/primitives';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentApproval } from '~/selectors/approvalController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectCurrentRoute } from '~/selectors/navigation';
import { selectSignatureRequestById } from '~/selectors/signatureController';
import { selectTransactionBatchMetadataById, selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { readSheetRequest } from '../requestSheets/requests';
import { TEMPLATED_CONFIRMATION_APPROVAL_TYPES } from '../templates/templates';
import { isSignatureRequest, shouldNavigateConfirmationModal } from './shouldNavigateConfirmationModal';

/** `none`: the wallet cannot show this kind. `vanished`: what the approval is about has been withdrawn. */
export type ApprovalScreen = 'confirmation' | 'sheet' | 'none' | 'vanished';

const CLOSED_ROUTES: readonly unknown[] = [RouteNames.LOCK_SCREEN, RouteNames.ONBOARDING.LOGIN];

/** No request lies over the lock. */
export const selectCanShowRequests = (state: RootState) =>
  selectIsUnlocked(state) && !CLOSED_ROUTES.includes(selectCurrentRoute(state));

/** Where the current approval is answered; nothing while none waits. */
export function selectApprovalScreen(state: RootState): ApprovalScreen | undefined {
  const approval = selectCurrentApproval(state);
  if (!approval) return undefined;
  const { id, type } = approval;
  if (isSignatureRequest(type)) {
    return selectSignatureRequestById(state, id) ? 'confirmation' : 'vanished';
  }
  if (type === ApprovalType.TransactionBatch) {
    return selectTransactionBatchMetadataById(state, id) ? 'confirmation' : 'vanished';
  }
  if (type === ApprovalType.Transaction) {
    const transaction = selectTransactionMetadataById(state, id);
    if (!transaction) return 'vanished';
    return shouldNavigateConfirmationModal(type, transaction) ? 'confirmation' : 'none';
  }
  if (TEMPLATED_CONFIRMATION_APPROVAL_TYPES.includes(type)) return 'sheet';
  return readSheetRequest(approval) ? 'sheet' : 'none';
}

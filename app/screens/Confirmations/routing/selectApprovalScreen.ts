/*
 * Decides how the current approval is answered and whether requests may be shown at all. For
 * signatures, batches and transactions, the approval's id must lead to a stored record; a missing
 * record is reported apart from a type that cannot be shown. The remaining types count as sheets
 * if they are templated or if their data parses.
 */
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

/** `none`: the wallet cannot show this type. `vanished`: the transaction or signature request no longer exists. */
export type ApprovalScreen = 'confirmation' | 'sheet' | 'none' | 'vanished';

/**
 * Typed as unknown so that includes accepts whatever selectCurrentRoute returns.
 */
const CLOSED_ROUTES: readonly unknown[] = [RouteNames.LOCK_SCREEN, RouteNames.ONBOARDING.LOGIN];

/** Requests are never shown over the lock screen. */
export const selectCanShowRequests = (state: RootState) =>
  selectIsUnlocked(state) && !CLOSED_ROUTES.includes(selectCurrentRoute(state));

/** The screen on which the current approval is answered; undefined when none is waiting. */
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
    // The approval type alone is not enough here: a transaction whose own type is missing or not
    // in the redesigned list gives 'none'.
    return shouldNavigateConfirmationModal(type, transaction) ? 'confirmation' : 'none';
  }
  // Templated types are accepted by type alone, so their data is not parsed here.
  if (TEMPLATED_CONFIRMATION_APPROVAL_TYPES.includes(type)) return 'sheet';
  return readSheetRequest(approval) ? 'sheet' : 'none';
}

/*
 * Sorts approval and transaction types by looking them up in fixed lists, to tell whether an
 * approval opens the confirmation modal.
 */
import { ApprovalType } from '@nembra/primitives';
import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import {
  REDESIGNED_TRANSACTION_TYPES,
  SIGNATURE_APPROVAL_TYPES,
  STAKING_TRANSACTION_TYPES,
} from '~/constants/confirmations';

export function shouldNavigateConfirmationModal(
  approvalType: string,
  transaction: Pick<TransactionMeta, 'type'> | undefined,
  isFullScreenConfirmation = false,
): boolean {
  if (isSignatureRequest(approvalType)) return true;
  // Signatures have already returned true, so an open full-screen confirmation holds back only the
  // other approvals.
  if (isFullScreenConfirmation) return false;
  if (approvalType === ApprovalType.TransactionBatch) return true;
  // A transaction that is missing or has no type cannot be matched against the list.
  if (approvalType !== ApprovalType.Transaction || !transaction?.type) return false;
  return REDESIGNED_TRANSACTION_TYPES.includes(transaction.type);
}

export function isSignatureRequest(approvalType: string): boolean {
  return SIGNATURE_APPROVAL_TYPES.includes(approvalType);
}

export function isStakingConfirmation(transactionType: TransactionType): boolean {
  return STAKING_TRANSACTION_TYPES.includes(transactionType);
}

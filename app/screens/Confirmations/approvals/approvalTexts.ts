/*
 * Chooses the label and the explanation of an approval from its method and flags, without looking
 * at the token or the amount.
 */
import { ApproveMethod } from '@nembra/transaction-controller';
import { APPROVALS_LIST } from '~/constants/confirmations';
import { strings } from '~/locales/i18n';
import type { ApproveData } from './useApproveTransactionData';

type Described = Pick<ApproveData, 'approveMethod' | 'isRevoke' | 'isUnlimited'>;

/**
 * A revocation has no label of its own: approving 0 is labelled like any other cap, and the figure
 * beside it says that nothing may be taken.
 */
export function getApprovalLabel({ approveMethod }: Pick<Described, 'approveMethod'>): string {
  if (approveMethod === ApproveMethod.DECREASE_ALLOWANCE) return strings('confirm.approval.lowered_by');
  return strings(
    approveMethod === ApproveMethod.INCREASE_ALLOWANCE ? 'confirm.approval.raised_by' : 'confirm.approval.may_take',
  );
}

/** Explains an approval; undefined for one that is revoked or lowered. */
export function explainApproval({ approveMethod, isRevoke, isUnlimited }: Described): string | undefined {
  const gives = APPROVALS_LIST.includes(approveMethod) || approveMethod === ApproveMethod.PERMIT2_APPROVE;
  // A revocation is sorted out first, because its method alone looks like one that gives a
  // permission.
  if (isRevoke || !gives) return undefined;
  return strings(isUnlimited ? 'confirm.approval.unlimited_explanation' : 'confirm.approval.explanation');
}

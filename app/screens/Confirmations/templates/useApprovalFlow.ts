import type { ApprovalFlow } from '@nembra/approval-controller';
import { useSelector } from 'react-redux';
import { selectApprovalFlows } from '~/selectors/approvalController';
import { isDeepEqual } from '~/util/isDeepEqual';

/** The flow that was opened last; undefined when none is open. */
export function useApprovalFlow(): { approvalFlow?: ApprovalFlow } {
  return { approvalFlow: useSelector(selectApprovalFlows, isDeepEqual)?.at(-1) };
}

import type { Hex } from '@nembra/primitives';
import { type NestedTransaction, readApproval, unfoldCall } from '@nembra/transaction-controller';
import { InPortions } from '../rows/InPortions';
import { ApprovalRows } from './ApprovalRows';
import { useApproveTransactionData } from './useApproveTransactionData';

type Call = Pick<NestedTransaction, 'to' | 'data' | 'value'>;

/** All approvals within a call, which may contain several calls. A simulation shows none of them. */
export function CallApprovals({ call }: { call: Call }) {
  const rows = unfoldCall(call)
    .filter((part) => readApproval(part))
    .map((part, position) => ({ part, position }));
  return (
    <InPortions>
      {rows.map(({ part, position }) => (
        <CallApproval key={position} call={part} isAlone={part === call} calledContract={call.to} />
      ))}
    </InPortions>
  );
}

function CallApproval({ call, calledContract, isAlone }: { call: Call; calledContract?: Hex; isAlone: boolean }) {
  const approval = useApproveTransactionData(call);
  // Above the other parts of a call, a revocation's "nothing" would read as if nothing could be lost.
  return approval && (isAlone || !approval.isRevoke) ? (
    <ApprovalRows approval={approval} calledContract={calledContract} />
  ) : null;
}

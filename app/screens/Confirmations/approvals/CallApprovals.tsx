import { type NestedTransaction, readApproval, unfoldCall } from '@nembra/transaction-controller';
import { InPortions } from '../rows/InPortions';
import { ApprovalRows } from './ApprovalRows';
import { useApproveTransactionData } from './useApproveTransactionData';

type Call = Pick<NestedTransaction, 'to' | 'data' | 'value'>;

/** Every permission in a call: a contract may be told several things at once, and a trial run shows none of them. */
export function CallApprovals({ call }: { call: Call }) {
  const rows = unfoldCall(call)
    .filter((part) => readApproval(part))
    .map((part, position) => ({ part, position }));
  return (
    <InPortions>
      {rows.map(({ part, position }) => (
        <CallApproval key={position} call={part} isAlone={part === call} />
      ))}
    </InPortions>
  );
}

function CallApproval({ call, isAlone }: { call: Call; isAlone: boolean }) {
  const approval = useApproveTransactionData(call);
  // Above whatever else the contract is told, "nothing any more" would read as if nothing could be lost.
  return approval && (isAlone || !approval.isRevoke) ? <ApprovalRows approval={approval} /> : null;
}

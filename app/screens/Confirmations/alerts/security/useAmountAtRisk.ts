import { useTokenAmount } from '../../amounts/TransferProvider';
import { useApproveTransactionData } from '../../approvals/useApproveTransactionData';
import { usePermitApproval } from '../../typedData/useGrantedApproval';
import { getBlockaidModalAmount } from './texts';

/** The amount that a thief would get, with its unit; null if it has no clear figure. */
export function useAmountAtRisk(reason: string): string | null {
  const transfer = useTokenAmount();
  const amount = transfer?.amountText && `${transfer.amountText} ${transfer.asset.displayName}`;
  const permit = usePermitApproval();
  const approval = useApproveTransactionData() ?? permit;
  const isCapped =
    approval && !approval.isLoading && !approval.isUnlimited && !approval.isRevoke && approval.tokenStandard;
  return getBlockaidModalAmount(reason, amount, isCapped ? approval.amountText : undefined);
}

import { Text, TextColor } from '@nembra/design-system';
import { MAX_UINT256 } from '@nembra/primitives';
import { ApproveMethod } from '@nembra/transaction-controller';
import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { InfoRow } from '../rows/InfoRow';
import { type ApproveData, describeApproval } from './useApproveTransactionData';

/** The spender's new limit after an increase or a decrease. Hidden if the contract does not return the current one. */
export function NewLimitRow({ approval }: { approval: ApproveData }) {
  const { approveMethod, asset, spender, tokenAddress, value } = approval;
  const { from, networkClientId } = useConfirmationRequest();
  const { value: allowance } = useAsyncResult(async () => {
    if (!from) return undefined;
    return Engine.context.AssetsContractController.getERC20Allowance(tokenAddress, from, spender, networkClientId);
  }, [tokenAddress, from, spender, networkClientId]);
  if (allowance === undefined || approval.isLoading) return null;
  const isRise = approveMethod === ApproveMethod.INCREASE_ALLOWANCE;
  const limit = isRise ? allowance + value : allowance - value;
  // The contract would reject a limit outside this range, so there is none to show.
  if (limit < 0n || limit > MAX_UINT256) return null;
  const described = describeApproval({ approveMethod: ApproveMethod.APPROVE, spender, value: limit }, asset);
  return (
    <InfoRow label={strings('confirm.approval.new_limit')}>
      <Text color={described.isUnlimited ? TextColor.WarningDefault : undefined} twClassName="shrink text-right">
        {described.isRevoke ? strings('confirm.approval.nothing') : described.amountText}
      </Text>
    </InfoRow>
  );
}

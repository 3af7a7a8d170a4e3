import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import { ApproveMethod } from '@nembra/transaction-controller';
import { strings, type TextKey } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { Name } from '../names/Name';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { InfoSection } from '../rows/InfoSection';
import { ConfirmationRowComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';
import type { ApproveData } from './useApproveTransactionData';

/** A permission moves nothing now, so a simulation shows nothing of it: these rows say who may take what later. */
export function ApprovalRows({ approval }: { approval: ApproveData }) {
  if (approval.isLoading) return <InfoRowSkeleton />;
  const { amountText, approveMethod, isRevoke, isUnlimited, spender, tokenAddress } = approval;
  const gives = !isRevoke && approveMethod !== ApproveMethod.DECREASE_ALLOWANCE;
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
      <InfoRow label={strings(getLabel(approval))}>
        <Text
          fontWeight={FontWeight.Medium}
          color={isUnlimited ? TextColor.WarningDefault : undefined}
          twClassName="shrink text-right"
        >
          {isRevoke ? strings('confirm.approval.nothing') : amountText}
        </Text>
      </InfoRow>
      {/* Of the others, the token is the contract that is called. */}
      {approveMethod === ApproveMethod.PERMIT2_APPROVE ? <TokenContractRow address={tokenAddress} /> : null}
      <AlertRow field={RowAlertKey.Spender} label={strings('confirm.label.spender')}>
        <Name address={spender} />
      </AlertRow>
      {gives ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
          {strings(isUnlimited ? 'confirm.approval.unlimited_explanation' : 'confirm.approval.explanation')}
        </Text>
      ) : null}
    </InfoSection>
  );
}

function getLabel({ approveMethod }: ApproveData): TextKey {
  if (approveMethod === ApproveMethod.DECREASE_ALLOWANCE) return 'confirm.approval.lowered_by';
  return approveMethod === ApproveMethod.INCREASE_ALLOWANCE
    ? 'confirm.approval.raised_by'
    : 'confirm.approval.may_take';
}

import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import { ApproveMethod } from '@nembra/transaction-controller';
import type { ReactNode } from 'react';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { Name } from '../names/Name';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { InfoSection } from '../rows/InfoSection';
import { ConfirmationRowComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';
import { explainApproval, getApprovalLabel } from './approvalTexts';
import { PermissionEndRow } from './PermissionEndRow';
import type { ApproveData } from './useApproveTransactionData';

type Props = {
  approval: ApproveData;
  /** The control that changes the amount. */
  children?: ReactNode;
};

/** A permission within a call that does more: who may take what later, of which a trial run shows nothing. */
export function ApprovalRows({ approval, children }: Props) {
  if (approval.isLoading) return <InfoRowSkeleton />;
  const explanation = explainApproval(approval);
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
      <AllowanceRow approval={approval} />
      {children}
      {/* Of the others, the token is the contract that is called. */}
      {approval.approveMethod === ApproveMethod.PERMIT2_APPROVE ? (
        <TokenContractRow address={approval.tokenAddress} />
      ) : null}
      <AlertRow field={RowAlertKey.Spender} label={strings('confirm.label.spender')}>
        <Name address={approval.spender} />
      </AlertRow>
      <PermissionEndRow expiration={approval.expiration} />
      {explanation ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
          {explanation}
        </Text>
      ) : null}
    </InfoSection>
  );
}

export function AllowanceRow({ approval }: { approval: ApproveData }) {
  const { amountText, isRevoke, isUnlimited } = approval;
  return (
    <InfoRow label={getApprovalLabel(approval)}>
      <Text
        fontWeight={FontWeight.Medium}
        color={isUnlimited ? TextColor.WarningDefault : undefined}
        twClassName="shrink text-right"
      >
        {isRevoke ? strings('confirm.approval.nothing') : amountText}
      </Text>
    </InfoRow>
  );
}

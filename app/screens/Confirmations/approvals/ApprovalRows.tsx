/*
 * Lays out an approval as rows: the allowance, an optional edit control, the token contract, the
 * spender, the end of the permission and an explanation. The allowance row is exported for use on
 * its own and reads the same approval data.
 */
import { FontWeight, Text, TextColor, TextVariant } from '@nembra/design-system';
import { type Hex, isSameHex } from '@nembra/primitives';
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
  /** The contract that the user sees as the called one. */
  calledContract: Hex | undefined;
  /** The control for editing the amount. */
  children?: ReactNode;
};

/** An approval within a larger call: who may take what later. A simulation does not show this. */
export function ApprovalRows({ approval, calledContract, children }: Props) {
  // Returns before the approval's texts are read, so no unfinished amount or spender appears while
  // the data loads.
  if (approval.isLoading) return <InfoRowSkeleton />;
  const explanation = explainApproval(approval);
  // The token contract gets a row only if it differs from the called contract. A direct call to
  // the token omits it, while a call to another contract that approves this token shows it.
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
      <AllowanceRow approval={approval} />
      {children}
      {isSameHex(approval.tokenAddress, calledContract) ? null : <TokenContractRow address={approval.tokenAddress} />}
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

/**
 * Has no loading state of its own, so the caller must wait for the approval to load, as
 * ApprovalRows does.
 */
export function AllowanceRow({ approval }: { approval: ApproveData }) {
  const { amountText, isRevoke, isUnlimited } = approval;
  // A revocation takes precedence over the amount text and reads as "nothing" instead of a figure.
  // The warning colour depends on isUnlimited alone.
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

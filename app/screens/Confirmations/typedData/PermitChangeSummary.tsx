import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { ApproveMethod } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { AllowanceFigure, AllowanceRisk } from '../approvals/AllowanceFigure';
import { AllowanceRow } from '../approvals/ApprovalRows';
import { explainApproval, getApprovalLabel } from '../approvals/approvalTexts';
import { PermissionEndRow } from '../approvals/PermissionEndRow';
import { Name } from '../names/Name';
import { InfoRow } from '../rows/InfoRow';
import { InfoRowDivider, InfoSection } from '../rows/InfoSection';
import { InPortions } from '../rows/InPortions';
import { SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { ConfirmationRowComponentIDs } from '../testIds';
import { TokenContractRow } from '../tokens/TokenContractRow';
import { describeEnd } from './describeEnd';
import type { Permit, PermitGrant } from './permits';
import { useGrantedApproval } from './useGrantedApproval';

/** Who may take what, how much and until when, from the permit's own signed fields. */
export function PermitChangeSummary({ permit }: { permit: Permit }) {
  const { deadline, grants, hasOtherCalls, isOnce, otherSpenders = [], spender } = permit;
  const isUnlimited = grants.some(({ isCollectible, value = 0n }) => !isCollectible && value >= NO_LIMIT);
  // The position is the key, because a token may occur twice.
  const rows = grants.map((grant, position) => ({ grant, position }));
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
      {hasOtherCalls ? <SimulationWarning text={strings('confirm.decoded.unknown')} /> : null}
      <InPortions>
        {rows.map(({ grant, position }) => (
          <Grant key={position} grant={grant} spender={spender} isOnly={grants.length === 1} />
        ))}
      </InPortions>
      <AlertRow field={RowAlertKey.Spender} label={strings('confirm.label.spender')}>
        <Name address={spender} />
      </AlertRow>
      {otherSpenders.map((other) => (
        <InfoRow key={other} label={strings('confirm.label.spender')}>
          <Name address={other} />
        </InfoRow>
      ))}
      <InfoRow label={strings('confirm.approval.signature_valid_until')}>{describeEnd(deadline)}</InfoRow>
      {grants.every(({ value }) => value === 0n) ? null : (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
          {isOnce ? strings('confirm.approval.once_explanation') : explainApproval({ ...PERMISSION, isUnlimited })}
        </Text>
      )}
      <InfoRowDivider />
    </InfoSection>
  );
}

const PERMISSION = { approveMethod: ApproveMethod.APPROVE, isRevoke: false };
/** Both sizes of amount use their largest value for "no limit". */
const NO_LIMIT = 2n ** 160n - 1n;

function Grant({ grant, spender, isOnly }: { grant: PermitGrant; spender: Permit['spender']; isOnly: boolean }) {
  const { expiration, tokenAddress } = grant;
  const approval = useGrantedApproval(grant, spender);
  if (!approval) return null;
  return (
    <>
      {isOnly ? (
        <>
          <AllowanceFigure label={getApprovalLabel(approval)} approval={approval} />
          <AllowanceRisk approval={approval} />
        </>
      ) : (
        <AllowanceRow approval={approval} />
      )}
      <TokenContractRow address={tokenAddress} />
      <PermissionEndRow expiration={expiration} />
    </>
  );
}

/*
 * Lays out the confirmation of an approval from the data that the caller has already decoded.
 * `Section` chooses the top rows by the approve method, and `ApproveRow` follows in the same card
 * with the spender and what the permission means. The two sections with an edit button pass it a
 * callback that rewrites the waiting transaction, so no edited limit is kept in these components.
 * `ContractRow` treats the token and the called contract as separate things, because they differ
 * for a Permit2 approval.
 */
import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { ApproveMethod } from '@nembra/transaction-controller';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AssetType } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { AccountTypeChangeRow } from '../accountType/AccountTypeChangeRow';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { NetworkFeeDetailsRow } from '../fees/NetworkFeeDetailsRow';
import { Name } from '../names/Name';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { AdvancedDetailsSection } from '../rows/AdvancedDetailsSection';
import { ConfirmationNetworkRow } from '../rows/ConfirmationNetworkRow';
import { FromRow } from '../rows/FromToRow';
import { InfoRow } from '../rows/InfoRow';
import { InfoRowDivider, InfoSection } from '../rows/InfoSection';
import { RequestOriginRow } from '../rows/RequestOriginRow';
import { SimulationDetails } from '../simulation/SimulationDetails';
import { ConfirmationInfoComponentIDs, ConfirmationRowComponentIDs } from '../testIds';
import { AllowanceFigure, AllowanceRisk } from './AllowanceFigure';
import { explainApproval, getApprovalLabel } from './approvalTexts';
import { EditSpendingCapButton } from './EditSpendingCap';
import { NewLimitRow } from './NewLimitRow';
import { PermissionEndRow } from './PermissionEndRow';
import { PillAndAddress } from './PillAndAddress';
import { useApproveTransactionActions } from './useApproveTransactionActions';
import type { ApproveData } from './useApproveTransactionData';

/** A transaction that only grants or revokes an approval. */
export function ApproveInfo({ approval }: { approval: ApproveData }) {
  return (
    <View testID={ConfirmationInfoComponentIDs.APPROVE}>
      <InfoSection testID={ConfirmationRowComponentIDs.APPROVAL}>
        <Section approval={approval} />
        <ApproveRow approval={approval} />
        <InfoRowDivider />
      </InfoSection>
      <SimulationDetails />
      <AccountTypeChangeRow />
      <RequestOriginRow />
      <ContractRow approval={approval} />
      <NetworkFeeDetailsRow />
      <ConfirmationNetworkRow />
      <FromRow />
      <AdvancedDetailsSection />
    </View>
  );
}

/**
 * The default branch takes both `approve` and `permit2Approve`, revocations included. A new method
 * would also land there and be shown as a spending cap, unless it gets a case of its own.
 */
function Section({ approval }: { approval: ApproveData }) {
  switch (approval.approveMethod) {
    case ApproveMethod.SET_APPROVAL_FOR_ALL:
      return <ApprovalForAllSection approval={approval} />;
    case ApproveMethod.INCREASE_ALLOWANCE:
    case ApproveMethod.DECREASE_ALLOWANCE:
      return <AllowanceChangeSection approval={approval} />;
    default:
      return <SpendingCapSection approval={approval} />;
  }
}

/**
 * There is no check here for a revocation, a collectible or unknown decimals: the edit button
 * returns null for these by itself.
 */
function SpendingCapSection({ approval }: { approval: ApproveData }) {
  const { onSpendingCapUpdate } = useApproveTransactionActions();
  return (
    <>
      <AllowanceFigure label={getApprovalLabel(approval)} approval={approval}>
        <EditSpendingCapButton approval={approval} onSave={onSpendingCapUpdate} />
      </AllowanceFigure>
      <AllowanceRisk approval={approval} />
    </>
  );
}

/**
 * The figure here is the difference and not the resulting limit, so `NewLimitRow` adds the sum:
 * with 12.5 allowed, a rise by 2 gives a new limit of 14.5. That row vanishes if the current
 * allowance cannot be read, and the figure then stands alone.
 */
function AllowanceChangeSection({ approval }: { approval: ApproveData }) {
  const { onSpendingCapUpdate } = useApproveTransactionActions();
  return (
    <>
      <AllowanceFigure label={getApprovalLabel(approval)} approval={approval}>
        <EditSpendingCapButton approval={approval} onSave={onSpendingCapUpdate} />
      </AllowanceFigure>
      <NewLimitRow approval={approval} />
    </>
  );
}

/**
 * This permission is a yes or no without an amount, so it gets neither an edit button nor a new
 * limit.
 */
const ApprovalForAllSection = ({ approval }: { approval: ApproveData }) => (
  <AllowanceFigure label={getApprovalLabel(approval)} approval={approval} />
);

/** The spender, and what the approval allows. */
function ApproveRow({ approval }: { approval: ApproveData }) {
  // Undefined for a revocation or a decrease. The text is then left out as a whole, so its bottom
  // padding does not leave a gap.
  const explanation = explainApproval(approval);
  return (
    <>
      <AlertRow field={RowAlertKey.Spender} label={strings('confirm.label.spender')}>
        <Name address={approval.spender} />
      </AlertRow>
      <PermissionEndRow expiration={approval.expiration} />
      {explanation ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
          {explanation}
        </Text>
      ) : null}
    </>
  );
}

/** The token's contract address, because a token's name is unchecked. */
function ContractRow({ approval }: { approval: ApproveData }) {
  // `txParams.to` is the contract that is called, and `tokenAddress` the one whose tokens are at
  // stake. `PillAndAddress` names whatever is in `to`, so it gets a copy with the token's address
  // in its place; the transaction itself stays untouched.
  const { txParams } = useTransactionMetadataOrThrow();
  const { amountText, approveMethod, asset, isLoading, tokenAddress, value } = approval;
  // For an ERC-721 token, the second argument of `approve` is an id and not an amount: a value of
  // 7n is item #7. `setApprovalForAll` on the same contract covers the collection, so it is shown
  // with the amount text instead.
  const isOneItem = asset.type === AssetType.ERC721 && approveMethod !== ApproveMethod.SET_APPROVAL_FOR_ALL;
  // Chooses the label only. Approving 25 tokens counts as setting a limit, while approving 0 or
  // raising the limit by 25 gets the plain label for the token's contract.
  const setsLimit = !approval.isRevoke && !isChange(approveMethod);
  // A Permit2 approval is sent to the shared contract and names the token in its arguments, so the
  // called contract needs a row of its own. For the other methods the two addresses are the same,
  // and the row would repeat the one above.
  const isPermit2 = approveMethod === ApproveMethod.PERMIT2_APPROVE;
  return (
    <>
      {isLoading ? null : (
        <StaticChangesLayout label={strings(setsLimit ? 'confirm.approval.later' : 'confirm.label.token_contract')}>
          <PillAndAddress
            amount={amountText}
            isERC20={!isOneItem}
            tokenId={String(value)}
            transactionMetadata={{ txParams: { ...txParams, to: tokenAddress } }}
          />
        </StaticChangesLayout>
      )}
      {isPermit2 && txParams.to ? (
        <AlertRow field={RowAlertKey.InteractingWith} label={strings('confirm.label.interacting_with')}>
          <Name address={txParams.to} isContract />
        </AlertRow>
      ) : null}
    </>
  );
}

/**
 * For these two methods `value` is a difference, so it must not be presented as the limit itself.
 */
const isChange = (method: ApproveMethod) =>
  method === ApproveMethod.INCREASE_ALLOWANCE || method === ApproveMethod.DECREASE_ALLOWANCE;

const StaticChangesLayout = ({ label, children }: { label: string; children: ReactNode }) => (
  <InfoRow label={label}>{children}</InfoRow>
);

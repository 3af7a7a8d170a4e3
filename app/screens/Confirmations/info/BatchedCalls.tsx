/*
 * Draws the calls of a batch one below the other, each with a step number and the rows that its
 * own data call for. BatchedCalls passes the chain, the sender and the atomic flag on to
 * BatchedCall, which reads an approval or a token transfer out of the call and chooses the rows.
 * In an atomic batch BatchedCapEditor lets the user change a spending cap, and it refers to the
 * call by its position in the list.
 */
import { FontWeight, Text } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { type NestedTransaction, TransactionType } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { describeAmount } from '../amounts/describeAmount';
import { resolveTransfer } from '../amounts/TransferProvider';
import { ApprovalRows } from '../approvals/ApprovalRows';
import { CallApprovals } from '../approvals/CallApprovals';
import { EditSpendingCapButton } from '../approvals/EditSpendingCap';
import { type ApproveData, useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useBatchApproveBalanceActions } from '../approvals/useBatchApproveBalanceActions';
import { Name } from '../names/Name';
import { readTransfer } from '../request/readTransfer';
import { AccordionRow } from '../rows/AccordionRow';
import { DataBox } from '../rows/DataBox';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { InfoRowDivider, InfoSection } from '../rows/InfoSection';
import { ChainValueDisplay } from '../rows/ValueRow';
import { TokenContractRow } from '../tokens/TokenContractRow';
import { useTokenAsset } from '../tokens/useTokenAsset';

type Batch = {
  chainId: Hex;
  from: Hex;
  /** Whether the calls are sent as one transaction, which can still be changed. */
  isAtomic?: boolean;
};

/** Every call of a batch, expanded: any single one of them can empty the account. */
export function BatchedCalls({ calls, ...batch }: Batch & { calls: NestedTransaction[] }) {
  // Steps count from 1 for the reader, while the index handed down counts from 0: the third call
  // is step 3 with index 2.
  return calls
    .map((call, index) => ({ call, step: index + 1 }))
    .map(({ call, step }) => (
      <InfoSection key={step} testID={`batched-call-${step}`}>
        <Text fontWeight={FontWeight.Medium} accessibilityRole="header" twClassName="pt-2">
          {strings('confirm.step', { step, count: calls.length })}
        </Text>
        <BatchedCall {...batch} call={call} index={step - 1} />
        <InfoRowDivider />
      </InfoSection>
    ));
}

function BatchedCall({ call, index, chainId, from, isAtomic }: Batch & { call: NestedTransaction; index: number }) {
  const { to, data, value } = call;
  // "0x" is how empty data are written, so such a call counts as a plain sending of coins.
  const hasData = Boolean(data) && data !== '0x';
  const approval = useApproveTransactionData(call);
  // The call's data decide what it is; its declared type is unchecked.
  const read = hasData
    ? readTransfer({ type: TransactionType.tokenMethodTransfer, txParams: { from, to, data } })
    : undefined;
  // Called even when no transfer was read, with an undefined address, because a hook may not
  // depend on a condition.
  const asset = useTokenAsset(read?.tokenAddress);
  // Both resolving the transfer and describing its amount use the asset, so the rows wait for it.
  if (asset.isPending) return <InfoRowSkeleton />;
  const transfer = read && resolveTransfer(read, asset);
  // A token transfer is addressed to the token's contract, and the recipient stands in the data.
  // The row below must name that recipient; the contract gets a row of its own.
  const party = transfer?.recipient ?? to;
  // The rows are not exclusive. A token transfer that also carries coins shows two amounts. A call
  // with unrecognised data is labelled as an interaction, names the contract and offers the raw
  // data, whereas plain coins get the "to" label and no data. An approval that stands alone hides
  // the data, as its rows already explain it.
  return (
    <>
      {approval ? (
        <ApprovalRows approval={approval} calledContract={call.to}>
          {isAtomic ? <BatchedCapEditor approval={approval} index={index} /> : null}
        </ApprovalRows>
      ) : (
        <CallApprovals call={call} />
      )}
      {transfer ? (
        <InfoRow label={strings('confirm.label.amount')}>
          {describeAmount(asset, transfer.amount, transfer.tokenId).text}
        </InfoRow>
      ) : null}
      <TokenContractRow address={transfer?.tokenAddress} />
      {value && BigInt(value) > 0n ? (
        <InfoRow label={strings('confirm.label.amount')}>
          <ChainValueDisplay chainId={chainId} value={value} />
        </InfoRow>
      ) : null}
      {party ? (
        <InfoRow label={strings(hasData && !transfer ? 'confirm.label.interacting_with' : 'confirm.label.to')}>
          <Name address={party} isContract={hasData && !transfer} />
        </InfoRow>
      ) : null}
      {hasData && !approval?.isAlone && !transfer ? (
        <AccordionRow header={strings('confirm.advanced_details')}>
          <DataBox data={data} />
        </AccordionRow>
      ) : null}
    </>
  );
}

function BatchedCapEditor({ approval, index }: { approval: ApproveData; index: number }) {
  const { onApprovalAmountUpdate } = useBatchApproveBalanceActions();
  const { decimals } = approval.asset;
  // The index has to match the call's place in the transaction's nested list. Filtering or sorting
  // the calls before they are numbered would change the cap of another call. The decimals go along
  // because the user types the cap as text.
  return (
    <EditSpendingCapButton
      approval={approval}
      onSave={(typed) => onApprovalAmountUpdate({ nestedTransactionIndex: index, decimals }, typed)}
    />
  );
}

import { ApprovalType, areAddressesEqual, type Hex } from '@nembra/primitives';
import {
  type DecodedStateChange,
  DecodingDataChangeType,
  type TypedSignatureRequest,
} from '@nembra/signature-controller';
import { useSelector } from 'react-redux';
import { TokenStandard } from '~/constants/tokens';
import { strings, type TextKey } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { AllowanceFigure } from '../approvals/AllowanceFigure';
import { Name } from '../names/Name';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { InPortions } from '../rows/InPortions';
import { SimulationDetailsLayout, SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { TokenContractRow } from '../tokens/TokenContractRow';
import { NativeAmountDisplay, TokenAmountDisplay } from './AmountDisplays';
import { getStateChangeType } from './decodedChanges';
import { describeEnd } from './describeEnd';
import { getSignedDeal, type SignedDeal } from './signedDeals';
import { useGrantedApproval } from './useGrantedApproval';

/**
 * The effects of the signature: read from its own fields if possible, otherwise as reported by the decoding service.
 */
export function DecodedStateChangeList() {
  const request = useSignatureRequest();
  const deal = getSignedDeal(request);
  if (request?.type !== ApprovalType.EthSignTypedData) return null;
  return (
    <SimulationDetailsLayout>
      {deal ? <SignedChanges deal={deal} /> : <ChangesByService request={request} />}
    </SimulationDetailsLayout>
  );
}

/** These come from the signed fields, so no service can change them. */
function SignedChanges({ deal: { changes, isOrder, othersGain, deadline } }: { deal: SignedDeal }) {
  const ownAccounts = useSelector(selectInternalAccounts);
  const hasGain =
    changes.some(({ changeType }) => changeType === DecodingDataChangeType.Receive) ||
    ownAccounts.some(({ address }) => areAddressesEqual(address, othersGain?.address));
  return (
    <>
      {isOrder || changes.some(({ tokenID }) => tokenID !== undefined) ? (
        <ChangeRows changes={changes} />
      ) : (
        changes.map((change) => <Payment key="payment" change={change} />)
      )}
      {othersGain ? (
        <>
          <ChangeRow change={othersGain} label={strings('confirm.decoded.others_gain')} />
          <RecipientRow address={othersGain.address} />
        </>
      ) : null}
      {isOrder && !hasGain ? <SimulationWarning text={strings('confirm.decoded.no_gain')} /> : null}
      {deadline ? (
        <InfoRow label={strings('confirm.approval.signature_valid_until')}>{describeEnd(deadline)}</InfoRow>
      ) : null}
      {isOrder ? null : <SimulationWarning text={strings('confirm.decoded.transfer_explanation')} />}
    </>
  );
}

function Payment({ change: { address, amount, contractAddress: tokenAddress } }: { change: DecodedStateChange }) {
  const approval = useGrantedApproval(tokenAddress && { tokenAddress, value: BigInt(amount), isCollectible: false });
  return (
    <>
      {approval ? (
        <AllowanceFigure label={strings('confirm.decoded.transfer')} approval={{ ...approval, isRevoke: false }} />
      ) : null}
      <TokenContractRow address={tokenAddress} />
      {address ? <RecipientRow address={address} /> : null}
    </>
  );
}

const RecipientRow = ({ address }: { address: Hex }) => (
  <AlertRow field={RowAlertKey.FromToAddress} label={strings('confirm.label.to')}>
    <Name address={address} />
  </AlertRow>
);

function ChangesByService({ request }: { request: TypedSignatureRequest }) {
  const { decodingData, decodingLoading } = request;
  if (decodingLoading) return <InfoRowSkeleton />;
  const changes = decodingData?.error ? undefined : decodingData?.stateChanges;
  // An empty result is not shown as "no changes": the decoding service may not know a new type of order.
  return changes?.length ? (
    <ChangeRows changes={changes} />
  ) : (
    <SimulationWarning text={strings('confirm.decoded.unknown')} />
  );
}

function ChangeRows({ changes }: { changes: DecodedStateChange[] }) {
  // What the user gives comes first.
  const order = Object.keys(LABELS);
  const rows = changes
    .map((change, position) => ({ change, position }))
    .sort((one, other) => order.indexOf(one.change.changeType) - order.indexOf(other.change.changeType))
    .map(({ change, position }) => <ChangeRow key={position} change={change} label={getLabel(changes, change)} />);
  return <InPortions>{rows}</InPortions>;
}

const LABELS = {
  [DecodingDataChangeType.Transfer]: 'confirm.decoded.transfer',
  [DecodingDataChangeType.Listing]: 'confirm.decoded.listing',
  [DecodingDataChangeType.Bidding]: 'confirm.decoded.bidding',
  [DecodingDataChangeType.Approve]: 'confirm.approval.may_take',
  [DecodingDataChangeType.Revoke]: 'confirm.decoded.revoke',
  [DecodingDataChangeType.Receive]: 'confirm.decoded.receive',
} as const satisfies Record<DecodingDataChangeType, TextKey>;

function getLabel(changes: DecodedStateChange[], change: DecodedStateChange): string {
  const kind = getStateChangeType(changes, change);
  return strings(kind ? `confirm.decoded.${kind}` : LABELS[change.changeType]);
}

function ChangeRow({ change, label }: { change: DecodedStateChange; label: string }) {
  const { address, amount, assetType, changeType, contractAddress, tokenID } = change;
  return (
    <>
      <InfoRow label={label}>
        {contractAddress ? (
          <TokenAmountDisplay
            tokenAddress={contractAddress}
            amount={BigInt(amount)}
            tokenId={tokenID === undefined ? undefined : BigInt(tokenID)}
            isAnyItem={assetType !== TokenStandard.ERC20 && tokenID === undefined}
          />
        ) : (
          <NativeAmountDisplay amount={BigInt(amount)} />
        )}
      </InfoRow>
      <TokenContractRow address={contractAddress} />
      {address && changeType === DecodingDataChangeType.Approve ? (
        <InfoRow label={strings('confirm.label.spender')}>
          <Name address={address} />
        </InfoRow>
      ) : null}
      {address && changeType === DecodingDataChangeType.Transfer ? <RecipientRow address={address} /> : null}
    </>
  );
}

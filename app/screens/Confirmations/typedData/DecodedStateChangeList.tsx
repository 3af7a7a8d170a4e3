import { ApprovalType } from '@nembra/primitives';
import {
  type DecodedStateChange,
  DecodingDataChangeType,
  type TypedSignatureRequest,
} from '@nembra/signature-controller';
import { strings, type TextKey } from '~/locales/i18n';
import { Name } from '../names/Name';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { SimulationDetailsLayout, SimulationWarning } from '../simulation/SimulationDetailsLayout';
import { NativeAmountDisplay, TokenAmountDisplay } from './AmountDisplays';
import { getStateChangeType } from './decodedChanges';
import { isRecognizedOrder } from './permits';

/** What a service says that the signature lets happen. */
export function DecodedStateChangeList() {
  const request = useSignatureRequest();
  if (request?.type !== ApprovalType.EthSignTypedData) return null;
  return (
    <SimulationDetailsLayout>
      <Changes request={request} />
    </SimulationDetailsLayout>
  );
}

function Changes({ request }: { request: TypedSignatureRequest }) {
  const { decodingData, decodingLoading } = request;
  if (decodingLoading) return <InfoRowSkeleton />;
  const changes = decodingData?.error ? undefined : decodingData?.stateChanges;
  // An order always gives something away, whatever its reader has found.
  if (!changes || (changes.length === 0 && isRecognizedOrder(request))) {
    return <SimulationWarning text={strings('confirm.decoded.unknown')} />;
  }
  if (changes.length === 0) {
    return <InfoRow label={strings('confirm.decoded.title')}>{strings('confirm.decoded.nothing')}</InfoRow>;
  }
  // What leaves stands first.
  const order = Object.keys(LABELS);
  return changes
    .map((change, position) => ({ change, position }))
    .sort((one, other) => order.indexOf(one.change.changeType) - order.indexOf(other.change.changeType))
    .map(({ change, position }) => <ChangeRow key={position} change={change} label={getLabel(changes, change)} />);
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
  const { address, amount, contractAddress, tokenID } = change;
  return (
    <>
      <InfoRow label={label}>
        {contractAddress ? (
          <TokenAmountDisplay
            tokenAddress={contractAddress}
            amount={BigInt(amount)}
            tokenId={tokenID === undefined ? undefined : BigInt(tokenID)}
          />
        ) : (
          <NativeAmountDisplay amount={BigInt(amount)} />
        )}
      </InfoRow>
      {address && change.changeType === DecodingDataChangeType.Approve ? (
        <InfoRow label={strings('confirm.label.spender')}>
          <Name address={address} />
        </InfoRow>
      ) : null}
    </>
  );
}

import { strings } from '~/locales/i18n';
import { resolveTransfer } from '../amounts/TransferProvider';
import { Name } from '../names/Name';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { InPortions } from '../rows/InPortions';
import { useTokenAsset } from '../tokens/useTokenAsset';
import { BalanceChangeRow } from './BalanceChangeRow';
import { type TakenTransfer, useTakenTransfers } from './useTakenTransfers';

/** The tokens that leave the user's other accounts. */
export function TakenTokens() {
  const rows = useTakenTransfers().map((transfer, position) => ({ transfer, position }));
  return (
    <InPortions>
      {rows.map(({ transfer, position }) => (
        <TakenToken key={position} transfer={transfer} />
      ))}
    </InPortions>
  );
}

function TakenToken({ transfer }: { transfer: TakenTransfer }) {
  const { owner, recipient, tokenAddress: address } = transfer;
  const asset = useTokenAsset(address);
  if (asset.isPending) return <InfoRowSkeleton />;
  const { amount, tokenId } = resolveTransfer(transfer, asset);
  return (
    <>
      <BalanceChangeRow change={{ amount: -amount, asset: { address, tokenId } }} />
      <InfoRow label={strings('confirm.label.taken_from')}>
        <Name address={owner} />
      </InfoRow>
      <InfoRow label={strings('confirm.label.to')}>
        <Name address={recipient} />
      </InfoRow>
    </>
  );
}

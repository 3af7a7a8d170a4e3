import { FontFamily, FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { describeAmount } from '../amounts/describeAmount';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { Name } from '../names/Name';
import { InfoRow, InfoRowSkeleton } from '../rows/InfoRow';
import { NftThumbnail } from '../tokens/NftThumbnail';
import { useListedPrice } from '../tokens/useListedPrice';
import { useTokenAsset } from '../tokens/useTokenAsset';
import type { BalanceChange } from './balanceChanges';

export function BalanceChangeRow({ change: { amount, asset, taken } }: { change: BalanceChange }) {
  const tw = useTailwind();
  const token = useTokenAsset(asset.address);
  const isUnpriced = !token.isPending && !token.fiatRate && asset.tokenId === undefined;
  const listedPrice = useListedPrice(isUnpriced ? asset.address : undefined);
  const formatFiat = useFiatFormatter();
  if (token.isPending) return <InfoRowSkeleton />;
  const isOutgoing = amount < 0n;
  const priced = { ...token, fiatRate: token.fiatRate ?? listedPrice };
  const { text, fiatValue } = describeAmount(priced, isOutgoing ? -amount : amount, asset.tokenId);
  const row = (
    <InfoRow
      label={strings(isOutgoing ? 'simulation_details.outgoing_heading' : 'simulation_details.incoming_heading')}
    >
      <View style={tw('shrink items-end')}>
        <Text
          fontWeight={FontWeight.Medium}
          color={isOutgoing ? TextColor.ErrorDefault : TextColor.SuccessDefault}
          twClassName="text-right"
        >
          {`${isOutgoing ? '-' : '+'}${text}`}
        </Text>
        <NftThumbnail address={asset.address} tokenId={asset.tokenId} />
        {fiatValue ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {formatFiat(fiatValue)}
          </Text>
        ) : null}
        {/* Any contract can give itself the name of a valuable coin. */}
        {asset.address && !token.isVouchedFor ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} fontFamily={FontFamily.Mono}>
            {renderShortAddress(toFormattedAddress(asset.address))}
          </Text>
        ) : null}
      </View>
    </InfoRow>
  );
  if (!taken) return row;
  return (
    <>
      {row}
      <InfoRow label={strings('confirm.label.taken_from')}>
        <Name address={taken.owner} />
      </InfoRow>
      <InfoRow label={strings('confirm.label.to')}>
        <Name address={taken.recipient} />
      </InfoRow>
    </>
  );
}

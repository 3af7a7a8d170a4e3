/*
 * Shows the token being paid, an arrow, the kUSD token and the arriving amount to the cent, with
 * the flow text below. Until a pay token is known and the summary is no longer pending, a skeleton
 * stands in its place. The payment side comes from the pay token and the kUSD side from the
 * transaction.
 */
import { Figure, Icon, IconColor, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { formatToTheCent, usePaySummary, useTransactionPayToken } from '~/components/UI/TransactionPay';
import { KUSD_TOKEN } from '~/constants/kusd';
import { useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { TokenConversionAssetHeaderTestIds as ids } from '../testIds';

/** The converted token, and the kUSD that the user receives. */
export function TokenConversionAssetHeader() {
  const tw = useTailwind();
  // addConversion sends its transaction to the kUSD contract, so txParams.to is the token's
  // address here and not the recipient's.
  const { chainId, txParams } = useTransactionMetadataOrThrow();
  const { payToken } = useTransactionPayToken();
  const { arrivingUsd, flow, isPending } = usePaySummary();
  // Stands after the hooks, because React needs them to run in the same order on each render.
  if (!payToken || isPending) return <TokenConversionAssetHeaderSkeleton />;
  return (
    <View style={tw('gap-4 pb-6')} testID={ids.CONTAINER}>
      <View style={tw('flex-row items-center gap-3')}>
        <TokenAvatar address={payToken.address} chainId={payToken.chainId} name={payToken.symbol} />
        <Icon name="ArrowRight" color={IconColor.IconAlternative} />
        <TokenAvatar address={txParams.to ?? ''} chainId={chainId} name={KUSD_TOKEN.symbol} />
      </View>
      <Figure amount={formatToTheCent(arrivingUsd)} unit={KUSD_TOKEN.symbol} />
      <Text color={TextColor.TextAlternative}>{flow}</Text>
    </View>
  );
}

export function TokenConversionAssetHeaderSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4 pb-6')} testID={ids.SKELETON}>
      <Skeleton width={120} height={40} />
      <Skeleton width={200} height={64} />
      <Skeleton width={160} height={24} />
    </View>
  );
}

import {
  AvatarToken,
  BadgeNetwork,
  BadgeWrapper,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';

export function HeroNft({ transfer: { asset, amount, tokenId } }: { transfer: TokenAmount }) {
  const tw = useTailwind();
  const network = useNetworkInfo(useConfirmationRequest().chainId);
  const name = asset.name ?? strings('confirm.collectible');
  return (
    <View style={tw('flex-row items-center gap-4')} testID={ConfirmationRowComponentIDs.HERO_AMOUNT}>
      <View style={tw('flex-1 gap-1')}>
        <Text variant={TextVariant.HeadingLg}>{amount === 1n ? name : `${amount} × ${name}`}</Text>
        <Text color={TextColor.TextAlternative}>{`#${tokenId}`}</Text>
      </View>
      <BadgeWrapper badge={<BadgeNetwork {...network} />}>
        <AvatarToken name={name} size="xl" />
      </BadgeWrapper>
    </View>
  );
}

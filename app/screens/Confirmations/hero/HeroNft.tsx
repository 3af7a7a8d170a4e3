/*
 * Shows a collectible that is being sent: its name, number and collection beside its picture, with
 * the network as a badge. The details from useNft may be absent; the asset's name, or a general
 * word, then serves as the name, and an avatar replaces the picture.
 */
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
import { NftMediaView } from '~/components/UI/NftMedia';
import { strings } from '~/locales/i18n';
import type { TokenAmount } from '../amounts/TransferProvider';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { useNft } from '../tokens/useNft';

export function HeroNft({ transfer: { asset, amount, tokenAddress, tokenId } }: { transfer: TokenAmount }) {
  const tw = useTailwind();
  const network = useNetworkInfo(useConfirmationRequest().chainId);
  const nft = useNft(tokenAddress, tokenId);
  const collection = asset.name ?? strings('confirm.collectible');
  // An item without its own name takes the collection's. The second line then holds only the
  // number, as in "Cats" above "#7", so the collection is not named twice.
  const name = nft?.name ?? collection;
  // A quantity other than one precedes the name: 3n reads "3 × Cats".
  return (
    <View style={tw('flex-row items-center gap-4')} testID={ConfirmationRowComponentIDs.HERO_AMOUNT}>
      <View style={tw('flex-1 gap-1')}>
        <Text variant={TextVariant.HeadingLg}>{amount === 1n ? name : `${amount} × ${name}`}</Text>
        <Text color={TextColor.TextAlternative}>{nft?.name ? `${collection} #${tokenId}` : `#${tokenId}`}</Text>
      </View>
      <BadgeWrapper badge={<BadgeNetwork {...network} />}>
        {nft ? <NftMediaView collectible={nft} small /> : <AvatarToken name={name} size="xl" />}
      </BadgeWrapper>
    </View>
  );
}

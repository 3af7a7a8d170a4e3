import {
  FontWeight,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useNavigation } from '@react-navigation/native';
import { memo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getNftName, NftMediaView, useNftMedia } from '~/components/UI/NftMedia';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectNftContractName } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { renderShortAddress } from '~/util/address';
import { NftTestIds } from '../testIds';

export type NftGridItemProps = { item: Nft; onLongPress?: (nft: Nft) => void };

/** A contract can report an amount of 78 digits, which would cover the image. */
const shortenCount = (balance = '') => (balance.length > 4 ? '9999+' : balance);

/** One NFT of the grid: its image, its name and its collection. */
export const NftGridItem = memo(function NftGridItem({ item, onLongPress }: NftGridItemProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const contractName = useSelector((state: RootState) => selectNftContractName(state, item));
  const { videoUrl } = useNftMedia(item);
  // With enlarged text one line is too short for the number at the end of a name.
  const numberOfLines = useOneLine() ?? 2;
  const name = getNftName(item);
  const collection = item.collection?.name || contractName || renderShortAddress(item.address);
  const isSeveral = item.balance !== undefined && item.balance !== '1';
  const badge = tw('absolute bottom-2 right-2 h-7 min-w-7 items-center justify-center rounded-lg bg-default px-1.5');
  return (
    <Touchable
      onPress={() => navigate(RouteNames.NFT_DETAILS, { collectible: item })}
      onLongPress={onLongPress && (() => onLongPress(item))}
      accessibilityLabel={[name, collection, isSeveral ? `×${item.balance}` : undefined].filter(Boolean).join(', ')}
      testID={NftTestIds.GRID_ITEM(item.tokenId)}
      style={tw('pb-4')}
      pressedStyle={tw('opacity-70')}
    >
      <View>
        <NftMediaView collectible={item} captioned />
        {isSeveral ? (
          <View style={badge}>
            <Text
              variant={TextVariant.BodySm}
              fontWeight={FontWeight.Medium}
              numberOfLines={1}
              maxFontSizeMultiplier={1.3}
            >
              {`×${shortenCount(item.balance)}`}
            </Text>
          </View>
        ) : videoUrl ? (
          <View style={badge} accessibilityLabel={strings('nft_details.video')}>
            <Icon name="Play" size={IconSize.Sm} />
          </View>
        ) : null}
      </View>
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        numberOfLines={numberOfLines}
        twClassName="pt-2"
      >
        {name}
      </Text>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
        {collection}
      </Text>
    </Touchable>
  );
});

import {
  BadgeNetwork,
  BadgeWrapper,
  Button,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getNetworkBadgeSource } from '~/util/assets';
import { getNftName, shortenTokenId } from './getNftName';
import { NftPicture } from './NftPicture';
import { NftMediaTestIds as ids } from './testIds';
import { type ShownNft, useNftMedia } from './useNftMedia';
import { VideoPlayer } from './VideoPlayer';

export type NftMediaViewProps = {
  collectible: ShownNft;
  tiny?: boolean;
  small?: boolean;
  big?: boolean;
  /** Fills the parent's width. Plays videos, and links to the setting that blocks the media. */
  cover?: boolean;
  /** Fills the parent's width, with the NFT's name below. */
  captioned?: boolean;
  /** Shows the whole image when it is not square. */
  isFullRatio?: boolean;
  onPressColectible?: () => void;
  style?: StyleProp<ViewStyle>;
};

const SIDES = { tiny: 32, small: 50, big: 260 };

/** The image or video of an NFT. Its number is shown when there is no media or it may not be loaded. */
export function NftMediaView(props: NftMediaViewProps) {
  const { collectible, tiny, small, big, cover, captioned, isFullRatio, onPressColectible, style } = props;
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { pictureUrl, videoUrl, unnamedUrl, blockedBy } = useNftMedia(collectible, {
    small: small || tiny || captioned,
  });
  const [failed, setFailed] = useState<readonly string[]>([]);
  const label = getNftName(collectible);
  const side = tiny ? SIDES.tiny : small ? SIDES.small : big ? SIDES.big : undefined;
  const size: ViewStyle = side ? { width: side, height: side } : { width: '100%', aspectRatio: 1 };
  const color = collectible.backgroundColor;

  const failPicture = useCallback(() => setFailed((all) => [...all, `picture ${pictureUrl}`]), [pictureUrl]);
  const askToShow = () => {
    const { SHOW_IPFS, SHOW_NFT_DISPLAY_MEDIA } = RouteNames.SHEET;
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: blockedBy === 'ipfs' ? SHOW_IPFS : SHOW_NFT_DISPLAY_MEDIA });
  };
  const press = cover && blockedBy ? askToShow : onPressColectible;

  const hasPicture = pictureUrl && !failed.includes(`picture ${pictureUrl}`);
  const films = cover ? [videoUrl, hasPicture ? undefined : unnamedUrl] : [];
  const filmUrl = films.find((url) => url && !failed.includes(`film ${url}`));
  const frame = [
    tw('overflow-hidden border border-muted bg-section'),
    { borderRadius: 12 },
    size,
    color !== undefined && (filmUrl || hasPicture) && { backgroundColor: `#${color}` },
    style,
  ];

  if (filmUrl) {
    return (
      <View style={frame}>
        <VideoPlayer
          key={filmUrl}
          url={filmUrl}
          label={label}
          onError={() => setFailed((all) => [...all, `film ${filmUrl}`])}
        />
      </View>
    );
  }
  const content = hasPicture ? (
    <NftPicture url={pictureUrl} label={label} resizeMode={isFullRatio ? 'contain' : 'cover'} onError={failPicture} />
  ) : (
    <Fallback {...props} blockedBy={blockedBy} onShow={cover ? askToShow : undefined} />
  );
  if (!press) return <View style={frame}>{content}</View>;
  return (
    <Touchable onPress={press} accessibilityLabel={label} style={frame} pressedStyle={tw('opacity-70')}>
      {content}
    </Touchable>
  );
}

type FallbackProps = NftMediaViewProps & { blockedBy?: 'media' | 'ipfs'; onShow?: () => void };

function Fallback({ collectible, tiny, small, big, captioned, blockedBy, onShow }: FallbackProps) {
  const tw = useTailwind();
  const { chainId, tokenId } = collectible;
  const networkName = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const middle = tw('h-full w-full items-center justify-center gap-3');
  const icon = (
    <Icon name="ImageSlash" size={captioned ? IconSize.Lg : IconSize.Md} color={IconColor.IconAlternative} />
  );
  const isLarge = !tiny && !small && !captioned;
  const number = tokenId ? ` #${shortenTokenId(tokenId)}` : '';
  const testID = blockedBy === 'ipfs' ? ids.IPFS_FALLBACK : ids.FALLBACK;
  if (!isLarge) {
    return (
      <View style={middle} testID={testID}>
        {icon}
      </View>
    );
  }
  return (
    <View style={middle} testID={testID}>
      <BadgeWrapper
        badge={<BadgeNetwork name={networkName ?? ''} src={getNetworkBadgeSource(chainId)} />}
        twClassName="self-center"
      >
        <View style={tw('p-2')}>{icon}</View>
      </BadgeWrapper>
      <Text variant={big ? TextVariant.BodyLg : TextVariant.BodyMd} color={TextColor.TextAlternative}>
        {number}
      </Text>
      {blockedBy && onShow ? (
        <Button variant="tertiary" size="md" onPress={onShow}>
          {strings('choose_password.show')}
        </Button>
      ) : null}
    </View>
  );
}

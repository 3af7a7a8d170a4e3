import { type ActivityTokenAmount, getActivityTokenAddress } from '@nembra/activity-formatting';
import {
  type AvatarBaseSize,
  AvatarIcon,
  AvatarToken,
  BadgeNetwork,
  BadgeWrapper,
  type IconName,
  useTailwind,
} from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import {
  type CaipAssetType,
  getChainIdOfAsset,
  getHexEvmChainId,
  safeNormalizeAssetId,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { memo, useEffect } from 'react';
import { Image, type ImageSourcePropType, View } from 'react-native';
import { useSelector } from 'react-redux';
import { NftMediaView } from '~/components/UI/NftMedia';
import { TokenAvatar } from '~/components/UI/Tokens';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';
import { activityListRowAvatarSingleTestId, activityListRowAvatarStackTestId } from '../testIds';

type ActivityListItemRowIconProps = {
  tokens: readonly ActivityTokenAmount[];
  /** Shown instead of the token icons. */
  nft?: Nft;
  fallbackIconName?: IconName;
  isFailed?: boolean;
  networkImageSource?: ImageSourcePropType;
  testIdSuffix: number | string;
};

/** The icons of an item's tokens, with a badge for the network. */
export const ActivityListItemRowIcon = memo(function ActivityListItemRowIcon({
  tokens: [first, second],
  nft,
  fallbackIconName = 'Contract',
  isFailed = false,
  networkImageSource,
  testIdSuffix,
}: ActivityListItemRowIconProps) {
  const tw = useTailwind();
  const uri = typeof networkImageSource === 'object' && 'uri' in networkImageSource && networkImageSource.uri;
  useEffect(() => {
    // Errors are ignored, because the badge loads the image again.
    if (uri) Image.prefetch(uri).catch(() => {});
  }, [uri]);

  const single = activityListRowAvatarSingleTestId(testIdSuffix);
  const avatar = (
    <View style={tw('h-10 w-10', isFailed && (nft || first) && 'opacity-50')}>
      {nft ? (
        <View testID={single}>
          <NftMediaView collectible={nft} tiny style={tw('h-10 w-10')} />
        </View>
      ) : first && second ? (
        <View style={tw('h-10 w-10')} testID={activityListRowAvatarStackTestId(testIdSuffix)}>
          <Token token={first} size="sm" />
          <View style={tw('absolute -right-0.5 top-2 rounded-full bg-default p-0.5')}>
            <Token token={second} size="sm" />
          </View>
        </View>
      ) : first ? (
        <View testID={single}>
          <Token token={first} size="lg" />
        </View>
      ) : (
        <AvatarIcon iconName={fallbackIconName} severity={isFailed ? 'danger' : 'neutral'} size="lg" testID={single} />
      )}
    </View>
  );
  if (!networkImageSource) return avatar;
  return (
    <BadgeWrapper position="bottom-right" badge={<BadgeNetwork name="" src={networkImageSource} />}>
      {avatar}
    </BadgeWrapper>
  );
});

function Token({ token, size }: { token: ActivityTokenAmount; size: AvatarBaseSize }) {
  const { assetId, symbol = '?' } = token;
  const info = useSelector(
    (state: RootState) => selectAssetsInfo(state)[safeNormalizeAssetId(assetId ?? '') as CaipAssetType],
  );
  if (!assetId) return <AvatarToken name={symbol} size={size} />;
  const chainId = getChainIdOfAsset(assetId);
  return (
    <TokenAvatar
      address={getActivityTokenAddress(token) ?? ZERO_ADDRESS}
      chainId={getHexEvmChainId(chainId) ?? chainId}
      name={info?.name ?? symbol}
      image={info?.image}
      size={size}
      hasBadge={false}
    />
  );
}

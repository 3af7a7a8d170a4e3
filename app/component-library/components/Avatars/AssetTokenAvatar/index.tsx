import { AvatarToken, ImageOrSvg, uriOf } from '@nembra/design-system';
import { isIPFSUri } from '@nembra/primitives';
import { memo, useState } from 'react';
import { View } from 'react-native';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import type { AssetTokenAvatarProps } from '../Avatar/types';

export const AVATARTOKEN_IMAGE_TESTID = 'token-avatar-image';

const HALO = { width: 32, height: 32, borderRadius: 16, overflow: 'hidden' } as const;
const MIDDLE = { position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center' } as const;

/** A token's picture, or the first letter of its name. */
export const AssetTokenAvatar = memo(function AssetTokenAvatar({
  name = '',
  imageSource: given,
  size = DEFAULT_AVATAR_SIZE,
  isHaloEnabled,
  isIpfsGatewayCheckBypassed = false,
  includesBorder,
  style,
  testID,
}: AssetTokenAvatarProps) {
  const imageSource = isIpfsGatewayCheckBypassed || !isIPFSUri(uriOf(given)) ? given : undefined;
  const [failed, setFailed] = useState<typeof imageSource>();
  const common = { name, src: imageSource, pictureTestID: AVATARTOKEN_IMAGE_TESTID };
  if (isHaloEnabled && imageSource && failed !== imageSource) {
    return (
      <View style={[HALO, style]} testID={testID} aria-hidden importantForAccessibility="no-hide-descendants">
        <View style={{ opacity: 0.5 }}>
          <ImageOrSvg src={imageSource} width={32} height={32} onError={() => setFailed(imageSource)} />
        </View>
        <View style={MIDDLE}>
          <AvatarToken {...common} size="sm" style={{ width: 20, height: 20 }} />
        </View>
      </View>
    );
  }
  return (
    <AvatarToken
      {...common}
      size={DRAWNSIZE_BY_AVATARSIZE[size]}
      hasBorder={includesBorder}
      style={style}
      testID={testID}
    />
  );
});

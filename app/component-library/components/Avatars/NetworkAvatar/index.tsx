import { AvatarNetwork } from '@nembra/design-system';
import { memo } from 'react';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import type { NetworkAvatarProps } from '../Avatar/types';

export const AVATARNETWORK_IMAGE_TESTID = 'network-avatar-image';

/** A network's picture, or the first letter of its name. */
export const NetworkAvatar = memo(function NetworkAvatar({
  name = '',
  imageSource,
  size = DEFAULT_AVATAR_SIZE,
  includesBorder,
  style,
  testID,
}: NetworkAvatarProps) {
  return (
    <AvatarNetwork
      name={name}
      src={imageSource}
      size={DRAWNSIZE_BY_AVATARSIZE[size]}
      hasBorder={includesBorder}
      pictureTestID={AVATARNETWORK_IMAGE_TESTID}
      style={style}
      testID={testID}
    />
  );
});

import { AvatarFavicon, isSvg, uriOf } from '@nembra/design-system';
import { memo } from 'react';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import type { FaviconAvatarProps } from '../Avatar/types';

export const AVATARFAVICON_IMAGE_TESTID = 'favicon-avatar-image';
export const AVATARFAVICON_IMAGE_SVG_TESTID = 'favicon-avatar-svg-image';

/** A site's picture; where there is none, the first letter of its name or a globe. */
export const FaviconAvatar = memo(function FaviconAvatar({
  imageSource,
  name,
  size = DEFAULT_AVATAR_SIZE,
  includesBorder,
  style,
  testID,
}: FaviconAvatarProps) {
  return (
    <AvatarFavicon
      src={imageSource}
      name={name}
      size={DRAWNSIZE_BY_AVATARSIZE[size]}
      hasBorder={includesBorder}
      pictureTestID={isSvg(uriOf(imageSource) ?? '') ? AVATARFAVICON_IMAGE_SVG_TESTID : AVATARFAVICON_IMAGE_TESTID}
      style={style}
      testID={testID}
    />
  );
});

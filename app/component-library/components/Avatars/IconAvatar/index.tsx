import { AvatarBase, useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { Icon, IconSize } from '../../Icons/Icon';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import { AvatarSize, type IconAvatarProps } from '../Avatar/types';

const ICONSIZE_BY_AVATARSIZE: Record<AvatarSize, IconSize> = {
  [AvatarSize.Xs]: IconSize.Xss,
  [AvatarSize.Sm]: IconSize.Xs,
  [AvatarSize.Md]: IconSize.Sm,
  [AvatarSize.Lg]: IconSize.Md,
  [AvatarSize.Xl]: IconSize.Lg,
};

/** An icon on a tinted circle. */
export const IconAvatar = memo(function IconAvatar({
  name,
  size = DEFAULT_AVATAR_SIZE,
  iconColor,
  backgroundColor,
  includesBorder,
  style,
  testID,
}: IconAvatarProps) {
  const colors = useThemeColors();
  return (
    <AvatarBase
      size={DRAWNSIZE_BY_AVATARSIZE[size]}
      hasBorder={includesBorder}
      style={[{ backgroundColor: backgroundColor ?? colors['primary-muted'] }, style]}
      testID={testID}
    >
      <Icon name={name} size={ICONSIZE_BY_AVATARSIZE[size]} color={iconColor ?? colors['primary-default']} />
    </AvatarBase>
  );
});

import { AvatarBase } from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import type { AvatarSize } from '../Avatar/types';

type AvatarFrameProps = {
  children?: ReactNode;
  size?: AvatarSize;
  includesBorder?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** A round frame for a picture, a number or a spinner. */
export function AvatarFrame({ size = DEFAULT_AVATAR_SIZE, includesBorder, ...props }: AvatarFrameProps) {
  return <AvatarBase {...props} size={DRAWNSIZE_BY_AVATARSIZE[size]} hasBorder={includesBorder} />;
}

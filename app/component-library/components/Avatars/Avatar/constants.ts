import { AvatarBaseSize as DrawnSize } from '@nembra/design-system';
import { AvatarSize } from './types';

export const DEFAULT_AVATAR_SIZE = AvatarSize.Md;

export const DRAWNSIZE_BY_AVATARSIZE: Record<AvatarSize, DrawnSize> = {
  [AvatarSize.Xs]: DrawnSize.Xs,
  [AvatarSize.Sm]: DrawnSize.Sm,
  [AvatarSize.Md]: DrawnSize.Md,
  [AvatarSize.Lg]: DrawnSize.Lg,
  [AvatarSize.Xl]: DrawnSize.Xl,
};

import { AvatarAccount, AvatarAccountVariant } from '@nembra/design-system';
import { memo } from 'react';
import { DEFAULT_AVATAR_SIZE, DRAWNSIZE_BY_AVATARSIZE } from '../Avatar/constants';
import { type AccountAvatarProps, AvatarAccountType } from '../Avatar/types';

export { AvatarAccountType };

export const DEFAULT_AVATARACCOUNT_TYPE = AvatarAccountType.Nembricon;

export const VARIANT_BY_AVATARACCOUNT_TYPE: Record<AvatarAccountType, AvatarAccountVariant> = {
  [AvatarAccountType.JazzIcon]: AvatarAccountVariant.Jazzicon,
  [AvatarAccountType.Blockies]: AvatarAccountVariant.Blockies,
  [AvatarAccountType.Nembricon]: AvatarAccountVariant.Nembricon,
};

/** The picture of an address, in the style that the user has chosen. */
export const AccountAvatar = memo(function AccountAvatar({
  accountAddress,
  type = DEFAULT_AVATARACCOUNT_TYPE,
  size = DEFAULT_AVATAR_SIZE,
  includesBorder,
  style,
  testID,
}: AccountAvatarProps) {
  return (
    <AvatarAccount
      address={accountAddress}
      variant={VARIANT_BY_AVATARACCOUNT_TYPE[type]}
      size={DRAWNSIZE_BY_AVATARSIZE[size]}
      hasBorder={includesBorder}
      style={style}
      testID={testID}
    />
  );
});

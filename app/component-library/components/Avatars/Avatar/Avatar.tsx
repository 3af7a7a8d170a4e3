import { memo } from 'react';
import { AccountAvatar } from '../AccountAvatar';
import { AssetTokenAvatar } from '../AssetTokenAvatar';
import { FaviconAvatar } from '../FaviconAvatar';
import { IconAvatar } from '../IconAvatar';
import { NetworkAvatar } from '../NetworkAvatar';
import { type AvatarProps, AvatarVariant } from './types';

/** The picture of an account, a site, a network or a token, or an icon in its place. */
export const Avatar = memo(function Avatar(props: AvatarProps) {
  switch (props.variant) {
    case AvatarVariant.Account:
      return <AccountAvatar {...props} />;
    case AvatarVariant.Favicon:
      return <FaviconAvatar {...props} />;
    case AvatarVariant.Icon:
      return <IconAvatar {...props} />;
    case AvatarVariant.Network:
      return <NetworkAvatar {...props} />;
    case AvatarVariant.Token:
      return <AssetTokenAvatar {...props} />;
  }
});

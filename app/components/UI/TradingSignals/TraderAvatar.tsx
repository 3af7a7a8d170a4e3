import { AvatarAccount, type AvatarBaseSize, AvatarToken } from '@nembra/design-system';
import { memo, useState } from 'react';
import { hasRealAvatar } from './hasRealAvatar';

export type TraderAvatarProps = {
  address: string;
  name: string;
  imageUrl?: string | null;
  size?: AvatarBaseSize;
};

/** The trader's image, or one generated from the address. */
export const TraderAvatar = memo(function TraderAvatar({ address, name, imageUrl, size = 'lg' }: TraderAvatarProps) {
  const [failed, setFailed] = useState<string>();
  const isShown = hasRealAvatar(imageUrl) && imageUrl.startsWith('https://') && imageUrl !== failed;
  const uri = isShown ? imageUrl : undefined;
  return uri ? (
    <AvatarToken name={name} src={{ uri }} size={size} onError={() => setFailed(uri)} />
  ) : (
    <AvatarAccount address={address} size={size} shape="circle" />
  );
});

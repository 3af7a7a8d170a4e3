import { AvatarAccount, type AvatarBaseSize, AvatarToken } from '@nembra/design-system';
import { toFormattedAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { selectAvatarAccountType } from '~/selectors/settings';

export function AddressAvatar({ address, image, size }: { address: string; image?: string; size: AvatarBaseSize }) {
  const variant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  if (image) return <AvatarToken name="" src={{ uri: image }} size={size} />;
  return <AvatarAccount address={toFormattedAddress(address)} variant={variant} size={size} />;
}

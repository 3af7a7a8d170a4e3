import { AvatarBaseSize } from '../Avatar/AvatarBase';
import { AvatarNetwork, type AvatarNetworkProps } from '../Avatar/AvatarNetwork';

/** A network's picture, for the corner of a token's or account's picture. */
export function BadgeNetwork({ size = AvatarBaseSize.Xs, ...props }: Omit<AvatarNetworkProps, 'hasBorder'>) {
  return <AvatarNetwork size={size} hasBorder {...props} />;
}

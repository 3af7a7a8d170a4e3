import { AvatarBaseSize } from '../Avatar/AvatarBase';
import { AvatarNetwork, type AvatarNetworkProps } from '../Avatar/AvatarNetwork';

/** The network on which a thing lives, for the corner of its picture. */
export function BadgeNetwork({ size = AvatarBaseSize.Xs, ...props }: Omit<AvatarNetworkProps, 'hasBorder'>) {
  return <AvatarNetwork size={size} hasBorder {...props} />;
}

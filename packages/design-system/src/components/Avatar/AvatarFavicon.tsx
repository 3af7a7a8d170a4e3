import { Icon } from '../Icon/Icon';
import { IconColor, IconSize } from '../Icon/types';
import { AvatarBaseShape } from './AvatarBase';
import { AvatarPicture, type AvatarPictureProps } from './AvatarPicture';

/** A site's icon. Without one it shows the first letter of the site's name, and without a name a globe. */
export function AvatarFavicon({ name, shape = AvatarBaseShape.Square, ...props }: AvatarPictureProps) {
  const globe = <Icon name="Global" size={IconSize.Sm} color={IconColor.IconAlternative} />;
  return <AvatarPicture name={name} shape={shape} fallback={name ? undefined : globe} {...props} />;
}

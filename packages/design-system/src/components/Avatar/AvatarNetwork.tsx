import { AvatarBaseShape } from './AvatarBase';
import { AvatarPicture, type AvatarPictureProps } from './AvatarPicture';

export type AvatarNetworkProps = Omit<AvatarPictureProps, 'fallback'> & { name: string };

/** A network's picture, or the first letter of its name. */
export function AvatarNetwork({ shape = AvatarBaseShape.Square, ...props }: AvatarNetworkProps) {
  return <AvatarPicture shape={shape} {...props} />;
}

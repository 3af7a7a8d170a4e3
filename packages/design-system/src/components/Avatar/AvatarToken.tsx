import { AvatarPicture, type AvatarPictureProps } from './AvatarPicture';

export type AvatarTokenProps = Omit<AvatarPictureProps, 'shape' | 'fallback'> & { name: string };

/** A token's picture, or the first letter of its name. */
export function AvatarToken(props: AvatarTokenProps) {
  return <AvatarPicture {...props} />;
}

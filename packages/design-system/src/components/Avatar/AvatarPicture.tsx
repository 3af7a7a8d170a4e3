import { memo, type ReactNode, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { FontWeight } from '../../fonts/fontFace';
import { ImageOrSvg, type PictureSource, uriOf } from '../ImageOrSvg/ImageOrSvg';
import { TextColor, TextVariant } from '../Text/types';
import { AvatarBase, type AvatarBaseShape, AvatarBaseSize, pointsByAvatarSize } from './AvatarBase';
import { letterAvatar } from './letterAvatar';

export type AvatarPictureProps = {
  /** Its first letter stands in where there is no picture. */
  name?: string;
  src?: PictureSource;
  size?: AvatarBaseSize;
  shape?: AvatarBaseShape;
  hasBorder?: boolean;
  /** Stands in for the picture instead of a letter. */
  fallback?: ReactNode;
  /** The picture could not be loaded; the caller may know another. */
  onError?: () => void;
  twClassName?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** Of the picture alone: it is there only while the picture is shown. */
  pictureTestID?: string;
};

const LETTER_SIZE: Record<AvatarBaseSize, number> = { xs: 9, sm: 11, md: 13, lg: 15, xl: 18 };

/** A picture from somewhere else, or what stands in while it is missing. */
export const AvatarPicture = memo(function AvatarPicture({
  name = '',
  src,
  size = AvatarBaseSize.Md,
  fallback,
  onError,
  pictureTestID,
  style,
  ...props
}: AvatarPictureProps) {
  const [failed, setFailed] = useState<PictureSource>();
  const side = pointsByAvatarSize[size];
  // A reused list row gets another picture: the failure of the last one says nothing about it.
  const hasFailed =
    failed !== undefined && (failed === src || (uriOf(failed) !== undefined && uriOf(failed) === uriOf(src)));
  const hidden = { 'aria-hidden': true, importantForAccessibility: 'no-hide-descendants' } as const;

  if (src !== undefined && !hasFailed) {
    return (
      <AvatarBase {...props} {...hidden} size={size} style={style}>
        <ImageOrSvg
          src={src}
          width={side}
          height={side}
          onError={() => {
            setFailed(src);
            onError?.();
          }}
          testID={pictureTestID}
        />
      </AvatarBase>
    );
  }
  if (fallback) {
    return (
      <AvatarBase {...props} {...hidden} size={size} style={style}>
        {fallback}
      </AvatarBase>
    );
  }
  const { letter, ground } = letterAvatar(name);
  return (
    <AvatarBase
      {...props}
      {...hidden}
      size={size}
      fallbackText={letter}
      fallbackTextProps={{
        variant: TextVariant.BodySm,
        fontWeight: FontWeight.Bold,
        color: TextColor.TextDefault,
        style: { color: '#ffffff', fontSize: LETTER_SIZE[size], lineHeight: side },
      }}
      style={[{ backgroundColor: ground }, style]}
    />
  );
});

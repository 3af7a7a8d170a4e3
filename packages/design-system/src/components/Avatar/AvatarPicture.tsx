import { memo, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FontWeight } from '../../fonts/fontFace';
import { ImageOrSvg, type PictureSource, uriOf } from '../ImageOrSvg/ImageOrSvg';
import { TextColor, TextVariant } from '../Text/types';
import {
  AvatarBase,
  type AvatarBaseProps,
  type AvatarBaseShape,
  AvatarBaseSize,
  pointsByAvatarSize,
} from './AvatarBase';
import { letterAvatar } from './letterAvatar';

export type AvatarPictureProps = {
  /** Its first letter is shown when there is no picture. */
  name?: string;
  src?: PictureSource;
  size?: AvatarBaseSize;
  shape?: AvatarBaseShape;
  hasBorder?: boolean;
  /** Shown instead of the letter when there is no picture. */
  fallback?: ReactNode;
  /** Called when the picture could not be loaded, so that the caller can try another. */
  onError?: () => void;
  twClassName?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** Set on the picture itself, which exists only while it is shown. */
  pictureTestID?: string;
};

const LETTER_SIZE: Record<AvatarBaseSize, number> = { xs: 9, sm: 11, md: 13, lg: 15, xl: 18 };

/** For this time the shape stays empty, since a letter would flash up before a picture that loads quickly. */
const PATIENCE_MS = 1000;

/** A picture from an address, or its fallback while it is missing. */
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
  const { isLate, onLoad } = useLateness(uriOf(src));
  // In a browser, a new function would load the picture again.
  const fail = useCallback(() => {
    setFailed(src);
    onError?.();
  }, [src, onError]);
  const side = pointsByAvatarSize[size];
  // A reused list row gets another picture, which the failure of the previous one says nothing about.
  const hasFailed =
    failed !== undefined && (failed === src || (uriOf(failed) !== undefined && uriOf(failed) === uriOf(src)));
  const hidden = { 'aria-hidden': true, importantForAccessibility: 'no-hide-descendants' } as const;
  const standIn = { name, size, fallback };

  if (src === undefined || hasFailed) return <StandIn {...props} {...hidden} {...standIn} style={style} />;
  return (
    <AvatarBase {...props} {...hidden} size={size} style={style}>
      <ImageOrSvg src={src} width={side} height={side} onLoad={onLoad} onError={fail} testID={pictureTestID} />
      {isLate ? <StandIn {...standIn} shape={props.shape} style={StyleSheet.absoluteFill} /> : null}
    </AvatarBase>
  );
});

function StandIn({
  name,
  fallback,
  size,
  style,
  ...props
}: AvatarBaseProps & { name: string; fallback: ReactNode; size: AvatarBaseSize }) {
  if (fallback) {
    return (
      <AvatarBase {...props} size={size} style={style}>
        {fallback}
      </AvatarBase>
    );
  }
  const { letter, ground } = letterAvatar(name);
  return (
    <AvatarBase
      {...props}
      size={size}
      fallbackText={letter}
      fallbackTextProps={{
        variant: TextVariant.BodySm,
        fontWeight: FontWeight.Bold,
        color: TextColor.TextDefault,
        style: { color: '#ffffff', fontSize: LETTER_SIZE[size], lineHeight: pointsByAvatarSize[size] },
      }}
      style={[{ backgroundColor: ground }, style]}
    />
  );
}

/** Whether a picture from the network is still loading after a while. */
function useLateness(uri: string | undefined) {
  const [lateUri, setLateUri] = useState<string>();
  const arrivedUri = useRef<string>(undefined);
  useEffect(() => {
    if (!uri?.startsWith('http')) return;
    const timer = setTimeout(() => {
      if (arrivedUri.current !== uri) setLateUri(uri);
    }, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [uri]);
  const onLoad = useCallback(() => {
    arrivedUri.current = uri;
    setLateUri(undefined);
  }, [uri]);
  return { isLate: uri !== undefined && lateUri === uri, onLoad };
}

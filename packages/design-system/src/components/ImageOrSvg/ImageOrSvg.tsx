import { type ComponentType, memo } from 'react';
import { Image, type ImageProps, type ImageSourcePropType, Platform } from 'react-native';
import type { SvgProps } from 'react-native-svg';
import { ForeignSvg } from './ForeignSvg';

/** A picture shipped with the app, one from an address, or a drawing that is a component. */
export type PictureSource = ImageSourcePropType | ComponentType<SvgProps>;

export type ImageOrSvgProps = {
  src: PictureSource;
  width: number;
  height: number;
  /** Not told of a drawing that is a component. */
  onLoad?: () => void;
  onError?: () => void;
  imageProps?: Partial<ImageProps>;
  testID?: string;
};

export const ImageOrSvg = memo(function ImageOrSvg({
  src,
  width,
  height,
  onLoad,
  onError,
  imageProps,
  testID,
}: ImageOrSvgProps) {
  if (typeof src === 'function') {
    const Drawing = src;
    return <Drawing width={width} height={height} testID={testID} />;
  }
  const uri = uriOf(src);
  // A browser draws SVG pictures as any other; a phone needs them drawn.
  if (Platform.OS !== 'web' && uri && isSvg(uri)) {
    return <ForeignSvg uri={uri} width={width} height={height} onLoad={onLoad} onError={onError} testID={testID} />;
  }
  return (
    <Image
      accessible={false}
      resizeMode="cover"
      {...imageProps}
      source={src}
      style={[{ width, height }, imageProps?.style]}
      onLoad={onLoad}
      onError={onError}
      testID={testID}
    />
  );
});

export function uriOf(src: PictureSource | undefined): string | undefined {
  return typeof src === 'object' && !Array.isArray(src) ? src.uri : undefined;
}

export const isSvg = (uri: string) => /^data:image\/svg\+xml|\.svg(?:[?#]|$)/i.test(uri);

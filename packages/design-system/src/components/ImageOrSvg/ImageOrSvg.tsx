/*
 * Draws a picture from whichever kind of source it gets. A component is rendered directly, an SVG
 * address on a phone goes to `ForeignSvg`, and everything else goes to React Native's `Image`. The
 * two helpers at the end make that choice from the source's address.
 */
import { type ComponentType, memo } from 'react';
import { Image, type ImageProps, type ImageSourcePropType, Platform } from 'react-native';
import type { SvgProps } from 'react-native-svg';
import { ForeignSvg } from './ForeignSvg';

/** A bundled picture, a picture's address, or an SVG component. */
export type PictureSource = ImageSourcePropType | ComponentType<SvgProps>;

export type ImageOrSvgProps = {
  src: PictureSource;
  width: number;
  height: number;
  /** Not called for an SVG component. */
  onLoad?: () => void;
  onError?: () => void;
  /**
   * Applies only to sources that `Image` draws. `source`, the callbacks and `testID` can't be
   * replaced through it.
   */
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
  // A component is recognised by being a function, so it must be a plain function or class. One
  // wrapped in `memo` is an object and would be taken for an image source.
  if (typeof src === 'function') {
    const Drawing = src;
    return <Drawing width={width} height={height} testID={testID} />;
  }
  const uri = uriOf(src);
  // A browser draws SVG pictures like any other; a phone needs an SVG library.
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

/**
 * A bundled picture's number and a list of sources have no single address, so they give undefined
 * and are drawn by `Image`.
 */
export function uriOf(src: PictureSource | undefined): string | undefined {
  return typeof src === 'object' && !Array.isArray(src) ? src.uri : undefined;
}

/**
 * Accepts an SVG data URI, or `.svg` at the end or before a query or fragment, in any letter case:
 * `a.svg?v=2` matches, `a.svgz` doesn't.
 */
export const isSvg = (uri: string) => /^data:image\/svg\+xml|\.svg(?:[?#]|$)/i.test(uri);

/*
 * Provides the frame that holds an avatar's content: a centred, clipped box with a size, a shape
 * and an optional border. Size and shape select class strings from the tables, which `useTailwind`
 * turns into a style together with the caller's classes. The box shows either a short fallback
 * text or its children.
 */
import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { mergeTwClassName } from '../../classes/mergeTwClassName';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { Text } from '../Text/Text';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

export const AvatarBaseSize = { Xs: 'xs', Sm: 'sm', Md: 'md', Lg: 'lg', Xl: 'xl' } as const;
export type AvatarBaseSize = (typeof AvatarBaseSize)[keyof typeof AvatarBaseSize];
export const AvatarTokenSize = AvatarBaseSize;
export type AvatarTokenSize = AvatarBaseSize;

export const AvatarBaseShape = { Circle: 'circle', Square: 'square' } as const;
export type AvatarBaseShape = (typeof AvatarBaseShape)[keyof typeof AvatarBaseShape];

/**
 * The same sizes as in the class table below, for callers that need numbers to draw a picture.
 * Change both together, or the picture no longer fills its frame.
 */
export const pointsByAvatarSize: Record<AvatarBaseSize, number> = { xs: 16, sm: 24, md: 32, lg: 40, xl: 48 };

export const TWCLASSMAP_AVATARBASE_SIZE_DIMENSION: Record<AvatarBaseSize, string> = {
  xs: 'h-4 w-4',
  sm: 'h-6 w-6',
  md: 'h-8 w-8',
  lg: 'h-10 w-10',
  xl: 'h-12 w-12',
};

/** These include the border, so that the picture keeps its size. */
export const TWCLASSMAP_AVATARBASE_HASBORDER_SIZE_DIMENSION: Record<AvatarBaseSize, string> = {
  xs: 'h-5 w-5',
  sm: 'h-7 w-7',
  md: 'h-9 w-9',
  lg: 'h-11 w-11',
  xl: 'h-13 w-13',
};

/**
 * A border of 2 points on both sides takes up 4 in each direction, which the larger dimensions
 * above have to make up for.
 */
export const TWCLASSMAP_AVATARBASE_SIZE_BORDER: Record<AvatarBaseSize, string> = {
  xs: 'border-2 border-background-default',
  sm: 'border-2 border-background-default',
  md: 'border-2 border-background-default',
  lg: 'border-2 border-background-default',
  xl: 'border-2 border-background-default',
};

/**
 * Used for squares only; a circle takes `rounded-full` at each size. The corners grow with the box
 * up to `lg`, and `xl` keeps the same ones.
 */
export const TWCLASSMAP_AVATARBASE_SIZE_BORDERRADIUSS_SQUARE: Record<AvatarBaseSize, string> = {
  xs: 'rounded-sm',
  sm: 'rounded-md',
  md: 'rounded-lg',
  lg: 'rounded-xl',
  xl: 'rounded-xl',
};

export type AvatarBaseProps = ViewProps & {
  children?: ReactNode;
  size?: AvatarBaseSize;
  shape?: AvatarBaseShape;
  /** Shown instead of the children. */
  fallbackText?: string;
  fallbackTextProps?: Partial<TextProps>;
  hasBorder?: boolean;
  twClassName?: string;
};

/**
 * The caller's `twClassName` comes last among the classes, so it overrides the background, size
 * and corners chosen here, and `style` overrides the classes in turn. An empty `fallbackText`
 * counts as none, and the children are shown.
 */
export function AvatarBase({
  children,
  size = AvatarBaseSize.Md,
  shape = AvatarBaseShape.Circle,
  fallbackText,
  fallbackTextProps,
  hasBorder = false,
  twClassName,
  style,
  ...props
}: AvatarBaseProps) {
  const tw = useTailwind();
  const dimensions = hasBorder ? TWCLASSMAP_AVATARBASE_HASBORDER_SIZE_DIMENSION : TWCLASSMAP_AVATARBASE_SIZE_DIMENSION;
  return (
    <View
      {...props}
      style={[
        tw(
          'items-center justify-center overflow-hidden bg-alternative',
          shape === AvatarBaseShape.Circle ? 'rounded-full' : TWCLASSMAP_AVATARBASE_SIZE_BORDERRADIUSS_SQUARE[size],
          dimensions[size],
          hasBorder && TWCLASSMAP_AVATARBASE_SIZE_BORDER[size],
          twClassName,
        ),
        style,
      ]}
    >
      {fallbackText ? (
        <Text
          color={TextColor.TextMuted}
          variant={TextVariant.BodySm}
          fontWeight={FontWeight.Medium}
          numberOfLines={1}
          maxFontSizeMultiplier={1}
          {...fallbackTextProps}
          twClassName={mergeTwClassName('uppercase', fallbackTextProps?.twClassName)}
        >
          {fallbackText}
        </Text>
      ) : (
        children
      )}
    </View>
  );
}

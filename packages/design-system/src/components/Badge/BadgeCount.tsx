/*
 * Shows a count in a small rounded badge, cut off above a maximum. The size selects both the box
 * classes and the text variant, so the two tables have to fit each other.
 */
import { View, type ViewProps } from 'react-native';
import { mergeTwClassName } from '../../classes/mergeTwClassName';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { Text } from '../Text/Text';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

export const BadgeCountSize = { Md: 'md', Lg: 'lg' } as const;
export type BadgeCountSize = (typeof BadgeCountSize)[keyof typeof BadgeCountSize];

/**
 * Only the height is fixed. The width is a minimum, so one digit sits in a compact badge and
 * longer text such as "99+" can widen it.
 */
export const TWCLASSMAP_BADGECOUNT_SIZE_CONTAINER: Record<BadgeCountSize, string> = {
  [BadgeCountSize.Md]: 'min-w-4 h-4 px-1',
  [BadgeCountSize.Lg]: 'min-w-6 h-5 px-1.5',
};

export const MAP_BADGECOUNT_SIZE_TEXTVARIANT: Record<BadgeCountSize, TextVariant> = {
  [BadgeCountSize.Md]: TextVariant.BodyXs,
  [BadgeCountSize.Lg]: TextVariant.BodySm,
};

export type BadgeCountProps = ViewProps & {
  count: number;
  /** Above this count the badge shows "99+", for example. */
  max?: number;
  size?: BadgeCountSize;
  textProps?: Partial<TextProps>;
  twClassName?: string;
};

/**
 * With the default maximum, 99 is shown as "99" and 100 as "99+"; a count of 0 is still shown.
 * `textProps` can replace the text defaults, but its classes are merged with `leading-0`.
 */
export function BadgeCount({
  count,
  max = 99,
  size = BadgeCountSize.Md,
  textProps,
  twClassName,
  style,
  ...props
}: BadgeCountProps) {
  const tw = useTailwind();
  return (
    <View
      {...props}
      style={[
        tw(
          'bg-error-default rounded-lg items-center justify-center self-start',
          TWCLASSMAP_BADGECOUNT_SIZE_CONTAINER[size],
          twClassName,
        ),
        style,
      ]}
    >
      <Text
        variant={MAP_BADGECOUNT_SIZE_TEXTVARIANT[size]}
        color={TextColor.ErrorInverse}
        fontWeight={FontWeight.Medium}
        maxFontSizeMultiplier={1}
        {...textProps}
        twClassName={mergeTwClassName('leading-0', textProps?.twClassName)}
      >
        {count > max ? `${max}+` : `${count}`}
      </Text>
    </View>
  );
}

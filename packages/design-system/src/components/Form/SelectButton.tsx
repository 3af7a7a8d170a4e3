/*
 * Draws a pressable row with an optional start accessory, the selected value or a placeholder, and
 * an arrow or another end accessory. The lookup tables turn the size and arrow options into
 * classes, points and icon names. The component holds no state: the caller passes the value as
 * `children` and handles the press through the props that go on to `Touchable`.
 */
import { memo, type ReactNode } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useOneLine } from '../../useTextScale';
import { TextOrChildren } from '../Box/TextOrChildren';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, IconSize } from '../Icon/types';
import { type TextProps, TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export const SelectButtonSize = { Sm: 'sm', Md: 'md', Lg: 'lg' } as const;
export type SelectButtonSize = (typeof SelectButtonSize)[keyof typeof SelectButtonSize];
export const SelectButtonVariant = { Filled: 'filled', Bare: 'bare' } as const;
export type SelectButtonVariant = (typeof SelectButtonVariant)[keyof typeof SelectButtonVariant];
export const SelectButtonEndArrow = { Down: 'down', Right: 'right', UpDown: 'up-down', None: 'none' } as const;
export type SelectButtonEndArrow = (typeof SelectButtonEndArrow)[keyof typeof SelectButtonEndArrow];

/**
 * `none` maps to undefined, which makes the component draw no arrow.
 */
const ARROW: Record<SelectButtonEndArrow, IconName | undefined> = {
  down: 'ArrowDown',
  right: 'ArrowRight',
  'up-down': 'SwapVertical',
  none: undefined,
};

/**
 * The two fields describe the same height and must change together: a class step is 4 points, so
 * `min-h-10` goes with 40. `classes` styles the row, while `points` tells `Touchable` the drawn
 * size.
 */
const HEIGHT: Record<SelectButtonSize, { classes: string; points: number }> = {
  sm: { classes: 'min-h-8 px-2', points: 32 },
  md: { classes: 'min-h-10 px-3', points: 40 },
  lg: { classes: 'min-h-12 px-4', points: 48 },
};

/**
 * The omitted props are the ones that this component sets itself: `drawnSize` follows from `size`,
 * and `pressedStyle` from `variant`.
 */
export type SelectButtonProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  /** The selected value. */
  children?: ReactNode;
  placeholder?: string;
  size?: SelectButtonSize;
  variant?: SelectButtonVariant;
  /**
   * Has no effect when `endAccessory` is set. `None` leaves the end of the row empty.
   */
  endArrow?: SelectButtonEndArrow;
  startAccessory?: ReactNode;
  /** Shown instead of the arrow. */
  endAccessory?: ReactNode;
  isDanger?: boolean;
  /**
   * Replaces the defaults for variant, weight, colour and number of lines one by one. Its `style`
   * is added to the default style instead of replacing it.
   */
  textProps?: Partial<TextProps>;
  twClassName?: string;
};

/** Shows the selected value; a press opens the options. */
export const SelectButton = memo(function SelectButton({
  children,
  placeholder,
  size = SelectButtonSize.Md,
  variant = SelectButtonVariant.Filled,
  endArrow = SelectButtonEndArrow.Down,
  startAccessory,
  endAccessory,
  isDanger,
  isDisabled,
  textProps,
  twClassName,
  style,
  ...props
}: SelectButtonProps) {
  const tw = useTailwind();
  const arrow = ARROW[endArrow];
  const isFilled = variant === SelectButtonVariant.Filled;
  const numberOfLines = useOneLine();
  // `props` comes first, so the values set here win over it. `isDisabled` is taken out of `props`
  // because it also fades the row, and is then handed on to `Touchable`. The text has `flexShrink:
  // 1` so that a long value gives way to the arrow instead of pushing it out of the row. An
  // `endAccessory` of null or undefined falls back to the arrow.
  return (
    <Touchable
      {...props}
      isDisabled={isDisabled}
      drawnSize={HEIGHT[size].points}
      style={[
        tw(
          'flex-row items-center gap-2 rounded-lg',
          HEIGHT[size].classes,
          isFilled ? 'bg-muted' : 'px-0',
          isDanger && 'border-2 border-error-default',
          isDisabled && 'opacity-50',
          twClassName,
        ),
        style,
      ]}
      pressedStyle={tw(isFilled ? 'bg-background-muted-pressed' : 'opacity-50')}
    >
      {startAccessory}
      <TextOrChildren
        textProps={{
          variant: size === SelectButtonSize.Lg ? TextVariant.BodyMd : TextVariant.BodySm,
          fontWeight: FontWeight.Medium,
          color: children === undefined ? 'text-alternative' : 'text-default',
          numberOfLines,
          ...textProps,
          style: [{ flexShrink: 1 }, textProps?.style],
        }}
      >
        {children ?? placeholder}
      </TextOrChildren>
      {endAccessory ?? (arrow ? <Icon name={arrow} size={IconSize.Sm} color={IconColor.IconAlternative} /> : null)}
    </Touchable>
  );
});

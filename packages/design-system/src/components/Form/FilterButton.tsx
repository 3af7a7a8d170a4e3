import { memo, type ReactNode } from 'react';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { TextOrChildren } from '../Box/TextOrChildren';
import { type TextProps, TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

export const FilterButtonSize = { Sm: 'sm', Md: 'md' } as const;
export type FilterButtonSize = (typeof FilterButtonSize)[keyof typeof FilterButtonSize];
export const FilterButtonVariant = { Filled: 'filled', Bare: 'bare' } as const;
export type FilterButtonVariant = (typeof FilterButtonVariant)[keyof typeof FilterButtonVariant];

export type FilterButtonProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize'> & {
  children: ReactNode;
  isSelected?: boolean;
  size?: FilterButtonSize;
  variant?: FilterButtonVariant;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  textProps?: Partial<TextProps>;
  twClassName?: string;
};

export const FilterButton = memo(function FilterButton({
  children,
  isSelected = false,
  size = FilterButtonSize.Md,
  variant = FilterButtonVariant.Filled,
  startAccessory,
  endAccessory,
  isDisabled,
  textProps,
  twClassName,
  style,
  ...props
}: FilterButtonProps) {
  const tw = useTailwind();
  const isSmall = size === FilterButtonSize.Sm;
  return (
    <Touchable
      aria-pressed={isSelected}
      aria-selected={isSelected}
      {...props}
      isDisabled={isDisabled}
      drawnSize={isSmall ? 32 : 36}
      style={[
        tw(
          'flex-row items-center justify-center gap-1.5 rounded-lg px-3',
          isSmall ? 'min-h-8' : 'min-h-9',
          isSelected ? 'bg-icon-default' : variant === FilterButtonVariant.Filled && 'bg-muted',
          isDisabled && 'opacity-50',
          twClassName,
        ),
        style,
      ]}
      pressedStyle={tw(isSelected ? 'bg-icon-default-pressed' : 'bg-background-muted-pressed')}
    >
      {startAccessory}
      <TextOrChildren
        textProps={{
          variant: TextVariant.BodySm,
          fontWeight: FontWeight.Medium,
          color: isSelected ? 'primary-inverse' : 'text-default',
          numberOfLines: 1,
          ...textProps,
        }}
      >
        {children}
      </TextOrChildren>
      {endAccessory}
    </Touchable>
  );
});

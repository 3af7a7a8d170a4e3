import { Icon, IconColor, Text, TextColor, Touchable, type TouchableProps, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';

export type FieldButtonProps = Pick<TouchableProps, 'onPress' | 'isDisabled' | 'testID'> & {
  /** What is chosen here, for those who cannot see the label. */
  label: string;
  value: string | undefined;
  placeholder?: string;
  startAccessory?: ReactNode;
};

/** A field of a form whose value is chosen from a list. */
export function FieldButton({ label, value, placeholder, startAccessory, ...props }: FieldButtonProps) {
  const tw = useTailwind();
  return (
    <Touchable
      {...props}
      accessibilityRole="button"
      accessibilityLabel={value ? `${label}: ${value}` : label}
      style={tw('min-h-14 flex-row items-center gap-3 rounded-xl bg-section px-4')}
      pressedStyle={tw('bg-muted')}
    >
      {startAccessory}
      <Text numberOfLines={1} color={value ? TextColor.TextDefault : TextColor.TextAlternative} twClassName="flex-1">
        {value ?? placeholder}
      </Text>
      {props.isDisabled ? null : <Icon name="ArrowDown" color={IconColor.IconAlternative} />}
    </Touchable>
  );
}

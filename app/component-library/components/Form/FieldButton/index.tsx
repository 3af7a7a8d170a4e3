/*
 * Looks like a form field but acts as a button: it shows the chosen value or a placeholder and
 * leaves opening the list to `onPress`.
 */
import { Icon, IconColor, Text, TextColor, Touchable, type TouchableProps, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';

export type FieldButtonProps = Pick<TouchableProps, 'onPress' | 'isDisabled' | 'testID'> & {
  /** The field's label for screen readers. */
  label: string;
  value: string | undefined;
  placeholder?: string;
  startAccessory?: ReactNode;
};

/** A form field that opens a list to choose its value. */
export function FieldButton({ label, value, placeholder, startAccessory, ...props }: FieldButtonProps) {
  const tw = useTailwind();
  // Role and label follow the spread and so stay fixed. With the label "Country" and the value
  // "France", screen readers get "Country: France". A disabled field drops its arrow, since it
  // opens nothing.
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

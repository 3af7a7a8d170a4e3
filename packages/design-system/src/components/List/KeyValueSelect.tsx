/*
 * Makes a KeyValueRow pressable by placing it inside a Touchable. The press handler, disabled
 * state, testID and accessibility label go to the Touchable, while the other props, style and
 * twClassName included, reach the inner row.
 */
import { useTailwind } from '../../classes/useTailwind';
import { Icon } from '../Icon/Icon';
import { IconColor, IconSize } from '../Icon/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';
import { KeyValueRow, type KeyValueRowProps, KeyValueRowVariant } from './KeyValueRow';

export const KeyValueSelectVariant = KeyValueRowVariant;
export type KeyValueSelectVariant = KeyValueRowVariant;

/**
 * Callers cannot pass valueEndAccessory, because that place always holds the arrow, which is set
 * after the spread props.
 */
export type KeyValueSelectProps = Omit<KeyValueRowProps, 'valueEndAccessory'> &
  Pick<TouchableProps, 'onPress' | 'isDisabled'>;

/** A label and a value that can be changed: a press opens the options. */
export function KeyValueSelect({ onPress, isDisabled, testID, accessibilityLabel, ...props }: KeyValueSelectProps) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      isDisabled={isDisabled}
      testID={testID}
      accessibilityLabel={accessibilityLabel}
      style={tw('rounded-lg', isDisabled && 'opacity-50')}
      pressedStyle={tw('bg-muted')}
    >
      <KeyValueRow
        {...props}
        valueEndAccessory={<Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />}
      />
    </Touchable>
  );
}

/*
 * Builds on the design system's select button, with its own padding and a small down arrow; the
 * press handler, disabled state and label pass straight through.
 */
import { SelectButton, SelectButtonSize } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Icon, IconColor, IconSize } from '../../Icons/Icon';

type PickerBaseProps = {
  /** The selected option. */
  children: ReactNode;
  onPress?: () => void;
  isDisabled?: boolean;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  dropdownIconStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

/** A full-width button that shows the selected option and opens the others. */
export function PickerBase({ children, dropdownIconStyle, style, ...props }: PickerBaseProps) {
  // The automatic left margin pushes the arrow to the far edge, however short the option is. Both
  // style props come after the defaults and can override them.
  return (
    <SelectButton
      {...props}
      size={SelectButtonSize.Lg}
      style={[{ paddingVertical: 10 }, style]}
      endAccessory={
        <View style={[{ marginLeft: 'auto' }, dropdownIconStyle]}>
          <Icon name="ArrowDown" size={IconSize.Sm} color={IconColor.Alternative} />
        </View>
      }
    >
      {children}
    </SelectButton>
  );
}

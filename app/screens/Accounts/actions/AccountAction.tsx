/*
 * Draws one row of an account menu, an icon beside a label, which runs a callback when pressed.
 */
import { Icon, IconColor, type IconName, Text, TextColor, Touchable, useTailwind } from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';

export type AccountActionProps = {
  label: string;
  iconName: IconName;
  onPress: () => void;
  isDisabled?: boolean;
  /**
   * Applied after the row's own style, so a vertical padding given here replaces the default one.
   */
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/**
 * The label fills the rest of the row and, with a minimum width of 0, may shrink, so a long text
 * does not push the row wider.
 */
export function AccountAction({ label, iconName, onPress, isDisabled = false, style, testID }: AccountActionProps) {
  const tw = useTailwind();
  return (
    <Touchable
      testID={testID}
      isDisabled={isDisabled}
      onPress={onPress}
      style={[tw('w-full flex-row items-center py-2'), style]}
      pressedStyle={tw('bg-muted')}
    >
      <Icon
        name={iconName}
        color={isDisabled ? IconColor.IconMuted : IconColor.IconDefault}
        style={{ marginHorizontal: 16 }}
      />
      <Text color={isDisabled ? TextColor.TextMuted : TextColor.TextDefault} style={{ flex: 1, minWidth: 0 }}>
        {label}
      </Text>
    </Touchable>
  );
}

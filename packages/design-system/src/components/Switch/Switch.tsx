import { memo } from 'react';
import { Switch as NativeSwitch, type SwitchProps as NativeSwitchProps, Platform, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';

export type SwitchProps = Omit<NativeSwitchProps, 'value' | 'disabled'> & {
  isOn: boolean;
  isDisabled?: boolean;
  label?: string;
};

/** Shows `isOn` and asks for changes; it holds nothing itself. */
export const Switch = memo(function Switch({
  isOn,
  isDisabled = false,
  onValueChange,
  label,
  style,
  testID,
  ...props
}: SwitchProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const track = { false: colors['tick-default'], true: colors['primary-default'] };
  const thumb = '#ffffff';
  return (
    <View testID={testID} style={tw('flex-row items-center', isDisabled && 'opacity-50')}>
      {label ? (
        <Text variant={TextVariant.BodyMd} color={TextColor.TextDefault} twClassName="mr-2 flex-1">
          {label}
        </Text>
      ) : null}
      <NativeSwitch
        trackColor={track}
        thumbColor={thumb}
        ios_backgroundColor={track.false}
        {...(Platform.OS === 'web' && { activeThumbColor: thumb, activeTrackColor: track.true })}
        {...props}
        value={isOn}
        disabled={isDisabled}
        onValueChange={onValueChange}
        accessibilityRole="switch"
        aria-checked={isOn}
        aria-disabled={isDisabled}
        accessibilityLabel={label || props.accessibilityLabel}
        style={[Platform.select({ ios: { marginRight: 4 }, web: { width: 48, height: 28 } }), style]}
      />
    </View>
  );
});

/*
 * Draws one radio option as a ring, a dot when it is checked, and an optional label. It keeps no
 * state and knows no other options, so the parent must pass `isChecked` to just one of a group and
 * update it on `onPress`.
 */
import { Touchable, useThemeColors } from '@nembra/design-system';
import { memo, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Text } from '../../Texts/Text';

export const RADIOBUTTON_ICON_TESTID = 'RadioButton-icon-component';

export type RadioButtonProps = {
  label?: ReactNode;
  isChecked?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  isDanger?: boolean;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  accessibilityLabel?: string;
};

/** One of several options, of which only one can be selected. */
export const RadioButton = memo(function RadioButton({
  label,
  isChecked = false,
  isDisabled,
  isReadOnly,
  isDanger,
  style,
  ...props
}: RadioButtonProps) {
  const colors = useThemeColors();
  // Danger comes before checked, so a danger option has the same colour in both states.
  const mark = isDanger ? 'error-default' : isChecked ? 'primary-default' : 'icon-alternative';
  // Read-only blocks presses without dimming. Its ring is transparent and its dot grey, so a
  // read-only option that is not checked shows only its label. The ring's borders leave 16 of its
  // 20 points inside, and the dot of 10 is centred with 3 on each side.
  return (
    <Touchable
      {...props}
      accessibilityRole="radio"
      aria-checked={isChecked}
      isDisabled={isDisabled || isReadOnly}
      drawnSize={24}
      style={[
        { minHeight: 24, flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 4 },
        isDisabled && { opacity: 0.5 },
        style,
      ]}
    >
      <View
        style={{
          width: 20,
          height: 20,
          borderRadius: 10,
          borderWidth: 2,
          alignItems: 'center',
          justifyContent: 'center',
          borderColor: isReadOnly ? 'transparent' : colors[mark],
        }}
      >
        {isChecked ? (
          <View
            testID={RADIOBUTTON_ICON_TESTID}
            style={{
              width: 10,
              height: 10,
              borderRadius: 5,
              backgroundColor: colors[isReadOnly ? 'icon-alternative' : mark],
            }}
          />
        ) : null}
      </View>
      {label ? <Text style={{ flexShrink: 1 }}>{label}</Text> : null}
    </Touchable>
  );
});

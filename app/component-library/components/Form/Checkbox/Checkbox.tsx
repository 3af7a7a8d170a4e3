/*
 * Makes a `CheckboxMark` and its optional label one pressable checkbox. A press only calls
 * `onPress`; the mark changes once the parent passes a new `isChecked`.
 */
import { Touchable } from '@nembra/design-system';
import { memo, type ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Text } from '../../Texts/Text';
import { CheckboxMark, type CheckboxMarkProps } from './CheckboxMark';

/**
 * `style` applies to the whole row and `checkboxStyle` to the box alone, which is why the mark's
 * own `style` is omitted.
 */
export type CheckboxProps = Omit<CheckboxMarkProps, 'style'> & {
  label?: ReactNode;
  isDisabled?: boolean;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  checkboxStyle?: StyleProp<ViewStyle>;
  testID?: string;
  labelTestID?: string;
  accessibilityLabel?: string;
};

/** A controlled checkbox: it shows `isChecked` and has no state of its own. */
export const Checkbox = memo(function Checkbox({
  label,
  isDisabled,
  onPress,
  style,
  checkboxStyle,
  testID,
  labelTestID,
  accessibilityLabel,
  ...mark
}: CheckboxProps) {
  // Read-only blocks presses just as disabled does, but only disabled dims the row.
  // `isIndeterminate` wins over `isChecked`, so with both set screen readers get 'mixed', in line
  // with the icon that the mark shows.
  return (
    <Touchable
      testID={testID}
      accessibilityRole="checkbox"
      accessibilityLabel={accessibilityLabel}
      aria-checked={mark.isIndeterminate ? 'mixed' : Boolean(mark.isChecked)}
      isDisabled={isDisabled || mark.isReadOnly}
      onPress={onPress}
      drawnSize={24}
      style={[
        { minHeight: 24, flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 4 },
        isDisabled && { opacity: 0.5 },
        style,
      ]}
    >
      <CheckboxMark {...mark} style={checkboxStyle} />
      {label ? (
        <Text testID={labelTestID} style={{ flexShrink: 1 }}>
          {label}
        </Text>
      ) : null}
    </Touchable>
  );
});

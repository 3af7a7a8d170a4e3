import { Touchable, type TouchableProps, useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Pressable as GesturePressable } from 'react-native-gesture-handler';

/** The feedback of a press: the content dims, or a background appears behind it. */
export const PressableVariant = { Default: 'Default', Highlight: 'Highlight' } as const;
export type PressableVariant = (typeof PressableVariant)[keyof typeof PressableVariant];

type PressableProps = Pick<TouchableProps, 'accessibilityLabel' | 'accessibilityRole' | 'isDisabled' | 'testID'> & {
  children: ReactNode;
  variant?: PressableVariant;
  onPress?: () => void;
  onLongPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

const DISABLED = { opacity: 0.5 };

/** Makes its children a button. */
export function Pressable({ variant, style, ...props }: PressableProps) {
  return <Touchable {...props} style={[props.isDisabled && DISABLED, style]} pressedStyle={usePressedStyle(variant)} />;
}

/** A `Pressable` for areas that can be swiped or dragged: the gesture cancels the press. */
export function PressableGH({ variant, isDisabled, style, ...props }: PressableProps) {
  const pressedStyle = usePressedStyle(variant);
  return (
    <GesturePressable
      accessibilityRole="button"
      {...props}
      disabled={isDisabled}
      style={({ pressed }) => [isDisabled && DISABLED, style, pressed && pressedStyle]}
    />
  );
}

function usePressedStyle(variant: PressableVariant | undefined): ViewStyle {
  const backgroundColor = useThemeColors()['background-pressed'];
  return variant === PressableVariant.Highlight ? { backgroundColor } : { opacity: 0.7 };
}

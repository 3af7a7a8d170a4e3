import { Touchable, type TouchableProps, useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Pressable as GesturePressable } from 'react-native-gesture-handler';

/** How a press shows: the content dims, or a ground appears behind it. */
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

/** Makes anything a button. */
export function Pressable({ variant, style, ...props }: PressableProps) {
  return <Touchable {...props} style={[props.isDisabled && DISABLED, style]} pressedStyle={usePressedStyle(variant)} />;
}

/** The same inside an area that is swiped or dragged, whose gesture then cancels the press. */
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

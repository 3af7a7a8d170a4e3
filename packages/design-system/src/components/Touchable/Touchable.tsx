import type { KeyboardEvent, ReactNode, Ref } from 'react';
import { Platform, Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';

export type TouchableProps = Omit<PressableProps, 'style' | 'children' | 'hitSlop' | 'disabled'> & {
  ref?: Ref<View>;
  isDisabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Added to `style` while the element is pressed. */
  pressedStyle?: StyleProp<ViewStyle>;
  /**
   * The smaller side of the drawing, when it is less than the minimum touch size: the touch area then extends beyond
   * it.
   */
  drawnSize?: number;
  children?: ReactNode | ((isPressed: boolean) => ReactNode);
};

/** The base of every pressable component, with a role, a visible focus and a large enough touch area. */
export function Touchable({ isDisabled, style, pressedStyle, drawnSize, children, ...props }: TouchableProps) {
  const colors = useThemeColors();
  const reach = Math.max(0, Math.ceil((layout.touch - (drawnSize ?? layout.touch)) / 2));
  // A browser draws the outline only for a focus that came from the keyboard.
  const focus = { outlineColor: colors['primary-default'], outlineWidth: 2, outlineOffset: 2 };
  return (
    <Pressable
      accessibilityRole="button"
      disabled={isDisabled}
      aria-disabled={isDisabled || undefined}
      hitSlop={reach}
      {...(Platform.OS === 'web' && CHOICE_ROLES.has(props.accessibilityRole ?? '') && { onKeyDown: pressOnSpace })}
      {...props}
      style={({ pressed }) => [Platform.OS === 'web' && focus, style, pressed && pressedStyle]}
    >
      {({ pressed }) => (
        <>
          {Platform.OS === 'web' && reach > 0 ? <View style={{ position: 'absolute', inset: -reach }} /> : null}
          {typeof children === 'function' ? children(pressed) : children}
        </>
      )}
    </Pressable>
  );
}

const CHOICE_ROLES = new Set(['checkbox', 'radio', 'switch', 'tab']);

// The space bar activates these roles too, but react-native-web handles it for buttons only.
function pressOnSpace(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== ' ' || event.target !== event.currentTarget) return;
  event.preventDefault();
  if (!event.repeat) event.currentTarget.click();
}

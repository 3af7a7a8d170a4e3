import type { KeyboardEvent, ReactNode, Ref } from 'react';
import { Platform, Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';

export type TouchableProps = Omit<PressableProps, 'style' | 'children' | 'hitSlop' | 'disabled'> & {
  ref?: Ref<View>;
  isDisabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Laid over `style` while a finger or pointer is down. */
  pressedStyle?: StyleProp<ViewStyle>;
  /** The smaller side of what is drawn, where it is less than a finger needs: the area to touch then reaches beyond it. */
  drawnSize?: number;
  children?: ReactNode | ((isPressed: boolean) => ReactNode);
};

/** What everything that can be pressed is made of: it has a role, a visible focus and room for a finger. */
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

// Space is the key for a choice, but react-native-web answers it for buttons only.
function pressOnSpace(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== ' ' || event.target !== event.currentTarget) return;
  event.preventDefault();
  if (!event.repeat) event.currentTarget.click();
}

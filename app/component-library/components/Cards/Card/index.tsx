import { Touchable, type TouchableProps, useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A card that can be pressed. Without a handler it is not a button, also for screen readers. */
export function Card({ style, children, ...props }: Omit<TouchableProps, 'children'> & { children: ReactNode }) {
  const colors = useThemeColors();
  const ground = [{ padding: 16, borderRadius: 12, backgroundColor: colors['background-section'] }, style];
  if (!props.onPress && !props.onLongPress) {
    return (
      <View testID={props.testID} accessibilityLabel={props.accessibilityLabel} style={ground}>
        {children}
      </View>
    );
  }
  return (
    <Touchable {...props} style={ground} pressedStyle={{ opacity: 0.7 }}>
      {children}
    </Touchable>
  );
}

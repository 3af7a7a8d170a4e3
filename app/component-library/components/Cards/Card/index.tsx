import { Touchable, type TouchableProps, useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';

/** A ground that can be pressed as a whole. */
export default function Card({
  style,
  children,
  ...props
}: Omit<TouchableProps, 'children'> & { children: ReactNode }) {
  const colors = useThemeColors();
  return (
    <Touchable
      {...props}
      style={[{ padding: 16, borderRadius: 12, backgroundColor: colors['background-section'] }, style]}
      pressedStyle={{ opacity: 0.7 }}
    >
      {children}
    </Touchable>
  );
}

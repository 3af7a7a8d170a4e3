/*
 * Fills its parent with the theme's background and centres a spinner on it.
 */
import { Spinner, useThemeColors } from '@nembra/design-system';
import { type ColorValue, StyleSheet, View } from 'react-native';

type LoaderProps = { size?: 'small' | 'large'; color?: ColorValue | null; accessibilityLabel?: string };

/** Covers its parent while something is loading. */
export function Loader({ size = 'large', color, accessibilityLabel }: LoaderProps) {
  const colors = useThemeColors();
  // The view is positioned absolutely, so it takes no space from its siblings. Without a colour,
  // or with null, the spinner gets the theme's primary colour. The size 'large' becomes 'xl' and
  // 'small' becomes 'md'.
  return (
    <View
      style={[
        StyleSheet.absoluteFill,
        { alignItems: 'center', justifyContent: 'center', backgroundColor: colors['background-default'] },
      ]}
    >
      <Spinner
        accessibilityLabel={accessibilityLabel}
        spinnerIconProps={{
          size: size === 'large' ? 'xl' : 'md',
          style: { color: (color as string | null | undefined) ?? colors['primary-default'] },
        }}
      />
    </View>
  );
}

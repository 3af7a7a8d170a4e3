import { Platform } from 'react-native';

/** The accessibility props of an `Svg`: an image with this name, or hidden without one. */
export function describeDrawing(accessibilityLabel: string | undefined) {
  if (!accessibilityLabel) return { 'aria-hidden': true } as const;
  // In a browser, `Svg` passes props that it does not know on to the DOM.
  return {
    accessibilityRole: 'image',
    accessibilityLabel,
    ...(Platform.OS !== 'web' && { accessible: true }),
  } as const;
}

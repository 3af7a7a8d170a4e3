import { Platform } from 'react-native';

/** What a screen reader makes of an `Svg`: a picture by this name, or nothing. */
export function describeDrawing(accessibilityLabel: string | undefined) {
  if (!accessibilityLabel) return { 'aria-hidden': true } as const;
  // In a browser, `Svg` hands the props that it does not know on to the page.
  return {
    accessibilityRole: 'image',
    accessibilityLabel,
    ...(Platform.OS !== 'web' && { accessible: true }),
  } as const;
}

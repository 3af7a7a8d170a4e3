import { Platform, useWindowDimensions } from 'react-native';

/** How much larger than usual the user wants text to be. */
export function useTextScale(): number {
  const { fontScale } = useWindowDimensions();
  if (Platform.OS !== 'web') return fontScale;
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
}

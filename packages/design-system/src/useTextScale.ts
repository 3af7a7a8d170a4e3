import { Platform, useWindowDimensions } from 'react-native';

/** From here on, what stands side by side or on one line no longer fits a phone's width. */
const ENLARGED = 1.4;

export const useIsTextEnlarged = (): boolean => useTextScale() >= ENLARGED;

/** `numberOfLines` for a text that keeps to one line, unless it is enlarged and would lose its words there. */
export const useOneLine = (): 1 | undefined => (useIsTextEnlarged() ? undefined : 1);

/** How much larger than usual the user wants text to be. */
export function useTextScale(): number {
  const { fontScale } = useWindowDimensions();
  if (Platform.OS !== 'web') return fontScale;
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
}

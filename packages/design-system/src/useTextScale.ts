import { Platform, useWindowDimensions } from 'react-native';

/** From this scale on, elements side by side or on one line no longer fit a phone's width. */
const ENLARGED = 1.4;

export const useIsTextEnlarged = (): boolean => useTextScale() >= ENLARGED;

/** `numberOfLines` for a text that stays on one line, unless it is enlarged and would be cut there. */
export const useOneLine = (): 1 | undefined => (useIsTextEnlarged() ? undefined : 1);

/** The user's text scale; 1 is the normal size. */
export function useTextScale(): number {
  const { fontScale } = useWindowDimensions();
  if (Platform.OS !== 'web') return fontScale;
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
}

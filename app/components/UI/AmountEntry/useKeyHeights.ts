import { useWindowDimensions } from 'react-native';

/** Below this height, keys of the usual size would push the button that leads on out of sight. */
const SHORT_WINDOW = 760;

export function useKeyHeights(): { isShort: boolean; key: number; quickAmount: number } {
  const isShort = useWindowDimensions().height < SHORT_WINDOW;
  return { isShort, ...(isShort ? { key: 44, quickAmount: 36 } : { key: 56, quickAmount: 48 }) };
}

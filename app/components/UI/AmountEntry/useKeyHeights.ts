import { useIsWindowShort } from '@nembra/design-system';

const USUAL = { key: 56, quickAmount: 48, figure: 75, largestFigure: 60 };
const SHORT = { key: 44, quickAmount: 36, figure: 52, largestFigure: 44 };

/** Heights of the keypad's parts, and of the amount in its largest font. */
export function useKeyHeights(): { isShort: boolean } & typeof USUAL {
  const isShort = useIsWindowShort();
  return { isShort, ...(isShort ? SHORT : USUAL) };
}

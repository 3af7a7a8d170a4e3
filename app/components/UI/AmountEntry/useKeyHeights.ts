import { useIsWindowShort } from '@nembra/design-system';

const USUAL = { key: 56, quickAmount: 48, figure: 75, largestFigure: 60 };
const SHORT = { key: 44, quickAmount: 36, figure: 52, largestFigure: 44 };

/** The heights of what an amount is typed with, and of the amount itself with its largest font. */
export function useKeyHeights(): { isShort: boolean } & typeof USUAL {
  const isShort = useIsWindowShort();
  return { isShort, ...(isShort ? SHORT : USUAL) };
}

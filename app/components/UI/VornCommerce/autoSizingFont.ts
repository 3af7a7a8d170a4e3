import { useCallback, useMemo, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

const MAX_FONT_SIZE = 32;
const MIN_FONT_SIZE = 20;

/** Approximate width of the text, in multiples of its font size. */
export function getTextWidthRatio(text: string): number {
  return [...text].reduce((width, sign) => width + (sign === '.' || sign === ',' ? 0.3 : 0.6), 0);
}

/** The largest font size at which an amount fits on one line. */
export function calculateFontSizeForWidth(
  text: string,
  width: number | undefined,
  maxFontSize = MAX_FONT_SIZE,
  minFontSize = MIN_FONT_SIZE,
): number {
  const ratio = getTextWidthRatio(text);
  if (!width || ratio === 0) return maxFontSize;
  return Math.min(maxFontSize, Math.max(minFontSize, Math.floor((width * 0.95) / ratio)));
}

export function useAutoSizingFont({
  text,
  maxFontSize = MAX_FONT_SIZE,
  minFontSize = MIN_FONT_SIZE,
}: {
  text: string;
  maxFontSize?: number;
  minFontSize?: number;
}) {
  const [width, setWidth] = useState(0);
  const onContainerLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width), []);
  const fontSize = calculateFontSizeForWidth(text, width, maxFontSize, minFontSize);
  return useMemo(() => ({ fontSize, onContainerLayout }), [fontSize, onContainerLayout]);
}

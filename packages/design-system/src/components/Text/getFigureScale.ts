/** The width of a digit relative to the font size. */
const DIGIT_WIDTH = 0.62;
/** The content width of a small phone. */
const NARROWEST_LINE = 300;

/** The largest font size at which no line of an amount breaks between two digits. */
export function getFigureSize(text = '', width = NARROWEST_LINE): number {
  const longestWord = Math.max(1, ...text.split(/\s/).map(({ length }) => length));
  return width / (longestWord * DIGIT_WIDTH);
}

/** The highest text scale for an amount, as its `maxFontSizeMultiplier`. */
export function getFigureScale(
  text: string | undefined,
  { width, fontSize = 16 }: { width?: number; fontSize?: number } = {},
): number {
  return Math.max(1, getFigureSize(text, width) / fontSize);
}

/** A digit's width, as a part of the size of its letters. */
const DIGIT_WIDTH = 0.62;
/** What a small phone has between its margins. */
const NARROWEST_LINE = 300;

/** The largest size at which no line of a figure breaks between two digits. */
export function getFigureSize(text = '', width = NARROWEST_LINE): number {
  const longestWord = Math.max(1, ...text.split(/\s/).map(({ length }) => length));
  return width / (longestWord * DIGIT_WIDTH);
}

/** How far the user's text size may enlarge a figure, as its `maxFontSizeMultiplier`. */
export function getFigureScale(
  text: string | undefined,
  { width, fontSize = 16 }: { width?: number; fontSize?: number } = {},
): number {
  return Math.max(1, getFigureSize(text, width) / fontSize);
}

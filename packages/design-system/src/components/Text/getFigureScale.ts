/** A digit's width, as a part of the size of its letters. */
const DIGIT_WIDTH = 0.62;
/** What a small phone has between its margins. */
const NARROWEST_LINE = 300;

/** How far the user's text size may enlarge a figure (`maxFontSizeMultiplier`) before its line breaks between two digits. */
export function getFigureScale(
  text: string | undefined,
  { width = NARROWEST_LINE, fontSize = 16 }: { width?: number; fontSize?: number } = {},
): number | undefined {
  const longestWord = Math.max(0, ...(text ?? '').split(/\s/).map(({ length }) => length));
  return longestWord > 0 ? Math.max(1, width / (longestWord * fontSize * DIGIT_WIDTH)) : undefined;
}

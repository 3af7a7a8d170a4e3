const SIZES = [56, 40] as const;
const SMALLEST = 18;
/** Glyph widths relative to the font size, for the font's medium weight with tabular figures. */
const DIGIT = 0.612;
const NARROW = 0.25;
const WIDE = 0.96;
const OTHER = 0.74;
const TRACKING = -0.039;

export type FigureParts = { main: string; quiet: string };

/**
 * The font size at which the amount fits on one line: large, smaller for a long amount, and then as small as
 * necessary.
 */
export function fitFigure({ main, quiet, width }: FigureParts & { width: number }): number {
  const widthPerPoint = emWidthOf({ main, quiet });
  if (!widthPerPoint || width <= 0) return SIZES[0];
  const fitting = width / widthPerPoint;
  return SIZES.find((size) => size <= fitting) ?? Math.max(SMALLEST, Math.floor(fitting));
}

/** The width of the amount at its largest font size. */
export const fullWidthOf = (parts: FigureParts) => Math.ceil(emWidthOf(parts) * SIZES[0]) + 1;

/** The relative size of the quieter part: 32 beside 56, 24 beside 40. */
export const quietRatio = 0.58;

/** Splits off the decimals, so that they can be drawn smaller than the whole amount. */
export function splitDecimals(amount: string, decimalMark?: string): FigureParts {
  // In German, "41.000 $" is forty-one thousand: read as decimals, ".000" would be drawn small.
  const at = decimalMark ? amount.lastIndexOf(decimalMark) : amount.search(/[.,٫]\d{1,2}(?![\d.,٫])/);
  return at > 0 && /\d/.test(amount[at + 1] ?? '')
    ? { main: amount.slice(0, at), quiet: amount.slice(at) }
    : { main: amount, quiet: '' };
}

function emWidthOf({ main, quiet }: FigureParts): number {
  return emWidth(main) + emWidth(quiet) * quietRatio;
}

function emWidth(text: string): number {
  let width = 0;
  for (const glyph of text) width += glyphWidth(glyph) + TRACKING;
  return width;
}

function glyphWidth(glyph: string): number {
  if (/\d/.test(glyph)) return DIGIT;
  if (/[\s.,'’Ilij]/.test(glyph)) return NARROW;
  // The font has only Latin letters and currency signs; other glyphs come from a fallback font and may be as wide as
  // they are high.
  return /[MWm%]/.test(glyph) || !/[\p{Script=Latin}\p{Sc}\p{P}\p{Sm}]/u.test(glyph) ? WIDE : OTHER;
}

const SIZES = [56, 40] as const;
const SMALLEST = 18;
/** Width of a glyph as a part of the font size, of the face's medium weight with tabular figures. */
const DIGIT = 0.612;
const NARROW = 0.25;
const WIDE = 0.96;
const OTHER = 0.74;
const TRACKING = -0.039;

export type FigureParts = { main: string; quiet: string };

/** The font size in which the figure stands on one line: large, smaller when it is long, then as small as it must be. */
export function fitFigure({ main, quiet, width }: FigureParts & { width: number }): number {
  const widthPerPoint = emWidthOf({ main, quiet });
  if (!widthPerPoint || width <= 0) return SIZES[0];
  const fitting = width / widthPerPoint;
  return SIZES.find((size) => size <= fitting) ?? Math.max(SMALLEST, Math.floor(fitting));
}

/** The width in which the figure stands at its largest. */
export const fullWidthOf = (parts: FigureParts) => Math.ceil(emWidthOf(parts) * SIZES[0]) + 1;

/** The size of the quieter part beside the main one: 32 beside 56, 24 beside 40. */
export const quietRatio = 0.58;

/** Splits off what follows the decimal mark, so that cents stay quiet beside the whole amount. */
export function splitDecimals(amount: string, decimalMark?: string): FigureParts {
  // "41.000 $" is a large sum in German: taken for the start of decimals, its point would leave "41" in sight.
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
  // The face has no letters beyond Latin and the signs of money; what stands in for them may be as wide as high.
  return /[MWm%]/.test(glyph) || !/[\p{Script=Latin}\p{Sc}\p{P}\p{Sm}]/u.test(glyph) ? WIDE : OTHER;
}

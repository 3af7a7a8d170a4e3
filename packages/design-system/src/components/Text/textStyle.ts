/*
 * Holds the weight and size of each text variant and builds the final style from them. `faceStyle`
 * flattens a list of styles, swaps weight and slant for a font face, and on the web passes the
 * result through `scaledInBrowser`, so that sizes follow the reader's setting there too.
 */
import { Platform, StyleSheet, type TextStyle } from 'react-native';
import { FontFamily, FontStyle, FontWeight, fontFace, systemFace } from '../../fonts/fontFace';
import { type TypeStyle, typography } from '../../tokens/typography';
import { TextVariant } from './types';

/**
 * Suffixes, not whole classes: `Text` puts `font` before them, which gives `font-medium`, for
 * example.
 */
export const TWCLASSMAP_TEXT_FONTWEIGHT: Record<FontWeight, string> = {
  [FontWeight.Regular]: '-regular',
  [FontWeight.Medium]: '-medium',
  [FontWeight.Bold]: '-bold',
};

/**
 * The default weight when `Text` is given no `fontWeight`. It has to be kept in step with the
 * sizes below by hand, as the two tables are read separately.
 */
export const TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT: Record<TextVariant, FontWeight> = {
  [TextVariant.DisplayLg]: FontWeight.Bold,
  [TextVariant.DisplayMd]: FontWeight.Bold,
  [TextVariant.HeadingLg]: FontWeight.Bold,
  [TextVariant.HeadingMd]: FontWeight.Bold,
  [TextVariant.HeadingSm]: FontWeight.Bold,
  [TextVariant.BodyLg]: FontWeight.Medium,
  [TextVariant.BodyMd]: FontWeight.Regular,
  [TextVariant.BodySm]: FontWeight.Regular,
  [TextVariant.BodyXs]: FontWeight.Regular,
  [TextVariant.PageHeading]: FontWeight.Bold,
  [TextVariant.SectionHeading]: FontWeight.Bold,
  [TextVariant.ButtonLabelMd]: FontWeight.Medium,
  [TextVariant.ButtonLabelLg]: FontWeight.Medium,
  [TextVariant.AmountDisplayLg]: FontWeight.Bold,
};

/**
 * `Omit` hides the typography's weight from the type only. `Text` puts its weight class after
 * these sizes in the merge, so the class decides.
 */
export const sizeByVariant: Record<TextVariant, Omit<TypeStyle, 'fontWeight'>> = {
  [TextVariant.DisplayLg]: typography.sDisplayLG,
  [TextVariant.DisplayMd]: typography.sDisplayMD,
  [TextVariant.HeadingLg]: typography.sHeadingLG,
  [TextVariant.HeadingMd]: typography.sHeadingMD,
  [TextVariant.HeadingSm]: typography.sHeadingSM,
  [TextVariant.BodyLg]: typography.sBodyLGMedium,
  [TextVariant.BodyMd]: typography.sBodyMD,
  [TextVariant.BodySm]: typography.sBodySM,
  [TextVariant.BodyXs]: typography.sBodyXS,
  [TextVariant.PageHeading]: typography.sHeadingLG,
  [TextVariant.SectionHeading]: typography.sHeadingSM,
  [TextVariant.ButtonLabelMd]: typography.sBodySM,
  [TextVariant.ButtonLabelLg]: typography.sBodyMD,
  [TextVariant.AmountDisplayLg]: { fontSize: 56, lineHeight: 64, letterSpacing: -2.2 },
};

type FaceOptions = { family?: FontFamily; maxScale?: number | null; isSystem?: boolean };

/**
 * Merges styles, and replaces weight and style with the font face that has them: if a weight were left beside a face,
 * the system would make it bold a second time.
 */
export function faceStyle(styles: unknown[], { family, maxScale, isSystem }: FaceOptions = {}): TextStyle {
  // Weight and slant are taken out after flattening, so they count wherever they came from:
  // variant, class or style.
  const { fontWeight, fontStyle, ...rest } = StyleSheet.flatten(styles as TextStyle[]) ?? {};
  // The order matters. A `fontFamily` within the styles replaces the computed face, and for system
  // text `systemFace` comes last and overrides both. The slant is put back only in that case,
  // since otherwise the face carries it.
  const style: TextStyle = {
    fontFamily: fontFace({
      weight: fontWeight,
      isItalic: fontStyle === FontStyle.Italic,
      isMono: family === FontFamily.Mono,
    }),
    ...rest,
    ...(isSystem && { ...systemFace(fontWeight), fontStyle }),
  };
  return Platform.OS === 'web' ? scaledInBrowser(style, maxScale) : style;
}

// A phone scales text by itself. In a browser only sizes in `rem` follow the user's text size.
function scaledInBrowser(style: TextStyle, maxScale: number | null | undefined): TextStyle {
  // Copied first, so the merged style itself stays unchanged.
  const scaled: Record<string, unknown> = { ...style };
  for (const key of ['fontSize', 'lineHeight'] as const) {
    const points = style[key];
    // A missing size, or one that is already a string, is left as it is.
    if (typeof points !== 'number') continue;
    // One rem is taken as 16 points. Size 32 with a limit of 1.5 becomes `min(2rem, 48px)`: it
    // grows with the reader's setting but stops at 48 pixels. Without a limit it is just `2rem`.
    scaled[key] = maxScale ? `min(${points / 16}rem, ${points * maxScale}px)` : `${points / 16}rem`;
  }
  // The cast is needed because the native type expects numbers where the browser takes these
  // strings.
  return scaled as TextStyle;
}

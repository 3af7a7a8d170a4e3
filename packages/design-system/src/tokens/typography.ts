/**
 * Builds the named text styles from shared sizes and weights. Each entry goes through `style`, so
 * it has the same four properties, and none of them is a font family: that has to be set apart
 * from the style.
 */
export const fontFamilies = { default: 'Geist', accent: 'VUVazu', hero: 'ZADize' } as const;

/**
 * The steps are not even, and the sizes 13, 18 and 28 have none, so the styles that use them give
 * the number itself.
 */
export const fontSizes = {
  fontSize1: 10,
  fontSize2: 12,
  fontSize3: 14,
  fontSize4: 16,
  fontSize5: 20,
  fontSize6: 24,
  fontSize7: 32,
  fontSize8: 40,
  fontSize9: 48,
  fontSize10: 60,
} as const;

/**
 * `bold` is 600, not the 700 that the CSS keyword means.
 */
export const fontWeights = { regular: '400', medium: '500', bold: '600' } as const;

export type TypeStyle = {
  fontSize: number;
  /**
   * An absolute height, not a multiple of the size: size 40 has 48.
   */
  lineHeight: number;
  /**
   * Tightens as the size grows: 0 up to size 14, -0.1 at 16, -0.9 at 32 and -1.8 at 48.
   */
  letterSpacing: number;
  fontWeight: '400' | '500' | '600';
};

const { regular, medium, bold } = fontWeights;

/**
 * The arguments go by position and the first three are all numbers, so the compiler does not
 * notice a swapped pair.
 */
const style = (
  fontSize: number,
  lineHeight: number,
  letterSpacing: number,
  fontWeight: TypeStyle['fontWeight'],
): TypeStyle => ({ fontSize, lineHeight, letterSpacing, fontWeight });

/** `s` is for phones, `l` for wide screens, where only display and heading sizes are larger. */
export const typography = {
  sDisplayLG: style(fontSizes.fontSize8, 48, -1.4, bold),
  sDisplayMD: style(fontSizes.fontSize7, 40, -0.9, bold),
  sHeadingLG: style(28, 34, -0.7, bold),
  sHeadingMD: style(fontSizes.fontSize5, 28, -0.3, bold),
  sHeadingSM: style(18, 24, -0.2, bold),
  sBodyLGMedium: style(18, 26, -0.2, medium),
  sBodyMD: style(fontSizes.fontSize4, 24, -0.1, regular),
  sBodyMDMedium: style(fontSizes.fontSize4, 24, -0.1, medium),
  sBodyMDBold: style(fontSizes.fontSize4, 24, -0.1, bold),
  sBodySM: style(fontSizes.fontSize3, 20, 0, regular),
  sBodySMMedium: style(fontSizes.fontSize3, 20, 0, medium),
  sBodySMBold: style(fontSizes.fontSize3, 20, 0, bold),
  sBodyXS: style(13, 18, 0, regular),
  sBodyXSMedium: style(13, 18, 0, medium),
  lDisplayLG: style(fontSizes.fontSize9, 56, -1.8, bold),
  lDisplayMD: style(fontSizes.fontSize8, 48, -1.4, bold),
  lHeadingLG: style(fontSizes.fontSize7, 40, -0.9, bold),
  lHeadingMD: style(fontSizes.fontSize6, 32, -0.5, bold),
  lHeadingSM: style(fontSizes.fontSize5, 28, -0.3, bold),
  lBodyLGMedium: style(18, 26, -0.2, medium),
  lBodyMD: style(fontSizes.fontSize4, 24, -0.1, regular),
  lBodyMDMedium: style(fontSizes.fontSize4, 24, -0.1, medium),
  lBodyMDBold: style(fontSizes.fontSize4, 24, -0.1, bold),
  lBodySM: style(fontSizes.fontSize3, 20, 0, regular),
  lBodySMMedium: style(fontSizes.fontSize3, 20, 0, medium),
  lBodySMBold: style(fontSizes.fontSize3, 20, 0, bold),
  lBodyXS: style(13, 18, 0, regular),
  lBodyXSMedium: style(13, 18, 0, medium),
} as const;

export type Typography = typeof typography;

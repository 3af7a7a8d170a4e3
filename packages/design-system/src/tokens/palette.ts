/*
 * Gives the colours of the light, dark and alarm appearances under one set of purposes, so a
 * component names a purpose and the theme picks the shade. The alarm palette starts as a copy of
 * the dark one and replaces whole groups. The objects are constants: their flat forms are computed
 * once and kept, so a later change to a palette would not reach code that reads the flat keys.
 */
import { brandColor } from './brandColor';

/** Colours by their purpose. Both appearances have the same groups and keys. */
export type Palette = {
  /**
   * `pressed` is a translucent tint in all three palettes, so the surface below it shows through.
   * `elevated1` and `elevated2` are both white in light, where colour alone does not separate
   * them, but grey850 and grey800 in dark. Text is tested for contrast on `default`, `alternative`
   * and `section`.
   */
  background: Record<
    | 'default'
    | 'defaultPressed'
    | 'alternative'
    | 'alternativeHover'
    | 'alternativePressed'
    | 'muted'
    | 'mutedHover'
    | 'mutedPressed'
    | 'pressed'
    | 'section'
    | 'subsection'
    | 'elevated1'
    | 'elevated2',
    string
  >;
  /**
   * `muted` and `alternative` have equal values within each palette.
   */
  border: Record<'default' | 'muted' | 'alternative', string>;
  /**
   * The contrast test holds `default` and `alternative` to a ratio of 4.5 on the main surfaces;
   * `muted` is not in its list.
   */
  text: Record<'default' | 'alternative' | 'muted', string>;
  /**
   * `default` and `defaultPressed` also count as fills under `primary.inverse` in the contrast
   * test. They have to stay six-digit hex colours, because an `rgba` string gives NaN there and
   * fails.
   */
  icon: Record<'default' | 'defaultPressed' | 'alternative' | 'muted', string>;
  /**
   * `inverse` is for content on a fill of `default`, and `muted` is a surface on which `default`
   * must stay readable. `defaultPressed` and `alternative` share one value in each palette.
   */
  primary: Record<'default' | 'defaultPressed' | 'alternative' | 'muted' | 'inverse', string>;
  /**
   * `inverse` must be readable on both `default` and `defaultPressed`, so a new pressed shade has
   * to be checked against it too.
   */
  error: Record<'default' | 'alternative' | 'muted' | 'defaultPressed' | 'inverse', string>;
  /**
   * `default` is tested as text on `muted`. In the alarm palette it is white, as are the defaults
   * of `error`, `success` and `info`, so colour does not tell these states apart there.
   */
  warning: Record<'default' | 'muted', string>;
  success: Record<'default' | 'muted', string>;
  /**
   * These three values equal those of the same names in `primary`, in each palette; a change to
   * one group does not carry over to the other.
   */
  info: Record<'default' | 'muted' | 'inverse', string>;
  overlay: Record<'default', string>;
  /**
   * The alpha in this colour sets the strength of a shadow, 0.10 in light and 0.40 in dark,
   * because the themes give their shadows an opacity of 1.
   */
  shadow: Record<'default', string>;
  /**
   * `light` and `dark` are two tones within one palette, not the two appearances. In the dark
   * palette their brightness is swapped: `light` is the deep #3a2c12 and `dark` the bright
   * #f0b454.
   */
  accent01: Record<'light' | 'dark', string>;
  accent03: Record<'normal' | 'dark', string>;
  accent04: Record<'light', string>;
  /** The ticks of a ruler beyond the reached part. */
  tick: Record<'default', string>;
  /** The colours of the parts of a portfolio. */
  slice: Record<'money' | 'tokens' | 'perps' | 'predict' | 'defi', string>;
};

/**
 * Hover and pressed shades step along the grey scale: `alternative` goes grey050, grey100, grey150
 * and `muted` goes grey100, grey150, grey200. A hovered `alternative` surface therefore looks the
 * same as a resting `muted` one.
 */
export const lightPalette: Palette = {
  background: {
    default: brandColor.white,
    defaultPressed: brandColor.grey100,
    alternative: brandColor.grey050,
    alternativeHover: brandColor.grey100,
    alternativePressed: brandColor.grey150,
    muted: brandColor.grey100,
    mutedHover: brandColor.grey150,
    mutedPressed: brandColor.grey200,
    pressed: 'rgba(18, 21, 26, 0.08)',
    section: brandColor.grey100,
    subsection: brandColor.grey150,
    elevated1: brandColor.white,
    elevated2: brandColor.white,
  },
  border: { default: brandColor.grey300, muted: brandColor.grey200, alternative: brandColor.grey200 },
  text: { default: brandColor.ink, alternative: brandColor.grey600, muted: brandColor.grey400 },
  icon: {
    default: brandColor.ink,
    defaultPressed: '#2f353f',
    alternative: brandColor.grey600,
    muted: brandColor.grey400,
  },
  primary: {
    default: brandColor.blue500,
    defaultPressed: brandColor.blue600,
    alternative: brandColor.blue600,
    muted: brandColor.blue100,
    inverse: brandColor.white,
  },
  error: {
    default: brandColor.red500,
    alternative: brandColor.red600,
    muted: brandColor.red100,
    defaultPressed: brandColor.red600,
    inverse: brandColor.white,
  },
  warning: { default: brandColor.amber600, muted: brandColor.amber100 },
  success: { default: brandColor.green600, muted: brandColor.green100 },
  info: { default: brandColor.blue500, muted: brandColor.blue100, inverse: brandColor.white },
  overlay: { default: 'rgba(18, 21, 26, 0.48)' },
  shadow: { default: 'rgba(18, 21, 26, 0.10)' },
  accent01: { light: '#fbe6c4', dark: '#7a4d00' },
  accent03: { normal: '#c3e8db', dark: '#0f5c45' },
  accent04: { light: '#e4dcfc' },
  tick: { default: brandColor.grey300 },
  slice: {
    money: brandColor.blue600,
    tokens: brandColor.blue500,
    perps: brandColor.blue300,
    predict: brandColor.indigo300,
    defi: brandColor.indigo100,
  },
};

/**
 * Also the base of the alarm palette, which takes `overlay`, `shadow`, the accents and `slice`
 * from here unchanged. A new shade in those groups shows on the alarm screen too.
 */
export const darkPalette: Palette = {
  background: {
    default: brandColor.grey900,
    defaultPressed: brandColor.grey800,
    alternative: brandColor.grey850,
    alternativeHover: brandColor.grey800,
    alternativePressed: '#222831',
    muted: brandColor.grey800,
    mutedHover: '#222831',
    mutedPressed: brandColor.grey750,
    pressed: 'rgba(244, 246, 248, 0.12)',
    section: brandColor.grey800,
    subsection: brandColor.grey750,
    elevated1: brandColor.grey850,
    elevated2: brandColor.grey800,
  },
  border: { default: brandColor.grey700, muted: brandColor.grey750, alternative: brandColor.grey750 },
  text: { default: brandColor.snow, alternative: brandColor.grey450, muted: brandColor.grey500 },
  icon: {
    default: brandColor.snow,
    defaultPressed: '#d2d7de',
    alternative: brandColor.grey450,
    muted: brandColor.grey500,
  },
  primary: {
    default: brandColor.blue300,
    defaultPressed: brandColor.blue200,
    alternative: brandColor.blue200,
    muted: brandColor.blue900,
    inverse: brandColor.grey900,
  },
  error: {
    default: brandColor.red300,
    alternative: brandColor.red200,
    muted: brandColor.red900,
    defaultPressed: brandColor.red200,
    inverse: brandColor.grey900,
  },
  warning: { default: brandColor.amber300, muted: brandColor.amber900 },
  success: { default: brandColor.green300, muted: brandColor.green900 },
  info: { default: brandColor.blue300, muted: brandColor.blue900, inverse: brandColor.grey900 },
  overlay: { default: 'rgba(0, 0, 0, 0.64)' },
  shadow: { default: 'rgba(0, 0, 0, 0.40)' },
  accent01: { light: '#3a2c12', dark: '#f0b454' },
  accent03: { normal: '#17382f', dark: '#7ddcb8' },
  accent04: { light: brandColor.indigo900 },
  tick: { default: brandColor.grey700 },
  slice: {
    money: brandColor.blue300,
    tokens: '#c5ceff',
    perps: brandColor.grey450,
    predict: brandColor.grey500,
    defi: '#4c5563',
  },
};

/** The colours of the warning about known theft, for the whole screen and every component on it. */
export const alarmPalette: Palette = {
  ...darkPalette,
  background: {
    default: brandColor.red600,
    defaultPressed: '#9f1b29',
    alternative: '#9f1b29',
    alternativeHover: '#9f1b29',
    alternativePressed: '#8c1724',
    muted: '#9f1b29',
    mutedHover: '#8c1724',
    mutedPressed: '#8c1724',
    pressed: 'rgba(255, 255, 255, 0.16)',
    section: '#9f1b29',
    subsection: '#8c1724',
    elevated1: brandColor.red600,
    elevated2: '#9f1b29',
  },
  border: { default: brandColor.white, muted: 'rgba(255, 255, 255, 0.32)', alternative: 'rgba(255, 255, 255, 0.32)' },
  text: { default: brandColor.white, alternative: brandColor.white, muted: '#e5b3b8' },
  icon: { default: brandColor.white, defaultPressed: '#f6dfe1', alternative: brandColor.white, muted: '#e5b3b8' },
  primary: {
    default: brandColor.white,
    defaultPressed: '#f6dfe1',
    alternative: '#f6dfe1',
    muted: '#9f1b29',
    inverse: brandColor.red600,
  },
  error: {
    default: brandColor.white,
    alternative: '#f6dfe1',
    muted: '#9f1b29',
    defaultPressed: '#f6dfe1',
    inverse: brandColor.red600,
  },
  warning: { default: brandColor.white, muted: '#9f1b29' },
  success: { default: brandColor.white, muted: '#9f1b29' },
  info: { default: brandColor.white, muted: '#9f1b29', inverse: brandColor.red600 },
  tick: { default: '#d1737d' },
};

/** The colour of gains in charts on white, where thin lines in the text's green look grey. */
export const LIGHT_MODE_SUCCESS_GREEN = '#0f8f68';

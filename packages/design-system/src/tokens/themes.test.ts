/*
 * Guards what other code relies on in the tokens: which themes and colour groups are the same
 * object, how palette names become flat keys, and that text stays readable. The contrast test
 * flattens each palette, looks up pairs of text and surface by flat key, and computes their ratio
 * with the two helpers at the end.
 */
import { expect, it } from 'vitest';
import { flattenPalette, getThemeColors, pureBlackThemeColors } from '../theme/themeColors';
import { alarmPalette, darkPalette, lightPalette } from './palette';
import { colors, darkTheme, lightTheme, pureBlackDarkTheme, resolveDarkTheme } from './themes';

it('uses the dark theme for pure black', () => {
  expect(resolveDarkTheme('pureBlack')).toBe(darkTheme);
  expect(pureBlackDarkTheme).toBe(darkTheme);
  expect(getThemeColors('dark', true)).toBe(pureBlackThemeColors);
  expect(pureBlackThemeColors).toBe(getThemeColors('dark'));
});

it('the legacy colour groups are the same objects as in the palettes', () => {
  // `toBe` compares identity: the outer object is a copy, but its groups must still be shared with
  // the palette.
  expect(colors.light.background).toBe(lightTheme.colors.background);
  expect(colors.dark.text).toBe(darkTheme.colors.text);
});

it.each([lightTheme, darkTheme])('has its own shadows in each theme', ({ colors: palette, shadows }) => {
  for (const shadow of Object.values(shadows.size)) expect(shadow.shadowColor).toBe(palette.shadow.default);
});

it('flattens names of any form and skips values that are not colours', () => {
  const palette = {
    background: { alternativeHover: 'a', elevated1: 'b' },
    accent01: { light: 'c' },
    aURLBar: 'd',
    depth: 3,
    none: null,
  };
  expect(flattenPalette(palette)).toEqual({
    'background-alternative-hover': 'a',
    'background-elevated1': 'b',
    'accent01-light': 'c',
    'a-url-bar': 'd',
  });
});

const SURFACES = ['background-default', 'background-alternative', 'background-section'];
/**
 * Each text colour with the surfaces it may stand on. A mistyped key finds no colour, which gives
 * NaN and fails the test.
 */
const READABLE: [text: string, surfaces: string[]][] = [
  ['text-default', [...SURFACES, 'primary-muted', 'warning-muted', 'error-muted', 'success-muted']],
  ['text-alternative', SURFACES],
  ['primary-default', [...SURFACES, 'primary-muted']],
  ['primary-alternative', SURFACES],
  ['error-default', [...SURFACES, 'error-muted']],
  ['warning-default', [...SURFACES, 'warning-muted']],
  ['success-default', [...SURFACES, 'success-muted']],
  ['info-default', [...SURFACES, 'info-muted']],
  ['primary-inverse', ['icon-default', 'icon-default-pressed', 'primary-default']],
  ['error-inverse', ['error-default', 'error-default-pressed']],
  ['info-inverse', ['info-default']],
];

it.each([
  { theme: 'light', palette: lightPalette },
  { theme: 'dark', palette: darkPalette },
  { theme: 'alarm', palette: alarmPalette },
])('has enough contrast in the $theme theme', ({ palette }) => {
  const flat = flattenPalette(palette);
  // Collects the failing pairs with their ratios, so one run shows them all. The negated
  // comparison also catches NaN, which `ratio < 4.5` would let through.
  const tooFaint = READABLE.flatMap(([text, surfaces]) =>
    surfaces
      .map((surface) => ({ text, surface, ratio: contrast(flat[text] ?? '', flat[surface] ?? '') }))
      .filter(({ ratio }) => !(ratio >= 4.5)),
  );
  expect(tooFaint).toEqual([]);
});

/**
 * The order of the arguments does not matter, as the brighter colour goes on top. White on black
 * gives 1.05 / 0.05 = 21.
 */
function contrast(one: string, other: string): number {
  const [light = 0, dark = 0] = [luminance(one), luminance(other)].sort((a, b) => b - a);
  return (light + 0.05) / (dark + 0.05);
}

function luminance(color: string): number {
  // Reads the two hex digits at 1, 3 and 5, after the `#`. For #0f8f68 these are 0f, 8f and 68, or
  // 15, 143 and 104 before the division by 255.
  const [red = Number.NaN, green = Number.NaN, blue = Number.NaN] = [1, 3, 5].map((at) => {
    const part = Number.parseInt(color.slice(at, at + 2), 16) / 255;
    return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

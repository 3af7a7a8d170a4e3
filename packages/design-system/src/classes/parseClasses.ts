/*
 * Turns a string of utility classes into one React Native style. Each name is looked up among the
 * fixed words first; otherwise it is cut into a utility and a value, such as `mt` and `2`, and the
 * value is read as a length, radius, border width, number or colour. The partial styles are merged
 * from left to right, and a broad property first clears the narrower ones set before it. The
 * lookup tables are filled once while the module loads, and no call changes them.
 */
import type { TextStyle, ViewStyle } from 'react-native';
import type { ThemeColors } from '../theme/themeColors';
import { layout } from '../tokens/layout';

export type ClassStyle = ViewStyle & TextStyle;
type Length = number | `${number}%` | 'auto';

/**
 * Converts utility classes to a style; a later class wins. Only the classes below are supported. In development an
 * unknown one throws, since a misspelt class would otherwise silently have no effect.
 */
export function parseClasses(classes: string, colors: ThemeColors): ClassStyle {
  // A new object for each call, because `part` can be an entry of WORDS itself, and merging into
  // that would change the class for later calls.
  const style: Record<string, unknown> = {};
  for (const name of classes.split(/\s+/)) {
    // Splitting an empty string, or one with spaces at either end, yields empty names, so '' gives
    // an empty style.
    if (!name) continue;
    const part = styleOfClass(name, colors);
    // `text-pretty` gives an empty object, which is truthy and so counts as known; only undefined
    // marks an unknown class.
    if (!part) {
      if (__DEV__) throw new Error(`Unknown style class "${name}"`);
      continue;
    }
    // React Native prefers `paddingLeft` to `paddingHorizontal` in any order, so a later general property must remove
    // it.
    for (const key of Object.keys(part)) for (const narrower of NARROWER[key] ?? []) delete style[narrower];
    // Must follow the deletion: `pl-2 px-4` leaves only `paddingHorizontal`, while `px-4 pl-2`
    // keeps both properties and the left side takes its own value.
    Object.assign(style, part);
  }
  return style as ClassStyle;
}

const NARROWER: Record<string, string[]> = {};
for (const kind of ['padding', 'margin']) {
  NARROWER[`${kind}Horizontal`] = [`${kind}Left`, `${kind}Right`];
  NARROWER[`${kind}Vertical`] = [`${kind}Top`, `${kind}Bottom`];
  // `p-2` after `px-4` must also clear `paddingHorizontal`, hence the two axis names beside the
  // four sides.
  NARROWER[kind] = ['Left', 'Right', 'Top', 'Bottom', 'Horizontal', 'Vertical'].map((side) => kind + side);
}
NARROWER.borderRadius = ['TopLeft', 'TopRight', 'BottomLeft', 'BottomRight'].map((corner) => `border${corner}Radius`);
NARROWER.borderWidth = ['Top', 'Right', 'Bottom', 'Left'].map((side) => `border${side}Width`);
NARROWER.inset = ['top', 'right', 'bottom', 'left'];
NARROWER.gap = ['rowGap', 'columnGap'];

const WORDS: Record<string, ClassStyle> = {
  absolute: { position: 'absolute' },
  relative: { position: 'relative' },
  hidden: { display: 'none' },
  flex: { display: 'flex' },
  'flex-1': { flex: 1 },
  'flex-none': { flexGrow: 0, flexShrink: 0 },
  'flex-row': { flexDirection: 'row' },
  'flex-row-reverse': { flexDirection: 'row-reverse' },
  'flex-col': { flexDirection: 'column' },
  'flex-wrap': { flexWrap: 'wrap' },
  grow: { flexGrow: 1 },
  'grow-0': { flexGrow: 0 },
  shrink: { flexShrink: 1 },
  'shrink-0': { flexShrink: 0 },
  'items-start': { alignItems: 'flex-start' },
  'items-center': { alignItems: 'center' },
  'items-end': { alignItems: 'flex-end' },
  'items-stretch': { alignItems: 'stretch' },
  'items-baseline': { alignItems: 'baseline' },
  'justify-start': { justifyContent: 'flex-start' },
  'justify-center': { justifyContent: 'center' },
  'justify-end': { justifyContent: 'flex-end' },
  'justify-between': { justifyContent: 'space-between' },
  'justify-around': { justifyContent: 'space-around' },
  'justify-evenly': { justifyContent: 'space-evenly' },
  'self-auto': { alignSelf: 'auto' },
  'self-start': { alignSelf: 'flex-start' },
  'self-center': { alignSelf: 'center' },
  'self-end': { alignSelf: 'flex-end' },
  'self-stretch': { alignSelf: 'stretch' },
  'overflow-hidden': { overflow: 'hidden' },
  'overflow-visible': { overflow: 'visible' },
  'text-left': { textAlign: 'left' },
  'text-center': { textAlign: 'center' },
  'text-right': { textAlign: 'right' },
  'font-regular': { fontWeight: '400' },
  'font-medium': { fontWeight: '500' },
  'font-bold': { fontWeight: '600' },
  italic: { fontStyle: 'italic' },
  uppercase: { textTransform: 'uppercase' },
  capitalize: { textTransform: 'capitalize' },
  underline: { textDecorationLine: 'underline' },
  'line-through': { textDecorationLine: 'line-through' },
  // Phones balance lines by default.
  'text-pretty': {},
};

const RADII: Record<string, number> = {
  none: 0,
  sm: 4,
  md: 6,
  lg: layout.radius.small,
  xl: layout.radius.medium,
  '2xl': layout.radius.large,
  '3xl': layout.radius.sheet,
  full: layout.radius.full,
};

/**
 * The shorthand property takes the name of the parameter, so renaming a parameter here changes
 * which style property is set.
 */
const LENGTHS: Record<string, (length: Length) => ClassStyle> = {
  m: (margin) => ({ margin }),
  mx: (marginHorizontal) => ({ marginHorizontal }),
  my: (marginVertical) => ({ marginVertical }),
  mt: (marginTop) => ({ marginTop }),
  mr: (marginRight) => ({ marginRight }),
  mb: (marginBottom) => ({ marginBottom }),
  ml: (marginLeft) => ({ marginLeft }),
  p: (padding) => ({ padding }),
  px: (paddingHorizontal) => ({ paddingHorizontal }),
  py: (paddingVertical) => ({ paddingVertical }),
  pt: (paddingTop) => ({ paddingTop }),
  pr: (paddingRight) => ({ paddingRight }),
  pb: (paddingBottom) => ({ paddingBottom }),
  pl: (paddingLeft) => ({ paddingLeft }),
  w: (width) => ({ width }),
  h: (height) => ({ height }),
  size: (side) => ({ width: side, height: side }),
  'min-w': (minWidth) => ({ minWidth }),
  'max-w': (maxWidth) => ({ maxWidth }),
  'min-h': (minHeight) => ({ minHeight }),
  'max-h': (maxHeight) => ({ maxHeight }),
  gap: (gap) => ({ gap: gap as number }),
  'gap-x': (columnGap) => ({ columnGap: columnGap as number }),
  'gap-y': (rowGap) => ({ rowGap: rowGap as number }),
  top: (top) => ({ top }),
  right: (right) => ({ right }),
  bottom: (bottom) => ({ bottom }),
  left: (left) => ({ left }),
  inset: (inset) => ({ inset }),
  basis: (flexBasis) => ({ flexBasis }),
};

const COLOR_GROUPS = { bg: 'background', text: 'text', border: 'border' } as const;
const FIXED_COLORS: Record<string, string> = { white: '#ffffff', black: '#000000', transparent: 'transparent' };

function styleOfClass(name: string, colors: ThemeColors): ClassStyle | undefined {
  // An own-property check, since a plain lookup of a name such as `constructor` would find what
  // objects inherit.
  const word = Object.hasOwn(WORDS, name) ? WORDS[name] : undefined;
  if (word) return word;

  const isNegative = name.startsWith('-');
  // The two-part utilities stand before `[a-z]+`, which would otherwise cut `max-w-full` into
  // `max` and `w-full`. `-mt-2` loses its minus and gives `mt` and `2`; `border` alone gives an
  // empty value.
  const match = (isNegative ? name.slice(1) : name).match(/^((?:min|max)-[wh]|gap-[xy]|[a-z]+)(?:-(.+))?$/);
  const [, utility = '', value = ''] = match ?? [];

  if (Object.hasOwn(LENGTHS, utility)) {
    const length = lengthOf(value);
    if (length === undefined) return undefined;
    return LENGTHS[utility]?.(isNegative && typeof length === 'number' ? -length : length);
  }
  // A minus is accepted only before a utility from LENGTHS, so `-z-10` is unknown.
  if (isNegative) return undefined;

  switch (utility) {
    case 'rounded':
      return radiusOf(value);
    case 'opacity':
      return /^\d+$/.test(value) ? { opacity: Number(value) / 100 } : undefined;
    case 'z':
      return /^\d+$/.test(value) ? { zIndex: Number(value) } : undefined;
    case 'leading': {
      // A line height of 0 would cut off the glyphs on a phone, so "leading-0" sets none.
      const height = lengthOf(value);
      // The key is present even when its value is undefined, so `leading-0` also cancels a line
      // height from an earlier class. Percentages and `auto` are rejected.
      return typeof height === 'number' ? { lineHeight: height || undefined } : undefined;
    }
    case 'border':
      // Widths are tried first: `border`, `border-2` and `border-t` end there, and `border-muted`
      // yields undefined and goes on to the colours.
      return borderOf(value) ?? colorOf('border', value, colors);
    case 'bg':
    case 'text':
      return colorOf(utility, value, colors);
    default:
      return undefined;
  }
}

/**
 * The most specific key wins: `bg-default` tries `background-default`, then `default` in the
 * theme, then the fixed colours.
 */
function colorOf(utility: keyof typeof COLOR_GROUPS, value: string, colors: ThemeColors): ClassStyle | undefined {
  const color = colors[`${COLOR_GROUPS[utility]}-${value}`] ?? colors[value] ?? FIXED_COLORS[value];
  if (!color) return undefined;
  if (utility === 'bg') return { backgroundColor: color };
  return utility === 'text' ? { color } : { borderColor: color };
}

/**
 * Reads the part after the utility. A plain number counts layout steps, so `1.5` is one and a half
 * of them, while `px` is a single point. Undefined means that the value is no length.
 */
function lengthOf(value: string): Length | undefined {
  if (value === 'auto') return 'auto';
  if (value === 'full') return '100%';
  if (value === 'px') return 1;
  if (/^\d+(\.\d+)?$/.test(value)) return Number(value) * layout.step;
  const [, points, percent] = value.match(/^\[(?:(\d+(?:\.\d+)?)(?:px)?|(\d+(?:\.\d+)?)%)\]$/) ?? [];
  // The capture is still text, so `[0px]` passes this check as '0' and returns 0. `[12]` and
  // `[12px]` both give 12.
  if (points) return Number(points);
  if (percent) return `${Number(percent)}%`;
  const [, part, whole] = value.match(/^(\d+)\/(\d+)$/) ?? [];
  // `3/4` becomes `75%`; a denominator of 0 is rejected before the division.
  return part && Number(whole) ? `${(Number(part) / Number(whole)) * 100}%` : undefined;
}

function radiusOf(value: string): ClassStyle | undefined {
  // A side letter counts only before a hyphen or the end, so `lg` is a size and `l-lg` is the left
  // side with that size. `rounded` and `rounded-t` have no size and fall back to `sm`, 4 points.
  const [, side, size = 'sm'] = value.match(/^(?:([trbl])(?:-|$))?(.+)?$/) ?? [];
  const radius = RADII[size];
  if (radius === undefined) return undefined;
  switch (side) {
    case 't':
      return { borderTopLeftRadius: radius, borderTopRightRadius: radius };
    case 'b':
      return { borderBottomLeftRadius: radius, borderBottomRightRadius: radius };
    case 'l':
      return { borderTopLeftRadius: radius, borderBottomLeftRadius: radius };
    case 'r':
      return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
    default:
      return { borderRadius: radius };
  }
}

function borderOf(value: string): ClassStyle | undefined {
  const [, side, width] = value.match(/^(?:([trbl])(?:-|$))?(\d+)?$/) ?? [];
  if (value !== '' && !side && !width) return undefined;
  // `border-0` gives the text '0', which is truthy, so the width becomes 0 and not the default of
  // 1.
  const points = width ? Number(width) : 1;
  switch (side) {
    case 't':
      return { borderTopWidth: points };
    case 'r':
      return { borderRightWidth: points };
    case 'b':
      return { borderBottomWidth: points };
    case 'l':
      return { borderLeftWidth: points };
    default:
      return { borderWidth: points };
  }
}

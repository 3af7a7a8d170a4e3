import type { ButtonColors, ThemeColors } from '@nembra/design-system';

/** Looks up a button's colours in the theme. A value that is not a theme key is used as a colour. */
export function pickColors(theme: ThemeColors, fill: string, fillPressed: string, label: string): ButtonColors {
  return {
    fill: theme[fill] ?? fill,
    fillPressed: theme[fillPressed] ?? fillPressed,
    label: theme[label] ?? label,
  };
}

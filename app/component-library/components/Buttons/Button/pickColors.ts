import type { ButtonColors, ThemeColors } from '@nembra/design-system';

/** Colours of a button by their keys in the theme; what is no key is drawn as it is. */
export function pickColors(theme: ThemeColors, fill: string, fillPressed: string, label: string): ButtonColors {
  return {
    fill: theme[fill] ?? fill,
    fillPressed: theme[fillPressed] ?? fillPressed,
    label: theme[label] ?? label,
  };
}

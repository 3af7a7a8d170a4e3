import { type AppTheme, useTheme } from '@nembra/design-system';
import { useMemo } from 'react';

/** Builds a style sheet. `vars` holds the values that the styles depend on. A `style` in it is applied last. */
type StyleFunction<Styles, Vars> = (params: { theme: AppTheme; vars: Vars }) => Styles;

/**
 * A component's styles for the current theme. They are memoised while `styleSheet`, `vars` and the theme are the same
 * objects, so memoise `vars` too.
 */
export function useStyles<Styles, Vars>(
  styleSheet: StyleFunction<Styles, Vars>,
  vars: Vars,
): { styles: Styles; theme: AppTheme } {
  const theme = useTheme();
  const styles = useMemo(() => styleSheet({ theme, vars }), [styleSheet, theme, vars]);
  return useMemo(() => ({ styles, theme }), [styles, theme]);
}

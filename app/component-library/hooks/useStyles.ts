import { type AppTheme, useTheme } from '@nembra/design-system';
import { useMemo } from 'react';

/** Builds a style sheet. `vars` holds what the look depends on, the caller's `style` among it, which is laid on last. */
type StyleFunction<Styles, Vars> = (params: { theme: AppTheme; vars: Vars }) => Styles;

/**
 * The styles of a component in the theme where it is drawn. They are kept while `styleSheet`, `vars` and the theme are
 * the same objects: memoise `vars`, or every draw builds them anew.
 */
export function useStyles<Styles, Vars>(
  styleSheet: StyleFunction<Styles, Vars>,
  vars: Vars,
): { styles: Styles; theme: AppTheme } {
  const theme = useTheme();
  const styles = useMemo(() => styleSheet({ theme, vars }), [styleSheet, theme, vars]);
  return useMemo(() => ({ styles, theme }), [styles, theme]);
}

import { Theme, ThemeProvider } from '@nembra/design-system';
import type { ReactNode } from 'react';

/** The pages for VIPs are dark, whatever the app's theme. */
export function ForcedDarkThemeProvider({ children }: { children: ReactNode }) {
  return <ThemeProvider theme={Theme.Dark}>{children}</ThemeProvider>;
}

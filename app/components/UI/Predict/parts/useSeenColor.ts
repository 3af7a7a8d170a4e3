import { useThemeColors } from '@nembra/design-system';
import { useMemo } from 'react';
import { toSeenColor } from '../chart/teamColors';

/** The colour of a team as a small mark shows it. */
export function useSeenColor(color: string | undefined): string | undefined {
  const background = useThemeColors()['background-default'];
  return useMemo(() => color && toSeenColor(color, background), [color, background]);
}

import { useThemeColors } from '@nembra/design-system';
import { useMemo } from 'react';
import { toSeenColor } from '../chart/teamColors';

/** A team colour, adjusted so that a small mark is easy to see. */
export function useSeenColor(color: string | undefined): string | undefined {
  const background = useThemeColors()['background-default'];
  return useMemo(() => color && toSeenColor(color, background), [color, background]);
}

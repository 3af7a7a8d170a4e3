/*
 * Draws four solid strokes and a dashed fifth in colours taken from the theme.
 */
import { useThemeColors } from '@nembra/design-system';
import Svg, { Path } from 'react-native-svg';

/** Draws tick marks, the last of which is still missing. */
export function DontMissOutIconComponent() {
  const colors = useThemeColors();
  // Round caps add 3 units at each end, so a dash of 2 looks 8 long and leaves 4 of the gap of 10.
  const line = { strokeWidth: 6, strokeLinecap: 'round' } as const;
  return (
    <Svg width={96} height={104} viewBox="0 0 96 104" preserveAspectRatio="xMidYMid meet" aria-hidden>
      <Path d="M12 16V44M30 16V62M48 16V92M66 16V62" stroke={colors['text-default']} {...line} />
      <Path d="M84 16V44" stroke={colors['primary-default']} strokeDasharray="2 10" {...line} />
    </Svg>
  );
}

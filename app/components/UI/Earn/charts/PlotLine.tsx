/*
 * Draws a ready SVG path as an unfilled line. Without data the line takes the muted text colour at
 * a lower opacity, and the color prop is ignored.
 */
import { useThemeColors } from '@nembra/design-system';
import { Path } from 'react-native-svg';

export type PlotLineProps = { line: string; doesChartHaveData: boolean; color?: string; testID?: string };

export function PlotLine({ line, doesChartHaveData, color, testID = 'InteractiveChartPlotLine' }: PlotLineProps) {
  const colors = useThemeColors();
  return (
    <Path
      d={line}
      fill="none"
      strokeWidth={1.75}
      stroke={doesChartHaveData ? (color ?? colors['success-default']) : colors['text-alternative']}
      opacity={doesChartHaveData ? 1 : 0.85}
      testID={testID}
    />
  );
}

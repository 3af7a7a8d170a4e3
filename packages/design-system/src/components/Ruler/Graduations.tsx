import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useSpan } from '../useSpan';

export type Tick = { length: number; color: string };

export type GraduationsProps = {
  ticks: readonly Tick[];
  height: number;
  /** The width in points, if it is known. Otherwise the ruler measures its own width. */
  width?: number;
  style?: StyleProp<ViewStyle>;
};

export const TICK_WIDTH = 2;

/** A row of evenly spaced ticks that hang from a common edge. Every ruler is drawn with it. */
export const Graduations = memo(function Graduations({ ticks, height, width, style }: GraduationsProps) {
  const [measured, onLayout] = useSpan();
  const span = width ?? measured;

  return (
    <View
      style={[{ height, width: width ?? '100%', overflow: 'hidden' }, style]}
      onLayout={width === undefined ? onLayout : undefined}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
    >
      <Svg width={span} height={height} fill="none">
        {Object.entries(pathByColor(ticks, span)).map(([color, d]) => (
          <Path key={color} d={d} stroke={color} strokeWidth={TICK_WIDTH} strokeLinecap="round" />
        ))}
      </Svg>
    </View>
  );
});

// One path for each colour: fifty separate elements would make a list scroll less smoothly.
function pathByColor(ticks: readonly Tick[], span: number): Record<string, string> {
  const step = ticks.length > 1 ? (span - TICK_WIDTH) / (ticks.length - 1) : 0;
  const cap = TICK_WIDTH / 2;
  const paths: Record<string, string> = {};
  ticks.forEach(({ length, color }, index) => {
    const x = Math.round((cap + index * step) * 2) / 2;
    paths[color] = `${paths[color] ?? ''}M${x} ${cap}V${Math.max(length - cap, cap)}`;
  });
  return paths;
}

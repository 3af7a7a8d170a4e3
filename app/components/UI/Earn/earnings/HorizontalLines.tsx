import { useEffect } from 'react';
import { Line } from 'react-native-svg';

export type HorizontalLinesProps = {
  x?: (index: number) => number;
  y?: (value: number) => number;
  height?: number;
  bandwidth?: number;
  data?: readonly { value: number }[];
  onBandWidthChange?: (bandWidth: number) => void;
  strokeColor: string;
};

/** A flat line on top of each bar. */
export function HorizontalLines({
  x,
  y,
  height,
  bandwidth,
  data,
  onBandWidthChange,
  strokeColor,
}: HorizontalLinesProps) {
  useEffect(() => onBandWidthChange?.(bandwidth ?? 0), [bandwidth, onBandWidthChange]);
  if (!x || !y || !height || !data || !bandwidth) return null;
  return data.map(({ value }, index) => (
    <Line
      key={`${x(index)}`}
      x1={x(index)}
      x2={x(index) + bandwidth}
      y1={y(value) - 0.5}
      y2={y(value) - 0.5}
      stroke={strokeColor}
      strokeWidth={1}
      testID={`earning-history-chart-line-${index}`}
    />
  ));
}

import { useTailwind, useThemeColors } from '@nembra/design-system';
import { View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { useComponentSize } from '~/component-library/hooks';
import { HorizontalLines } from './HorizontalLines';

const HEIGHT = 75;
/** Gap between two bars, as a fraction of the distance between their centres. */
const GAP = 0.25;

/** A bar for each period, oldest first. */
export function EarningsHistoryChart({
  data,
  accessibilityLabel,
}: {
  data: readonly { value: number }[];
  accessibilityLabel: string;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { size, onLayout } = useComponentSize();
  const width = size?.width ?? 0;
  const step = width / Math.max(data.length, 1);
  const bandwidth = step * (1 - GAP);
  const most = Math.max(...data.map(({ value }) => value)) || 1;
  const x = (index: number) => index * step + (step - bandwidth) / 2;
  const y = (value: number) => HEIGHT - (value / most) * (HEIGHT - 2);
  return (
    <View
      onLayout={onLayout}
      style={[tw('w-full'), { height: HEIGHT }]}
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      testID="earnings-history-chart"
    >
      {width > 0 ? (
        <Svg width={width} height={HEIGHT}>
          {data.map(({ value }, index) => (
            <Rect
              key={`${x(index)}`}
              x={x(index)}
              y={y(value)}
              width={bandwidth}
              height={HEIGHT - y(value)}
              fill={colors['success-muted']}
            />
          ))}
          <HorizontalLines
            x={x}
            y={y}
            height={HEIGHT}
            bandwidth={bandwidth}
            data={data}
            strokeColor={colors['success-default'] ?? ''}
          />
        </Svg>
      ) : null}
    </View>
  );
}

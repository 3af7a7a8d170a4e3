/*
 * Draws a fixed scene in a 320 by 220 coordinate space that scales with the available width. Three
 * small circles, an arrow and a large circle stand above a row of ticks, with colours from the
 * current theme.
 */
import { useThemeColors } from '@nembra/design-system';
import { View } from 'react-native';
import Svg, { Circle, Line, Path } from 'react-native-svg';

/**
 * The ticks run from x = 16 to 16 + 32 * 9 = 304, which leaves 16 on both sides. Each eighth one
 * is longer, and from index 20 (x = 196) they take the accent colour.
 */
const TICKS = Array.from({ length: 33 }, (_, index) => 16 + index * 9);
/**
 * Vertical centres of the small circles. They also serve as React keys, so they must differ.
 */
const DOLLARS = [60, 108, 84] as const;

/** Picture of several dollars that become one, above a ruler. */
export function EducationPicture({ testID }: { testID: string }) {
  const colors = useThemeColors();
  // The names must keep the order of the variables on the left, because they are matched by
  // position.
  const [ink, quiet, accent, ground] = ['text-default', 'tick-default', 'primary-default', 'background-section'].map(
    (name) => String(colors[name as keyof typeof colors]),
  );
  return (
    <View aria-hidden testID={testID} style={{ width: '100%', alignItems: 'center' }}>
      <Svg width="100%" height={220} viewBox="0 0 320 220">
        {DOLLARS.map((y, index) => (
          <Circle key={y} cx={56 + index * 26} cy={y} r={20} fill={ground} stroke={quiet} strokeWidth={2} />
        ))}
        <Path d="M140 84 L184 84 M174 74 L184 84 L174 94" stroke={ink} strokeWidth={2} fill="none" />
        <Circle cx={240} cy={84} r={40} fill={ground} stroke={accent} strokeWidth={3} />
        <Path
          d="M228 64 V104 M252 64 L230 84 M236 79 L252 104"
          stroke={accent}
          strokeWidth={4}
          strokeLinecap="round"
          fill="none"
        />
        {TICKS.map((x, index) => (
          <Line
            key={x}
            x1={x}
            x2={x}
            y1={160}
            y2={index % 8 === 0 ? 184 : 174}
            stroke={index >= 20 ? accent : quiet}
            strokeWidth={2}
          />
        ))}
      </Svg>
    </View>
  );
}

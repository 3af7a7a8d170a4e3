import { memo, useMemo, useState } from 'react';
import { Animated, type DimensionValue, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useLoop } from '../../motion/useLoop';
import { useThemeColors } from '../../theme/useThemeColors';
import { Graduations, TICK_WIDTH, type Tick } from '../Ruler/Graduations';

const PITCH = 7;
const TALLEST_LINE = 64;
const BREATH_MS = 1800;
/** Fades out and in, slowest at both ends. */
const BREATHING = {
  inputRange: [0, 0.125, 0.375, 0.5, 0.625, 0.875, 1],
  outputRange: [1, 0.93, 0.57, 0.5, 0.57, 0.93, 1],
};

export type SkeletonProps = {
  height?: DimensionValue;
  width?: DimensionValue;
  /** False when something else already shows that the content is loading. */
  autoPlay?: boolean;
  /** "rounded-full" draws the placeholder of a round picture. */
  twClassName?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/**
 * A placeholder with the exact size of the loading content, so that nothing jumps. A line of text is drawn as short
 * ticks, a picture or card as a plain area.
 */
export const Skeleton = memo(function Skeleton({
  height = 24,
  width = '100%',
  autoPlay = true,
  twClassName,
  style,
  testID,
}: SkeletonProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const breath = useLoop({ roundMs: BREATH_MS, easing: Easing.linear, isPlaying: autoPlay });
  const [measured, setMeasured] = useState(typeof width === 'number' ? width : 0);

  const { borderRadius, ...place } = StyleSheet.flatten([{ height, width }, tw(twClassName), style]);
  const lineHeight = typeof place.height === 'number' ? place.height : TALLEST_LINE + 1;
  const isRound = typeof borderRadius === 'number' && borderRadius >= lineHeight / 2;
  const isLine = lineHeight <= TALLEST_LINE && !isRound;

  const color = colors['tick-default'] ?? '';
  const length = Math.max(4, Math.round(lineHeight * (lineHeight > 40 ? 0.62 : 0.5)));
  const count = Math.max(1, Math.floor((measured + PITCH - TICK_WIDTH) / PITCH));
  const ticks = useMemo<Tick[]>(() => Array.from({ length: count }, () => ({ color, length })), [count, color, length]);

  return (
    <View
      testID={testID}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      onLayout={({ nativeEvent }) => setMeasured(nativeEvent.layout.width)}
      style={[{ maxWidth: '100%', justifyContent: 'center' }, place]}
    >
      <Animated.View style={[!isLine && { flex: 1 }, { opacity: breath.interpolate(BREATHING) }]}>
        {isLine ? (
          measured > 0 && <Graduations ticks={ticks} height={length} width={(count - 1) * PITCH + TICK_WIDTH} />
        ) : (
          <View style={{ flex: 1, borderRadius: borderRadius ?? 12, backgroundColor: colors['background-section'] }} />
        )}
      </Animated.View>
    </View>
  );
});

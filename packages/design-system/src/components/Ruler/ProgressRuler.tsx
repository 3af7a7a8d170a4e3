import { memo, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useThemeColors } from '../../theme/useThemeColors';
import { AnimationDuration } from '../../tokens/AnimationDuration';
import { Graduations, TICK_WIDTH, type Tick } from './Graduations';

const LENGTHS = { sm: { long: 14, short: 8 }, md: { long: 24, short: 13 } };

export type RulerTone = 'primary' | 'success' | 'warning' | 'error';

export type ProgressRulerProps = {
  /** From 0 to 1. */
  progress: number;
  /** Drives the ruler from 0 to 1 instead of its own animation. */
  drivenBy?: SharedValue<number>;
  /** The number of fields between long ticks, for example the steps of a backup or the quarters of a balance. */
  fields?: number;
  ticksPerField?: number;
  /** A small size is for a ruler in a screen's bar or under a field. */
  size?: keyof typeof LENGTHS;
  tone?: RulerTone;
  /** Names what is measured, for a screen reader. */
  accessibilityLabel?: string;
  /** The ruler is part of a control that has its own label. */
  isDecoration?: boolean;
  /** The value in words, such as "Step 1 of 3". */
  accessibilityValueText?: string;
  testID?: string;
};

/** Shows progress, or a part of a whole. */
export const ProgressRuler = memo(function ProgressRuler({
  progress,
  drivenBy,
  fields = 4,
  ticksPerField = 16,
  size = 'md',
  tone = 'primary',
  accessibilityLabel,
  accessibilityValueText,
  isDecoration = false,
  testID,
}: ProgressRulerProps) {
  const colors = useThemeColors();
  const { long, short } = LENGTHS[size];
  const reached = Math.min(1, Math.max(0, Number.isFinite(progress) ? progress : 0));
  const count = fields * ticksPerField;
  // Rounds to whole ticks, but shows at least one for any progress.
  const ticksReached = reached > 0 ? Math.max(1, Math.round(reached * count)) / count : 0;
  const [width, setWidth] = useState(0);
  const own = useSharedValue(ticksReached);
  const part = drivenBy ?? own;

  useEffect(() => {
    own.value = withTiming(ticksReached, { duration: AnimationDuration.Regularly });
  }, [own, ticksReached]);

  const [idle, on] = useMemo(() => {
    const draw = (color = ''): Tick[] =>
      Array.from({ length: count + 1 }, (_, index) => ({
        color,
        length: index % ticksPerField === 0 ? long : short,
      }));
    return [draw(colors['tick-default']), draw(colors[`${tone}-default`])];
  }, [count, ticksPerField, long, short, colors, tone]);

  // Two layers slide against each other to reveal the reached part, without a new layout for every frame.
  const hiddenWidth = (value: number) => {
    'worklet';
    return value <= 0 ? width : Math.max(0, (1 - value) * (width - TICK_WIDTH) - 0.5);
  };
  const window = useAnimatedStyle(() => ({ transform: [{ translateX: -hiddenWidth(part.value) }] }), [width]);
  const content = useAnimatedStyle(() => ({ transform: [{ translateX: hiddenWidth(part.value) }] }), [width]);

  return (
    <View
      testID={testID}
      {...(isDecoration
        ? { 'aria-hidden': true }
        : {
            accessible: true,
            accessibilityRole: 'progressbar',
            accessibilityLabel,
            'aria-valuemin': 0,
            'aria-valuemax': 100,
            'aria-valuenow': Math.round(reached * 100),
            'aria-valuetext': accessibilityValueText,
          })}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={{ height: long, overflow: 'hidden' }}
    >
      <Graduations ticks={idle} height={long} />
      {width > 0 ? (
        <Animated.View style={[StyleSheet.absoluteFill, { overflow: 'hidden' }, window]}>
          <Animated.View style={content}>
            <Graduations ticks={on} height={long} width={width} />
          </Animated.View>
        </Animated.View>
      ) : null}
    </View>
  );
});

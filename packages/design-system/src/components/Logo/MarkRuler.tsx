/*
 * Draws five falling bars over a line of short ticks and calls onEnd when the last bar has landed.
 * The bars and the end timer are separate, and only the shared timing constants keep them in step.
 */
import { memo, useEffect, useMemo } from 'react';
import { View } from 'react-native';
import { useReducedMotion } from '../../motion/useReducedMotion';
import { useThemeColors } from '../../theme/useThemeColors';
import { Graduations, type Tick } from '../Ruler/Graduations';
import { FallingBar } from './FallingBar';

/** The lengths of the mark's five bars, relative to the longest. */
const BARS = [0.28, 0.625, 1, 0.625, 0.28].map((part, index) => ({ part, fromMiddle: index - 2 }));
/**
 * With 7 ticks between neighbouring bars there are 4 * 8 + 1 = 33 ticks, and every eighth one,
 * starting with the first, lies behind a bar.
 */
const IDLE_BETWEEN = 7;
const BAR_WIDTH = 10;
const PAUSE_MS = 60;
const FALL_MS = 420;
const BETWEEN_MS = 50;

export type MarkRulerProps = {
  height?: number;
  /** The bars slide down one after the other, from the middle outward. */
  isAnimated?: boolean;
  onEnd?: () => void;
  testID?: string;
};

/** The mark within a ruler as wide as the screen, for the first screen and the lock screen. */
export const MarkRuler = memo(function MarkRuler({ height = 320, isAnimated = false, onEnd, testID }: MarkRulerProps) {
  const colors = useThemeColors();
  // When still, each bar's startLength equals its length, so FallingBar starts at its final
  // position. Otherwise -1 shifts the bar up by its whole length and one point more, so nothing
  // shows before it falls.
  const isStill = useReducedMotion() || !isAnimated;

  // The outermost bars start at 60 + 2 * 50 = 160 ms and land at 580 ms, which is when the timer
  // fires. Keep onEnd stable between renders: a new function restarts the wait or, when still, is
  // called again at once.
  useEffect(() => {
    if (isStill) return void onEnd?.();
    const timer = setTimeout(() => onEnd?.(), PAUSE_MS + 2 * BETWEEN_MS + FALL_MS);
    return () => clearTimeout(timer);
  }, [isStill, onEnd]);

  const idle = useMemo<Tick[]>(
    () =>
      Array.from({ length: (BARS.length - 1) * (IDLE_BETWEEN + 1) + 1 }, () => ({
        length: 14,
        color: colors['tick-default'] ?? '',
      })),
    [colors],
  );

  return (
    <View testID={testID} aria-hidden importantForAccessibility="no-hide-descendants" style={{ height }}>
      <View style={{ position: 'absolute', left: BAR_WIDTH / 2 - 1, right: BAR_WIDTH / 2 - 1 }}>
        <Graduations ticks={idle} height={14} />
      </View>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
        {BARS.map(({ part, fromMiddle }) => (
          <FallingBar
            key={fromMiddle}
            width={BAR_WIDTH}
            length={part * height}
            startLength={isStill ? part * height : -1}
            color="icon-default"
            delayMs={PAUSE_MS + Math.abs(fromMiddle) * BETWEEN_MS}
            durationMs={FALL_MS}
          />
        ))}
      </View>
    </View>
  );
});

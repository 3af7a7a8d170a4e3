/*
 * Plays the bars of AnimatedMark, fades in the WordMark below them and then calls onEnd. The steps
 * do not wait for each other: their delays are all counted from mounting and derived from the same
 * two durations.
 */
import { memo, useEffect } from 'react';
import { Animated, View } from 'react-native';
import { useReducedMotion } from '../../motion/useReducedMotion';
import { useTimedValue } from '../../motion/useTimedValue';
import { AnimatedMark } from './AnimatedMark';
import { WordMark } from './WordMark';

export type SplashMarkProps = {
  onEnd?: () => void;
  accessibilityLabel?: string;
  testID?: string;
};

const MARK_MS = 480;
const WORD_MS = 220;

/**
 * The animation at the start of the app: the mark's bars slide down, then the name appears. It is shorter than the
 * loading time.
 */
export const SplashMark = memo(function SplashMark({ onEnd, accessibilityLabel, testID }: SplashMarkProps) {
  const isStill = useReducedMotion();
  // The fade runs from 360 to 580 ms, so it overlaps the last 120 ms of the bars, which end at 480
  // ms.
  const opacity = useTimedValue(1, { from: 0, delayMs: MARK_MS - 120, durationMs: WORD_MS });

  // Fires at 700 ms, or with no delay under reduced motion. A changed onEnd restarts the timer,
  // and unmounting cancels it.
  useEffect(() => {
    const timer = setTimeout(() => onEnd?.(), isStill ? 0 : MARK_MS + WORD_MS);
    return () => clearTimeout(timer);
  }, [isStill, onEnd]);

  return (
    <View
      testID={testID}
      accessible={accessibilityLabel !== undefined}
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      style={{ alignItems: 'center', gap: 20 }}
    >
      <AnimatedMark size={96} durationMs={MARK_MS} />
      <Animated.View style={{ opacity }}>
        <WordMark size={28} />
      </Animated.View>
    </View>
  );
});

import { memo, useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { AnimatedMark } from './AnimatedMark';
import { WordMark } from './WordMark';

export type SplashMarkProps = {
  onEnd?: () => void;
  accessibilityLabel?: string;
  testID?: string;
};

const MARK_MS = 480;
const WORD_MS = 220;

/** The start of the app: the graduations come down, then the name appears. Shorter than anybody waits. */
export const SplashMark = memo(function SplashMark({ onEnd, accessibilityLabel, testID }: SplashMarkProps) {
  const isStill = useReducedMotion();
  const word = useSharedValue(isStill ? 1 : 0);

  useEffect(() => {
    if (!isStill) word.value = withDelay(MARK_MS - 120, withTiming(1, { duration: WORD_MS }));
    const timer = setTimeout(() => onEnd?.(), isStill ? 0 : MARK_MS + WORD_MS);
    return () => clearTimeout(timer);
  }, [isStill, word, onEnd]);

  const appearing = useAnimatedStyle(() => ({ opacity: word.value }), []);

  return (
    <View
      testID={testID}
      accessible={accessibilityLabel !== undefined}
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      style={{ alignItems: 'center', gap: 20 }}
    >
      <AnimatedMark size={96} durationMs={MARK_MS} />
      <Animated.View style={appearing}>
        <WordMark size={28} />
      </Animated.View>
    </View>
  );
});

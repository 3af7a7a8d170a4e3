import { Text, TextColor, TextVariant, useReducedMotion } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

export const ROTATE_INTERVAL_MS = 5_000;
export const SLIDE_DURATION_MS = 350;

const LINES = 2;

/**
 * Shows the texts in turn, each sliding in from the right. A single text does not move, and with reduced motion none
 * does.
 */
export function SlidingTextCarousel({ texts }: { texts: readonly string[] }) {
  const isStill = useReducedMotion() || texts.length < 2;
  const [width, setWidth] = useState(0);
  const [{ index, front }, setTurn] = useState<{ index: number; front: 'a' | 'b' }>({ index: 0, front: 'a' });
  const a = useSharedValue(0);
  const b = useSharedValue(0);
  const next = (index + 1) % Math.max(1, texts.length);

  useEffect(() => {
    if (isStill || width === 0) return;
    const [leaving, coming] = front === 'a' ? [a, b] : [b, a];
    leaving.value = 0;
    coming.value = width;
    const finish = (slid: 'a' | 'b', from: number) =>
      setTurn({ index: (from + 1) % texts.length, front: slid === 'a' ? 'b' : 'a' });
    const timer = setTimeout(() => {
      coming.value = withTiming(0, { duration: SLIDE_DURATION_MS });
      leaving.value = withTiming(-width, { duration: SLIDE_DURATION_MS }, (hasFinished) => {
        if (!hasFinished) return;
        leaving.value = width;
        scheduleOnRN(finish, front, index);
      });
    }, ROTATE_INTERVAL_MS);
    return () => {
      clearTimeout(timer);
      cancelAnimation(leaving);
      cancelAnimation(coming);
    };
  }, [isStill, width, front, index, texts.length, a, b]);

  const styleOfA = useAnimatedStyle(() => ({ transform: [{ translateX: a.value }] }));
  const styleOfB = useAnimatedStyle(() => ({ transform: [{ translateX: b.value }] }));
  const [textOfA, textOfB] = front === 'a' ? [texts[index], texts[next]] : [texts[next], texts[index]];
  const slot = (text: string | undefined, style: typeof styleOfA) => (
    <Animated.View style={[{ position: 'absolute', top: 0, left: 0, right: 0 }, style]}>
      <Line>{text}</Line>
    </Animated.View>
  );

  return (
    <View style={{ overflow: 'hidden' }} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <View style={isStill ? undefined : { opacity: 0 }}>
        <Line>{texts[index]}</Line>
      </View>
      {isStill || width === 0 ? null : (
        <View aria-hidden style={StyleSheet.absoluteFill}>
          {slot(textOfA, styleOfA)}
          {slot(textOfB, styleOfB)}
        </View>
      )}
    </View>
  );
}

// The height of the longest text, so that the content below does not move when the text changes.
const Line = ({ children }: { children?: string }) => (
  <Text
    variant={TextVariant.BodySm}
    color={TextColor.TextAlternative}
    numberOfLines={LINES}
    style={{ minHeight: LINES * 20 }}
  >
    {children}
  </Text>
);

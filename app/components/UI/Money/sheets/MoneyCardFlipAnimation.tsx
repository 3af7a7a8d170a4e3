/*
 * Shows a metal card that turns over into a virtual one. Both images lie in the same place and are
 * driven by one value that runs from 0 to 1. The box is hidden from screen readers, as it is
 * decoration.
 */
import { useTimedValue } from '@nembra/design-system';
import { Animated, StyleSheet, View } from 'react-native';
import { MetalCardImage, VirtualCardImage } from '~/components/UI/Card';
import { MoneyCardFlipAnimationTestIds as ids } from '../testIds';

const WIDTH = 220;
const FLIP_MS = 900;

/** Turns the card over once. With `isStill` it shows the end position at once; while that is null, only empty space. */
export function MoneyCardFlipAnimation({ isStill }: { isStill: boolean | null }) {
  // The size is set even while the box is empty, so the content below doesn't jump: 220 wide gives
  // a height of about 140.
  const size = { width: WIDTH, aspectRatio: 851 / 540 };
  return (
    <View style={size} aria-hidden importantForAccessibility="no-hide-descendants" testID={ids.CONTAINER}>
      {isStill === null ? null : isStill ? (
        <View style={StyleSheet.absoluteFill} testID={ids.STATIC_IMAGE}>
          <VirtualCardImage />
        </View>
      ) : (
        <Flip />
      )}
    </View>
  );
}

function Flip() {
  const turn = useTimedValue(1, { from: 0, durationMs: FLIP_MS });
  // Halfway the sides stand at 90 and -90 degrees, both edge-on. At the end the first is at 180
  // and hidden, the second at 0 and visible.
  const side = (from: number) => ({
    backfaceVisibility: 'hidden' as const,
    transform: [
      { perspective: 900 },
      { rotateY: turn.interpolate({ inputRange: [0, 1], outputRange: [`${from}deg`, `${from + 180}deg`] }) },
    ],
  });
  return (
    <View style={StyleSheet.absoluteFill} testID={ids.RIVE}>
      <Animated.View style={[StyleSheet.absoluteFill, side(0)]}>
        <MetalCardImage />
      </Animated.View>
      <Animated.View style={[StyleSheet.absoluteFill, side(-180)]}>
        <VirtualCardImage />
      </Animated.View>
    </View>
  );
}

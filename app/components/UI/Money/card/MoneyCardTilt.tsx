import { useLoop, useReducedMotion } from '@nembra/design-system';
import { useMemo } from 'react';
import { Animated, View } from 'react-native';
import { VirtualCardImage } from '~/components/UI/Card';
import { MoneyCardTiltAnimationTestIds as ids } from '../testIds';

export { MoneyCardTiltAnimationTestIds } from '../testIds';

const ROUND_MS = 7000;
const SWAY = (time: number) => (1 - Math.cos(2 * Math.PI * time)) / 2;

/** A picture of the card that tilts slightly, as if held in a hand. */
export function MoneyCardTilt({ width = 220 }: { width?: number }) {
  const isStill = useReducedMotion();
  const sway = useLoop({ roundMs: ROUND_MS, easing: SWAY });
  const turn = useMemo(() => {
    const angle = (from: string, to: string) => sway.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
    return {
      transform: [{ perspective: 800 }, { rotateY: angle('-8deg', '8deg') }, { rotateX: angle('5deg', '-3deg') }],
    };
  }, [sway]);
  const size = { width, aspectRatio: 851 / 540 };
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" testID={ids.CONTAINER}>
      {isStill ? (
        <View style={size} testID={ids.STATIC_IMAGE}>
          <VirtualCardImage />
        </View>
      ) : (
        <Animated.View style={[size, turn]} testID={ids.RIVE}>
          <VirtualCardImage />
        </Animated.View>
      )}
    </View>
  );
}

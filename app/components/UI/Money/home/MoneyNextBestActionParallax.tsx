import { useLoop, useReducedMotion, useThemeColors } from '@nembra/design-system';
import { useMemo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { VirtualCardImage } from '~/components/UI/Card';
import { MoneyNextBestActionParallaxTestIds as ids } from '../testIds';

export const PARALLAX_ARTBOARD_CARD = 'card';
export const PARALLAX_ARTBOARD_FUND = 'fund';
type Artboard = typeof PARALLAX_ARTBOARD_CARD | typeof PARALLAX_ARTBOARD_FUND;

const HEIGHT = 120;
const WIDTH = 300;
const MONTHS = 24;
const ROUND_MS = 6000;
/** Moves from 0 to 1 and back, slowest at the ends. */
const SWAY = (time: number) => (1 - Math.cos(2 * Math.PI * time)) / 2;
const REACH = 6;

/** Two layers that move against each other. They show growing money, or the card. */
export function MoneyNextBestActionParallax({ artboard }: { artboard: Artboard }) {
  const isStill = useReducedMotion();
  const sway = useLoop({ roundMs: ROUND_MS, easing: SWAY });
  const [far, near] = useMemo(
    () =>
      [REACH, -REACH * 2].map((reach) => ({
        transform: [{ translateX: sway.interpolate({ inputRange: [0, 1], outputRange: [0, reach] }) }],
      })),
    [sway],
  );
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={{ height: HEIGHT, overflow: 'hidden' }}
      testID={ids.CONTAINER}
    >
      <Animated.View style={[StyleSheet.absoluteFill, far]} testID={ids.BACKGROUND}>
        <Growth rate={artboard === PARALLAX_ARTBOARD_FUND ? 0.3 : 0.12} isQuiet />
      </Animated.View>
      <Animated.View style={[StyleSheet.absoluteFill, near]} testID={isStill ? ids.STATIC_IMAGE : ids.RIVE}>
        {artboard === PARALLAX_ARTBOARD_FUND ? (
          <Growth rate={1} />
        ) : (
          <View style={{ width: 168, aspectRatio: 851 / 540, marginLeft: 24, marginTop: 8 }}>
            <VirtualCardImage />
          </View>
        )}
      </Animated.View>
    </View>
  );
}

/** One vertical line for each month, growing with the balance. */
function Growth({ rate, isQuiet }: { rate: number; isQuiet?: boolean }) {
  const colors = useThemeColors();
  const path = useMemo(() => {
    const pitch = WIDTH / MONTHS;
    return Array.from({ length: MONTHS + 1 }, (_, month) => {
      const height = 16 + rate * 88 * ((1.08 ** month - 1) / (1.08 ** MONTHS - 1));
      return `M${2 + month * pitch} ${HEIGHT}v${-height}`;
    }).join('');
  }, [rate]);
  return (
    <Svg width="100%" height="100%" viewBox={`0 0 ${WIDTH + 4} ${HEIGHT}`} preserveAspectRatio="none">
      <Path
        d={path}
        stroke={colors[isQuiet ? 'tick-default' : 'primary-default']}
        strokeWidth={2}
        strokeLinecap="round"
      />
    </Svg>
  );
}

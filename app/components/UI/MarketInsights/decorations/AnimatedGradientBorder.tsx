import { useReducedMotion } from '@nembra/design-system';
import { useEffect, useId, useMemo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedProps,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import {
  type BorderPolyline,
  buildRoundedRectBorderPolyline,
  pointAtLengthOnBorderPolyline,
} from '~/util/borderPolyline';
import { CHROME_GRADIENT_HEAD, CHROME_GRADIENT_TAIL } from './gradient';

export const BORDER_SWEEP_DURATION_MS = 1_800;
export const BORDER_RADIUS = 16;
export const BORDER_STROKE_WIDTH = 1.5;

const REST_MS = 1_500;
/** Length of the light, as a fraction of the border. */
const TRAIL = 0.3;
const EASING = Easing.bezier(0.45, 0, 0.55, 1);
const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedLinearGradient = Animated.createAnimatedComponent(LinearGradient);

export const buildOpenBorderPathD = ({ xs, ys }: BorderPolyline): string =>
  xs.map((x, index) => `${index === 0 ? 'M' : 'L'}${x} ${ys[index]}`).join('');

type AnimatedGradientBorderProps = {
  /** Undefined until the card has been measured. */
  dimensions?: { width: number; height: number };
  /** Each new value except 0 starts the animation. */
  animationKey: number;
};

/** A light that moves once around the border of a card. */
export function AnimatedGradientBorder({ dimensions, animationKey }: AnimatedGradientBorderProps) {
  const isStill = useReducedMotion();
  const { width = 0, height = 0 } = dimensions ?? {};
  const progress = useSharedValue(0);
  useEffect(() => {
    if (width === 0 || height === 0 || animationKey === 0 || isStill) return;
    cancelAnimation(progress);
    progress.value = 0;
    progress.value = withSequence(
      withTiming(1, { duration: BORDER_SWEEP_DURATION_MS, easing: EASING }),
      withDelay(REST_MS, withTiming(0, { duration: 0 })),
    );
    return () => cancelAnimation(progress);
  }, [progress, width, height, animationKey, isStill]);

  const border = useMemo(
    () =>
      width > 0 && height > 0
        ? buildRoundedRectBorderPolyline(width, height, BORDER_RADIUS, BORDER_STROKE_WIDTH)
        : undefined,
    [width, height],
  );
  return border ? <Sweep border={border} progress={progress} width={width} height={height} /> : null;
}

type SweepProps = { border: BorderPolyline; progress: { value: number }; width: number; height: number };

function Sweep({ border, progress, width, height }: SweepProps) {
  const id = useId();
  const path = useMemo(() => buildOpenBorderPathD(border), [border]);
  const { xs, ys, cum, n, perimeter } = border;
  const trail = perimeter * TRAIL;

  const stroke = useAnimatedProps(() => {
    const at = progress.value;
    return {
      strokeDasharray: `${trail},${perimeter}`,
      strokeDashoffset: trail - at * (perimeter + trail),
      // Fades in and out, so that the light does not appear and vanish suddenly.
      strokeOpacity: Math.min(1, at * 8, (1 - at) * 8),
    };
  }, [trail, perimeter]);
  const colours = useAnimatedProps(() => {
    const head = Math.min(perimeter, progress.value * (perimeter + trail));
    const front = pointAtLengthOnBorderPolyline(head, xs, ys, cum, n, perimeter);
    const back = pointAtLengthOnBorderPolyline(Math.max(0, head - trail), xs, ys, cum, n, perimeter);
    return { x1: back.x, y1: back.y, x2: front.x, y2: front.y };
  }, [xs, ys, cum, n, perimeter, trail]);

  return (
    <Svg aria-hidden width={width} height={height} style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <Defs>
        <AnimatedLinearGradient id={id} gradientUnits="userSpaceOnUse" animatedProps={colours}>
          <Stop offset={0} stopColor={CHROME_GRADIENT_TAIL} stopOpacity={0} />
          <Stop offset={1} stopColor={CHROME_GRADIENT_HEAD} />
        </AnimatedLinearGradient>
      </Defs>
      <AnimatedPath
        d={path}
        fill="none"
        stroke={`url(#${id})`}
        strokeWidth={BORDER_STROKE_WIDTH}
        animatedProps={stroke}
      />
    </Svg>
  );
}

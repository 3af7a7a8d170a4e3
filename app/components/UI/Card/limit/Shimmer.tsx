import { useLoop } from '@nembra/design-system';
import { useId } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

const ROUND_MS = 1400;

type ShimmerBandProps = {
  bandWidth: number;
  animatedStyle: Animated.WithAnimatedValue<StyleProp<ViewStyle>>;
  /** The colours from one edge to the other. */
  colors: readonly string[];
};

/** A band of light with the full height of its container. */
export function ShimmerBand({ bandWidth, animatedStyle, colors }: ShimmerBandProps) {
  const id = useId();
  return (
    <Animated.View
      aria-hidden
      pointerEvents="none"
      style={[{ position: 'absolute', top: 0, bottom: 0, width: bandWidth }, animatedStyle]}
    >
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={id} x1="0" y1="0.5" x2="1" y2="0.5">
            {colors.map((color, index) => (
              <Stop
                // biome-ignore lint/suspicious/noArrayIndexKey: the colours have a fixed order
                key={index}
                offset={index / (colors.length - 1)}
                stopColor={color}
              />
            ))}
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
    </Animated.View>
  );
}

/** Moves a band across a container of this width, repeatedly. */
export function useShimmerSweep({ width, bandWidth }: { width: number; bandWidth: number }) {
  const part = useLoop({ roundMs: ROUND_MS, easing: Easing.linear });
  const translateX = part.interpolate({ inputRange: [0, 1], outputRange: [-bandWidth, width] });
  return { transform: [{ translateX }] };
}

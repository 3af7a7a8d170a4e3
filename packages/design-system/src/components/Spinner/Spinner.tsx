import { memo, useEffect } from 'react';
import Animated, {
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconProps, IconSize } from '../Icon/types';

const TURN_MS = 1200;
const TEETH = 8;

export type SpinnerProps = {
  color?: IconColor;
  spinnerIconProps?: Partial<IconProps>;
  testID?: string;
  accessibilityLabel?: string;
};

/** Turns by one tooth at a time, like a hand over a scale; with reduced motion it stands still. */
export const Spinner = memo(function Spinner({
  color = IconColor.IconDefault,
  spinnerIconProps,
  testID,
  accessibilityLabel,
}: SpinnerProps) {
  const isStill = useReducedMotion();
  const turn = useSharedValue(0);

  useEffect(() => {
    if (isStill) return;
    turn.value = 0;
    turn.value = withRepeat(withTiming(1, { duration: TURN_MS, easing: Easing.linear }), -1);
  }, [isStill, turn]);

  const turned = useAnimatedStyle(() => ({
    transform: [{ rotate: `${Math.floor(turn.value * TEETH) * (360 / TEETH)}deg` }],
  }));

  return (
    <Animated.View
      style={[{ alignSelf: 'center' }, turned]}
      testID={testID}
      accessibilityRole="progressbar"
      accessibilityLabel={accessibilityLabel}
      aria-busy
    >
      <Icon name="Loading" size={IconSize.Md} color={color} {...spinnerIconProps} />
    </Animated.View>
  );
});

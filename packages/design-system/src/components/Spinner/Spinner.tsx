/*
 * Draws a loading icon that turns in jumps instead of smoothly. A looping value, eased by
 * `byTeeth`, is mapped from 0 to 1 onto 0 to 360 degrees and drives the rotation of the wrapper
 * around the icon.
 */
import { memo } from 'react';
import { Animated } from 'react-native';
import { useLoop } from '../../motion/useLoop';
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

/** Turns one tooth at a time, like a clock's hand. With reduced motion it does not move. */
export const Spinner = memo(function Spinner({
  color = IconColor.IconDefault,
  spinnerIconProps,
  testID,
  accessibilityLabel,
}: SpinnerProps) {
  const turn = useLoop({ roundMs: TURN_MS, easing: byTeeth });
  // A full turn looks the same as no turn, so the jump back to 0 is not visible.
  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });

  return (
    <Animated.View
      style={{ alignSelf: 'center', transform: [{ rotate }] }}
      testID={testID}
      accessibilityRole="progressbar"
      accessibilityLabel={accessibilityLabel}
      aria-busy
    >
      <Icon name="Loading" size={IconSize.Md} color={color} {...spinnerIconProps} />
    </Animated.View>
  );
});

/**
 * Rounds down to a whole tooth: 0.3 * 8 = 2.4 becomes 2 / 8 = 0.25, which is 90 degrees.
 */
function byTeeth(part: number): number {
  return Math.floor(part * TEETH) / TEETH;
}

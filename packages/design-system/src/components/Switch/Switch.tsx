/*
 * Draws an optional label beside a track with a sliding thumb. One animated value follows `isOn`
 * and drives both the track's colour and the thumb's offset, so the two move together. A press
 * only calls `onValueChange` with the opposite value; nothing moves until the parent passes the
 * new `isOn`.
 */
import { memo } from 'react';
import { Animated, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useTimedValue } from '../../motion/useTimedValue';
import { useThemeColors } from '../../theme/useThemeColors';
import { AnimationDuration } from '../../tokens/AnimationDuration';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { Touchable, type TouchableProps } from '../Touchable/Touchable';

const TRACK = { width: 48, height: 28, padding: 3 };
/**
 * The padding is taken off above and below: 28 - 2 * 3 = 22.
 */
const THUMB = TRACK.height - 2 * TRACK.padding;

export type SwitchProps = Omit<TouchableProps, 'children' | 'pressedStyle' | 'drawnSize' | 'onPress'> & {
  isOn: boolean;
  onValueChange?: (isOn: boolean) => void;
  label?: string;
};

/** Shows `isOn` and reports presses; the parent holds the state. */
export const Switch = memo(function Switch({
  isOn,
  isDisabled = false,
  onValueChange,
  label,
  style,
  testID,
  ...props
}: SwitchProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [off = '', on = ''] = [colors['tick-default'], colors['primary-default']];
  const position = useTimedValue(isOn ? 1 : 0, { durationMs: AnimationDuration.Fast });
  const track = { backgroundColor: position.interpolate({ inputRange: [0, 1], outputRange: [off, on] }) };
  // The thumb travels 48 - 28 = 20, from 3 to 23 within the track. Its right edge then lies at 23
  // + 22 = 45, which leaves the same padding of 3 as on the left.
  const translateX = position.interpolate({ inputRange: [0, 1], outputRange: [0, TRACK.width - TRACK.height] });
  const thumb = { transform: [{ translateX }] };

  // `testID` goes to the whole row, but `style` to the pressable part. A caller's
  // `accessibilityLabel` replaces the visible label, while the role, the checked state and the
  // press handler come after `props` and cannot be replaced.
  return (
    <View testID={testID} style={tw('flex-row items-center', isDisabled && 'opacity-50')}>
      {label ? (
        <Text variant={TextVariant.BodyMd} color={TextColor.TextDefault} twClassName="mr-2 flex-1">
          {label}
        </Text>
      ) : null}
      <Touchable
        accessibilityLabel={label || undefined}
        {...props}
        accessibilityRole="switch"
        aria-checked={isOn}
        isDisabled={isDisabled}
        onPress={() => onValueChange?.(!isOn)}
        drawnSize={TRACK.height}
        style={[tw('rounded-full'), style]}
      >
        <Animated.View
          style={[{ width: TRACK.width, height: TRACK.height, padding: TRACK.padding, borderRadius: 14 }, track]}
        >
          <Animated.View
            style={[{ width: THUMB, height: THUMB, borderRadius: THUMB / 2, backgroundColor: '#ffffff' }, thumb]}
          />
        </Animated.View>
      </Touchable>
    </View>
  );
});

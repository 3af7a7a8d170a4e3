import { memo } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { useIsTextEnlarged } from '../../useTextScale';
import { Text } from '../Text/Text';
import { TextColor, TextVariant } from '../Text/types';
import { Touchable } from '../Touchable/Touchable';

export const SegmentedControlSize = { Sm: 'sm', Md: 'md', Lg: 'lg' } as const;
export type SegmentedControlSize = (typeof SegmentedControlSize)[keyof typeof SegmentedControlSize];

const HEIGHT: Record<SegmentedControlSize, { classes: string; points: number }> = {
  sm: { classes: 'min-h-8', points: 32 },
  md: { classes: 'min-h-9', points: 36 },
  lg: { classes: 'min-h-12', points: 48 },
};

export type SegmentedControlProps<Value extends string> = {
  options: readonly { value: Value; label: string; isDisabled?: boolean; testID?: string }[];
  value: Value;
  onChange: (value: Value) => void;
  size?: SegmentedControlSize;
  accessibilityLabel?: string;
  twClassName?: string;
  testID?: string;
};

/** A row of options, one of them selected. */
export const SegmentedControl = memo(function SegmentedControl<Value extends string>({
  options,
  value,
  onChange,
  size = SegmentedControlSize.Md,
  accessibilityLabel,
  twClassName,
  testID,
}: SegmentedControlProps<Value>) {
  const tw = useTailwind();
  const height = HEIGHT[size];
  const isEnlarged = useIsTextEnlarged();
  // With equal widths, enlarged words would overlap or break between their letters.
  const isWrapped = isEnlarged && options.length > 2;
  return (
    <View
      testID={testID}
      accessibilityRole="radiogroup"
      accessibilityLabel={accessibilityLabel}
      style={tw('flex-row gap-1', isWrapped && 'flex-wrap', twClassName)}
    >
      {options.map((option) => {
        const isChosen = option.value === value;
        return (
          <Touchable
            key={option.value}
            accessibilityRole="radio"
            aria-checked={isChosen}
            isDisabled={option.isDisabled}
            testID={option.testID}
            onPress={() => !isChosen && onChange(option.value)}
            drawnSize={height.points}
            style={tw(
              'items-center justify-center rounded-lg',
              isWrapped ? 'shrink grow px-2' : 'flex-1 px-1',
              height.classes,
              isChosen && 'bg-muted',
              option.isDisabled && 'opacity-50',
            )}
            pressedStyle={tw('bg-muted')}
          >
            <Text
              variant={TextVariant.BodySm}
              fontWeight={FontWeight.Medium}
              color={isChosen ? TextColor.TextDefault : TextColor.TextAlternative}
              numberOfLines={isEnlarged ? undefined : 1}
              adjustsFontSizeToFit={!isEnlarged}
              minimumFontScale={0.75}
            >
              {option.label}
            </Text>
          </Touchable>
        );
      })}
    </View>
  );
}) as <Value extends string>(props: SegmentedControlProps<Value>) => React.JSX.Element;

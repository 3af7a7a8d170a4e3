import { AnimationDuration, Touchable } from '@nembra/design-system';
import { useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Icon, IconColor, IconSize } from '../../Icons/Icon';
import { Text, TextColor, TextVariant } from '../../Texts/Text';

export const TESTID_ACCORDIONHEADER = 'accordionheader';
export const TESTID_ACCORDIONHEADER_TITLE = 'accordionheader-title';
export const TESTID_ACCORDIONHEADER_ARROWICON = 'accordionheader-arrow-icon';
export const TESTID_ACCORDIONHEADER_ARROWICON_ANIMATION = 'accordionheader-arrow-icon-animation';
export const DEFAULT_ACCORDION_EXPANDDURATION = AnimationDuration.Promptly;

export const AccordionHeaderHorizontalAlignment = { Start: 'Start', Center: 'Center', End: 'End' } as const;
export type AccordionHeaderHorizontalAlignment =
  (typeof AccordionHeaderHorizontalAlignment)[keyof typeof AccordionHeaderHorizontalAlignment];
export const DEFAULT_ACCORDIONHEADER_HORIZONTALALIGNMENT = AccordionHeaderHorizontalAlignment.Center;

const JUSTIFY = { Start: 'flex-start', Center: 'center', End: 'flex-end' } as const;

export type AccordionHeaderProps = {
  title: string;
  onPress?: () => void;
  isExpanded?: boolean;
  horizontalAlignment?: AccordionHeaderHorizontalAlignment;
  style?: StyleProp<ViewStyle>;
};

/** The button that opens and closes a section. Its arrow points up while the section is open. */
export function AccordionHeader({
  title,
  onPress,
  isExpanded = false,
  horizontalAlignment = DEFAULT_ACCORDIONHEADER_HORIZONTALALIGNMENT,
  style,
}: AccordionHeaderProps) {
  const turn = useSharedValue(isExpanded ? 1 : 0);
  useEffect(() => {
    turn.value = withTiming(isExpanded ? 1 : 0, { duration: DEFAULT_ACCORDION_EXPANDDURATION });
  }, [isExpanded, turn]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value * 180}deg` }] }), []);

  return (
    <Touchable
      testID={TESTID_ACCORDIONHEADER}
      aria-expanded={isExpanded}
      onPress={onPress}
      drawnSize={24}
      style={[
        {
          minHeight: 24,
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: JUSTIFY[horizontalAlignment] ?? JUSTIFY.Center,
          gap: 4,
          borderRadius: 4,
        },
        style,
      ]}
    >
      <Text variant={TextVariant.BodyMDMedium} color={TextColor.Primary} testID={TESTID_ACCORDIONHEADER_TITLE}>
        {title}
      </Text>
      <Animated.View style={turned} testID={TESTID_ACCORDIONHEADER_ARROWICON_ANIMATION}>
        <Icon name="ArrowDown" size={IconSize.Sm} color={IconColor.Primary} testID={TESTID_ACCORDIONHEADER_ARROWICON} />
      </Animated.View>
    </Touchable>
  );
}

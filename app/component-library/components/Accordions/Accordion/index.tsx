import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  AccordionHeader,
  AccordionHeaderHorizontalAlignment,
  DEFAULT_ACCORDION_EXPANDDURATION,
} from '../AccordionHeader';

export { AccordionHeaderHorizontalAlignment };
export const TESTID_ACCORDION = 'accordion';
export const TESTID_ACCORDION_CONTENT = 'accordion-content';

export type AccordionProps = {
  title: string;
  children: ReactNode;
  /** Whether it is open at first. */
  isExpanded?: boolean;
  horizontalAlignment?: AccordionHeaderHorizontalAlignment;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

export function Accordion({
  title,
  children,
  isExpanded = false,
  horizontalAlignment,
  onPress,
  style,
}: AccordionProps) {
  const [isOpen, setIsOpen] = useState(isExpanded);
  // Unmount closed content, so that neither the keyboard nor a screen reader can reach it.
  const [isDrawn, setIsDrawn] = useState(isExpanded);
  const part = useSharedValue(isExpanded ? 1 : 0);
  const height = useSharedValue(0);

  const move = () => {
    const opens = !isOpen;
    setIsOpen(opens);
    if (opens) setIsDrawn(true);
    part.value = withTiming(opens ? 1 : 0, { duration: DEFAULT_ACCORDION_EXPANDDURATION }, (isFinished) => {
      'worklet';
      if (isFinished && !opens) scheduleOnRN(setIsDrawn, false);
    });
    onPress?.();
  };
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    height.value = nativeEvent.layout.height;
  };
  const opened = useAnimatedStyle(() => ({ height: height.value * part.value }), []);

  return (
    <View testID={TESTID_ACCORDION} style={style}>
      <AccordionHeader title={title} isExpanded={isOpen} onPress={move} horizontalAlignment={horizontalAlignment} />
      {isDrawn ? (
        <Animated.View style={[{ overflow: 'hidden' }, opened]} testID={TESTID_ACCORDION_CONTENT}>
          <View onLayout={onLayout} style={{ position: 'absolute', left: 0, right: 0 }}>
            {children}
          </View>
        </Animated.View>
      ) : null}
    </View>
  );
}

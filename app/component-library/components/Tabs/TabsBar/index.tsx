import { AnimationDuration, layout, useThemeColors } from '@nembra/design-system';
import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useComponentSize } from '../../../hooks/useComponentSize';
import { Tab } from '../Tab';

export type TabItem = { key: string; label: string; isDisabled?: boolean };

export type TabsBarProps = {
  tabs: TabItem[];
  activeIndex: number;
  onTabPress: (index: number) => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

const GAP = 24;
const CONTENT = { gap: GAP, paddingHorizontal: layout.gutter };
const UNDERLINE = { position: 'absolute', left: 0, bottom: 0, height: 2, borderRadius: 1 } as const;

/** A row of labels from edge to edge of the screen, with a line that slides under the active one. */
export function TabsBar({ tabs, activeIndex, onTabPress, style, testID }: TabsBarProps) {
  const colors = useThemeColors();
  const scroller = useRef<ScrollView>(null);
  const { size: bar, onLayout } = useComponentSize();
  // Only widths are kept, by key: a browser reports no layout for a label that has merely moved.
  const [widthByKey, setWidthByKey] = useState<Record<string, number>>({});

  const measure = (key: string, { nativeEvent }: LayoutChangeEvent) => {
    const { width } = nativeEvent.layout;
    if (width <= 0) return;
    setWidthByKey((known) => (Math.abs((known[key] ?? 0) - width) > 1 ? { ...known, [key]: width } : known));
  };

  const widths = tabs.map(({ key }) => widthByKey[key] ?? 0);
  const isMeasured = widths.every((width) => width > 0);
  const startOf = (index: number) =>
    widths.slice(0, index).reduce((x, width) => x + width + GAP, layout.gutter as number);
  const activeX = startOf(activeIndex);
  const activeWidth = isMeasured ? (widths[activeIndex] ?? 0) : 0;
  const barWidth = bar?.width ?? 0;
  const isScrollable = barWidth > 0 && startOf(tabs.length) - GAP + layout.gutter > barWidth;

  const underlineX = useSharedValue(0);
  const underlineWidth = useSharedValue(0);
  const isPlaced = useRef(false);
  useEffect(() => {
    if (activeWidth === 0) return;
    const timing = { duration: isPlaced.current ? AnimationDuration.Fast : 0 };
    isPlaced.current = true;
    underlineX.value = withTiming(activeX, timing);
    underlineWidth.value = withTiming(activeWidth, timing);
    if (isScrollable) scroller.current?.scrollTo({ x: Math.max(0, activeX - (barWidth - activeWidth) / 2) });
  }, [activeX, activeWidth, barWidth, isScrollable, underlineX, underlineWidth]);
  const placed = useAnimatedStyle(
    () => ({ width: underlineWidth.value, transform: [{ translateX: underlineX.value }] }),
    [],
  );

  return (
    <ScrollView
      ref={scroller}
      horizontal
      role="tablist"
      scrollEnabled={isScrollable}
      showsHorizontalScrollIndicator={false}
      onLayout={onLayout}
      style={[{ flexGrow: 0, flexShrink: 0 }, style]}
      contentContainerStyle={CONTENT}
      testID={testID}
    >
      {tabs.map(({ key, label, isDisabled }, index) => (
        <Tab
          key={key}
          label={label}
          isActive={index === activeIndex}
          isDisabled={isDisabled}
          onPress={() => onTabPress(index)}
          onLayout={(event) => measure(key, event)}
          testID={testID && `${testID}-tab-${index}`}
        />
      ))}
      <Animated.View
        testID={testID && `${testID}-underline`}
        style={[UNDERLINE, { backgroundColor: colors['primary-default'] }, placed]}
      />
    </ScrollView>
  );
}

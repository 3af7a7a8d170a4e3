import { AnimationDuration, layout, TICK_WIDTH, useThemeColors } from '@nembra/design-system';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useComponentSize } from '../../../hooks/useComponentSize';
import { Tab } from '../Tab';

export type TabItem = { key: string; label: string; count?: number; isDisabled?: boolean; testID?: string };

export type TabsBarProps = {
  tabs: TabItem[];
  /** If no tab has this index, none is marked as active. */
  activeIndex: number;
  onTabPress: (index: number) => void;
  /** Shown at the end of the bar, such as a sort button. */
  endAccessory?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

const GAP = 24;
const CONTENT = { gap: GAP, paddingHorizontal: layout.gutter };
const HAIRLINE = { position: 'absolute', left: layout.gutter, right: layout.gutter, bottom: 0, height: 1 } as const;
const GRADUATION = { position: 'absolute', left: 0, bottom: 0, width: TICK_WIDTH, height: 9, borderRadius: 1 } as const;

/** A full-width bar with the labels of a page's tabs. A mark on the line below shows the active one. */
export function TabsBar({ tabs, activeIndex, onTabPress, endAccessory, style, testID }: TabsBarProps) {
  const colors = useThemeColors();
  const scroller = useRef<ScrollView>(null);
  const { size: bar, onLayout } = useComponentSize();
  // Store only the widths: a browser reports no layout event for a label that has only moved.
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

  const markX = useSharedValue(0);
  const isPlaced = useRef(false);
  useEffect(() => {
    if (activeWidth === 0) {
      isPlaced.current = false;
      return;
    }
    const timing = { duration: isPlaced.current ? AnimationDuration.Fast : 0 };
    isPlaced.current = true;
    markX.value = withTiming(activeX + (activeWidth - TICK_WIDTH) / 2, timing);
    if (isScrollable) scroller.current?.scrollTo({ x: Math.max(0, activeX - (barWidth - activeWidth) / 2) });
  }, [activeX, activeWidth, barWidth, isScrollable, markX]);
  const placed = useAnimatedStyle(() => ({ transform: [{ translateX: markX.value }] }), []);

  return (
    <View style={[{ flexDirection: 'row', alignItems: 'center' }, style]}>
      <View style={[HAIRLINE, { backgroundColor: colors['border-muted'] }]} />
      <ScrollView
        ref={scroller}
        horizontal
        role="tablist"
        scrollEnabled={isScrollable}
        showsHorizontalScrollIndicator={false}
        onLayout={onLayout}
        style={{ flex: 1 }}
        contentContainerStyle={CONTENT}
        testID={testID}
      >
        {tabs.map(({ key, label, count, isDisabled, testID: ownTestID }, index) => (
          <Tab
            key={key}
            label={label}
            count={count}
            isActive={index === activeIndex}
            isDisabled={isDisabled}
            onPress={() => onTabPress(index)}
            onLayout={(event) => measure(key, event)}
            testID={ownTestID ?? (testID && `${testID}-tab-${index}`)}
          />
        ))}
        <Animated.View
          testID={testID && `${testID}-underline`}
          style={[GRADUATION, { backgroundColor: colors['primary-default'], opacity: activeWidth > 0 ? 1 : 0 }, placed]}
        />
      </ScrollView>
      {endAccessory ? (
        <View style={{ marginLeft: 16, marginRight: layout.gutter, marginBottom: 8 }}>{endAccessory}</View>
      ) : null}
    </View>
  );
}

import { useTailwind } from '@nembra/design-system';
import { type ReactElement, useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { type ChipLayout, calculateChipScrollX } from './chipScroll';

type Props<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  selectedKey: string | undefined;
  renderItem: (item: Item) => ReactElement;
  testID: string;
};

/** A row that scrolls sideways and keeps what is selected in sight. */
export function ChipScroller<Item>({ items, keyOf, selectedKey, renderItem, testID }: Props<Item>) {
  const tw = useTailwind();
  const scroller = useRef<ScrollView>(null);
  const layouts = useRef(new Map<number, ChipLayout>());
  const viewport = useRef(0);
  const selectedIndex = items.findIndex((item) => keyOf(item) === selectedKey);

  const showSelected = (isAnimated: boolean) => {
    const x = calculateChipScrollX({
      selectedIndex,
      chipCount: items.length,
      chipLayouts: layouts.current,
      viewportWidth: viewport.current,
    });
    if (x !== null) scroller.current?.scrollTo({ x, animated: isAnimated });
  };
  const showLatest = useEffectEvent(() => showSelected(true));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice, or another place of it, is the reason
  useEffect(() => showLatest(), [selectedIndex, items.length]);

  return (
    <ScrollView
      ref={scroller}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        viewport.current = nativeEvent.layout.width;
      }}
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 py-2')}
      testID={testID}
    >
      {items.map((item, index) => (
        <View
          key={keyOf(item)}
          onLayout={({ nativeEvent }) => {
            layouts.current.set(index, nativeEvent.layout);
            // Before this its place was not known.
            if (Math.abs(index - selectedIndex) <= 1) showSelected(false);
          }}
        >
          {renderItem(item)}
        </View>
      ))}
    </ScrollView>
  );
}

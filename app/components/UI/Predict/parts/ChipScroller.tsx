import { useTailwind } from '@nembra/design-system';
import { type ReactElement, useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { type ChipLayout, calculateChipScrollX } from './chipScroll';

const GAP = 8;
const PADDING = 24;

type Props<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  selectedKey: string | undefined;
  renderItem: (item: Item) => ReactElement;
  testID: string;
};

/** A horizontal list that keeps the selected item visible. */
export function ChipScroller<Item>({ items, keyOf, selectedKey, renderItem, testID }: Props<Item>) {
  const tw = useTailwind();
  const scroller = useRef<ScrollView>(null);
  const widths = useRef(new Map<string, number>());
  const viewport = useRef(0);
  const selectedIndex = items.findIndex((item) => keyOf(item) === selectedKey);

  const showSelected = (isAnimated: boolean) => {
    const x = calculateChipScrollX({
      selectedIndex,
      chipCount: items.length,
      chipLayouts: layOut(items.map((item) => widths.current.get(keyOf(item)))),
      viewportWidth: viewport.current,
    });
    if (x !== null) scroller.current?.scrollTo({ x, animated: isAnimated });
  };
  const showLatest = useEffectEvent(() => showSelected(true));
  // biome-ignore lint/correctness/useExhaustiveDependencies: it scrolls when the choice or its position changes
  useEffect(() => showLatest(), [selectedIndex, items.length]);

  return (
    <ScrollView
      ref={scroller}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        const { width } = nativeEvent.layout;
        if (width === viewport.current) return;
        // This event arrives after the chips have been measured.
        viewport.current = width;
        showSelected(false);
      }}
      style={tw('grow-0')}
      contentContainerStyle={[tw('py-2'), { gap: GAP, paddingHorizontal: PADDING }]}
      testID={testID}
    >
      {items.map((item, index) => (
        <View
          key={keyOf(item)}
          onLayout={({ nativeEvent }) => {
            widths.current.set(keyOf(item), nativeEvent.layout.width);
            // Until now the position of the selected chip was unknown.
            if (index <= selectedIndex + 1) showSelected(false);
          }}
        >
          {renderItem(item)}
        </View>
      ))}
    </ScrollView>
  );
}

/**
 * Computes the positions of the chips from their widths, up to the first unknown one. A chip that only moves triggers
 * no layout event.
 */
function layOut(widths: readonly (number | undefined)[]): Map<number, ChipLayout> {
  const places = new Map<number, ChipLayout>();
  let x = PADDING;
  for (const [index, width] of widths.entries()) {
    if (width === undefined) break;
    places.set(index, { x, width });
    x += width + GAP;
  }
  return places;
}

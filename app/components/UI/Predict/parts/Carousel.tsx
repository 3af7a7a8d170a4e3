/*
 * Lays out cards of equal width in a horizontal list that snaps from one to the next, and marks
 * the current one below with dots. The card width plus the gap is the unit for both snapping and
 * finding the active card, so the two must stay in step. Scroll events update the index, which is
 * the only state.
 */
import { layout, useTailwind } from '@nembra/design-system';
import { type ReactElement, useState } from 'react';
import { FlatList, useWindowDimensions, View } from 'react-native';
import { PaginationDots } from './PaginationDots';

const GAP = 12;
/** How much of the next card is visible, as a hint that there are more. */
const NEXT_SHOWN = 12;

type Props<Item> = {
  data: readonly Item[];
  renderItem: (item: Item, index: number) => ReactElement;
  keyExtractor: (item: Item, index: number) => string;
  minHeight: number;
  testID: string;
  dotsTestID: string;
};

/** Cards in a row that fills the width of the screen, with a dot for each. */
export function Carousel<Item>({ data, renderItem, keyExtractor, minHeight, testID, dotsTestID }: Props<Item>) {
  const tw = useTailwind();
  // With a gutter of 24 and a window of 390, no wider than phoneWidth, a card is 390 - 48 - 12 =
  // 330 wide.
  const width = Math.min(useWindowDimensions().width, layout.phoneWidth) - 2 * layout.gutter - NEXT_SHOWN;
  // Can point past the end after data shrinks, so it is clamped where the dots are drawn.
  const [activeIndex, setActiveIndex] = useState(0);
  return (
    <View>
      <FlatList
        horizontal
        data={data}
        keyExtractor={keyExtractor}
        renderItem={({ item, index }) => (
          <View style={{ width, minHeight, marginRight: index === data.length - 1 ? 0 : GAP }}>
            {renderItem(item, index)}
          </View>
        )}
        initialNumToRender={2}
        windowSize={3}
        snapToInterval={width + GAP}
        decelerationRate="fast"
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
          // In a window wider than phoneWidth, the last card may never reach the left edge, and
          // rounding alone would stop at an earlier dot. The tolerance of 1 absorbs fractional
          // sizes.
          const isAtEnd = contentOffset.x + layoutMeasurement.width >= contentSize.width - 1;
          // With cards of 330, a step is 342, so an offset of 200 gives 0.58 and selects index 1.
          setActiveIndex(isAtEnd ? data.length - 1 : Math.round(contentOffset.x / (width + GAP)));
        }}
        style={tw('-mx-6')}
        contentContainerStyle={tw('px-6')}
        testID={testID}
      />
      <PaginationDots count={data.length} activeIndex={Math.min(activeIndex, data.length - 1)} testID={dotsTestID} />
    </View>
  );
}

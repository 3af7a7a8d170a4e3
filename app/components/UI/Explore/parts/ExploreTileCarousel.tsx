/*
 * Shows tiles in a horizontal row, with placeholders during the first load and an optional button
 * at the end. Given a `pageWidth`, the row also snaps from tile to tile and tracks the scroll
 * position, which drives a page indicator below. Without it, only the row is returned.
 */
import { FontWeight, Icon, IconColor, Text, Touchable, useTailwind } from '@nembra/design-system';
import { type ComponentType, type ReactElement, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PageIndicator } from './PageIndicator';

type Props<Item> = {
  data: readonly Item[];
  isLoading: boolean;
  renderItem: (item: Item, index: number) => ReactElement;
  keyExtractor: (item: Item) => string;
  Skeleton: ComponentType;
  /** Opens the full list, from a button after the last tile. */
  onViewMore?: () => void;
  /** Width of large tiles, shown one at a time, with a page indicator below. */
  pageWidth?: number;
  testID?: string;
  viewMoreTestID?: string;
};

/**
 * Serves as keys for three placeholders; the words aren't displayed.
 */
const PLACES = ['one', 'two', 'three'];
/**
 * Must equal the `gap-3` between the tiles, or the snap points drift away from them.
 */
const GAP = 12;

/** Tiles in a row that scrolls sideways, across the full width of the screen. */
export function ExploreTileCarousel<Item>({
  data,
  isLoading,
  renderItem,
  keyExtractor,
  Skeleton,
  onViewMore,
  pageWidth,
  testID,
  viewMoreTestID,
}: Props<Item>) {
  const tw = useTailwind();
  const [activeIndex, setActiveIndex] = useState(0);
  // One page is a tile plus its gap: a width of 300 gives 312. An undefined or zero width stays
  // falsy and turns paging off.
  const step = pageWidth && pageWidth + GAP;
  // Placeholders appear only while there is no data at all, so a reload keeps the present tiles.
  // The final button waits with them.
  const isWaiting = isLoading && data.length === 0;
  const tiles = (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      testID={testID}
      {...(step && {
        snapToInterval: step,
        decelerationRate: 'fast',
        scrollEventThrottle: 32,
        // Rounding selects the nearest tile: at an offset of 500 with a step of 312, 1.6 becomes
        // page 2, the third tile.
        onScroll: ({ nativeEvent }) => setActiveIndex(Math.round(nativeEvent.contentOffset.x / step)),
      })}
      style={tw('-mx-6')}
      contentContainerStyle={tw('gap-3 px-6 py-2')}
    >
      {isWaiting ? PLACES.map((place) => <Skeleton key={place} />) : null}
      {data.map((item, index) => (
        <View key={keyExtractor(item)}>{renderItem(item, index)}</View>
      ))}
      {onViewMore && !isWaiting ? (
        <Touchable
          onPress={onViewMore}
          style={tw('w-28 flex-1 items-center justify-center gap-2 rounded-2xl bg-muted p-4')}
          pressedStyle={tw('bg-background-muted-pressed')}
          testID={viewMoreTestID}
        >
          <Icon name="Arrow2Right" color={IconColor.IconAlternative} />
          <Text fontWeight={FontWeight.Medium}>{strings('trending.view_all')}</Text>
        </Touchable>
      ) : null}
    </ScrollView>
  );
  if (!step) return tiles;
  // The index is capped because the row can scroll on to the final button, and because the data
  // can shrink. With 3 tiles, a position of 3 still marks the last dot, 2. Without data the result
  // is -1, but the indicator then renders nothing.
  return (
    <View style={tw('gap-2')}>
      {tiles}
      <PageIndicator count={data.length} activeIndex={Math.min(activeIndex, data.length - 1)} />
    </View>
  );
}

/*
 * Provides the horizontal pill row used on the perps home and the wallet home, the two kinds of
 * pill and the loading skeleton. The row is generic: the caller supplies the data, the keys and
 * the rendering of an item, so it knows nothing about markets. A market pill reads its change from
 * the live hook, while a category pill is purely static.
 */
import {
  FontWeight,
  Icon,
  type IconName,
  Skeleton,
  Text,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, type PerpsMarketData } from '@nembra/perps-controller';
import { type ComponentType, memo, type ReactElement } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { colorOfChange, useMarketFigures } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';

type PillScrollListProps<Item> = {
  data: readonly Item[];
  /**
   * Has an effect just while the data is empty, so a reload keeps the pills already on screen.
   */
  isLoading: boolean;
  renderItem: (item: Item, index: number) => ReactElement;
  /**
   * Must be unique within the row, as it becomes the React key of the wrapper around each item.
   */
  keyExtractor: (item: Item) => string;
  Skeleton: ComponentType;
  listTestId?: string;
  style?: StyleProp<ViewStyle>;
};

/** A row of pills that scrolls across the whole width of the screen. */
export function PillScrollList<Item>({
  data,
  isLoading,
  renderItem,
  keyExtractor,
  Skeleton: Placeholder,
  listTestId,
  style,
}: PillScrollListProps<Item>) {
  const tw = useTailwind();
  if (isLoading && data.length === 0) return <Placeholder />;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      testID={listTestId}
      style={[tw('-mx-6'), style]}
      contentContainerStyle={tw('gap-2 px-6 py-2')}
    >
      {data.map((item, index) => (
        <View key={keyExtractor(item)}>{renderItem(item, index)}</View>
      ))}
    </ScrollView>
  );
}

/**
 * Shared by both kinds of pill so that they match in height. The minimum of 11 units is 44 points,
 * the height of the skeleton boxes too.
 */
const PILL = 'min-h-11 flex-row items-center gap-2 rounded-xl bg-muted px-3';

/** A market's symbol with its change of the day. */
export const PerpsPillItem = memo(function PerpsPillItem({
  item: { market },
  onNavigateToMarketDetails,
}: {
  /**
   * memo compares props by reference. A new wrapper object counts as a change even if it holds the
   * same market, so reuse the wrapper to skip renders.
   */
  item: { market: PerpsMarketData };
  onNavigateToMarketDetails: (market: PerpsMarketData) => void;
}) {
  const tw = useTailwind();
  // Called without a throttle, so the update rate is the hook's default.
  const { change, isOld } = useMarketFigures(market);
  return (
    <Touchable
      onPress={() => onNavigateToMarketDetails(market)}
      style={tw(PILL)}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={`perps-pill-${market.symbol}`}
    >
      <PerpsAssetLogo symbol={market.symbol} size={24} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
        {getPerpsDisplaySymbol(market.symbol)}
      </Text>
      <Text variant={TextVariant.BodySm} color={isOld ? 'text-alternative' : colorOfChange(change)}>
        {change}
      </Text>
    </Touchable>
  );
});

/** A link to the markets of one category. */
export function ExplorePill({
  label,
  iconName,
  onPress,
  testID,
}: {
  label: string;
  iconName: IconName;
  onPress: () => void;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <Touchable onPress={onPress} style={tw(PILL)} pressedStyle={tw('bg-background-muted-pressed')} testID={testID}>
      <Icon name={iconName} />
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
        {label}
      </Text>
    </Touchable>
  );
}

/**
 * Fixed keys for the placeholder boxes; their number sets how many are drawn.
 */
const PLACES = ['one', 'two', 'three'];

export function SectionPillsSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row gap-2 py-2')}>
      {PLACES.map((place) => (
        <Skeleton key={place} width={112} height={44} twClassName="rounded-xl" />
      ))}
    </View>
  );
}

/**
 * The same component under a second name, so a change to the skeleton affects the users of both
 * names.
 */
export { SectionPillsSkeleton as CryptoMoversSkeleton };

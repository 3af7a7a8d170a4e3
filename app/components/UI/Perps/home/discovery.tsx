/*
 * Holds the sections of the perps home for finding markets: category links, top movers, a short
 * list per category and recent listings, along with the pure functions that pick the movers and
 * the new listings. The sections get their markets from the parent and report presses through
 * callbacks, so they neither fetch nor navigate themselves. Prices inside pills and tiles come
 * from a live hook per market, which is why the horizontal lists are kept short.
 */
import {
  FilterButton,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, type PerpsMarketData } from '@nembra/perps-controller';
import { useMemo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { type CategoryEntry, formatTimeSinceListing, isRecentlyListed } from '../markets/marketRules';
import { PerpsMarketRow } from '../markets/PerpsMarketRow';
import { colorOfChange, useMarketFigures } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsHomeSectionFrame } from './PerpsHomeSection';
import { getCategoryIconName } from './percentChange';
import { ExplorePill, PerpsPillItem, PillScrollList, SectionPillsSkeleton } from './pills';

type OpenMarket = (market: PerpsMarketData) => void;

/**
 * Applies to one direction at a time, so a caller that joins gainers and losers can get up to 16
 * markets.
 */
const MOVERS = 8;
const SHOWN_OF_CATEGORY = 3;
/** Limited, as each market in the row subscribes to a live price. */
const MOST_ADDED = 12;

/** Links to the markets of each category. */
export function PerpsProductsSection({
  categories,
  onOpen,
}: {
  categories: readonly CategoryEntry[];
  onOpen: (id: CategoryEntry['id']) => void;
}) {
  return (
    <PerpsHomeSectionFrame title={strings('perps.home.products')}>
      <PillScrollList
        data={categories}
        isLoading={false}
        Skeleton={SectionPillsSkeleton}
        keyExtractor={({ id }) => id}
        listTestId="perps-products"
        renderItem={({ id, label }) => (
          <ExplorePill
            label={label}
            iconName={getCategoryIconName(id)}
            onPress={() => onOpen(id)}
            testID={`perps-product-${id}`}
          />
        )}
      />
    </PerpsHomeSectionFrame>
  );
}

/**
 * The change arrives as formatted text. "1,234.5%" loses its comma and parses to 1234.5, as
 * parseFloat stops at the percent sign. Text that does not start with a number gives NaN, which
 * becomes 0 and keeps the market out of both directions.
 */
const changeOf = ({ change24hPercent }: PerpsMarketData) =>
  Number.parseFloat(change24hPercent.replaceAll(',', '')) || 0;

/** The markets with the largest rise or fall in 24 hours, largest first. */
export function getTopMovers(markets: readonly PerpsMarketData[], direction: 'gainers' | 'losers'): PerpsMarketData[] {
  // Multiplying by the sign lets one filter and one comparison serve both directions. For losers,
  // changes of -2, 3 and -5 become 2, -3 and 5, so 3 is dropped and -5 comes before -2.
  const sign = direction === 'gainers' ? 1 : -1;
  // The filter makes a new array, so the sort does not reorder the caller's list. A change of
  // exactly 0 fails the strict comparison and appears in neither direction.
  return markets
    .filter((market) => changeOf(market) * sign > 0)
    .sort((one, other) => sign * (changeOf(other) - changeOf(one)))
    .slice(0, MOVERS);
}

export function PerpsTopMovers({ markets, onOpen }: { markets: readonly PerpsMarketData[]; onOpen: OpenMarket }) {
  const tw = useTailwind();
  const [direction, setDirection] = useState<'gainers' | 'losers'>('gainers');
  // Ranked again when the market list or the direction changes. The order rests on the figures in
  // that list, not on the live ones shown in the pills.
  const movers = useMemo(() => getTopMovers(markets, direction), [markets, direction]);
  // A plain function called during render, not a component, so the buttons keep their identity
  // when the direction changes.
  const choice = (id: 'gainers' | 'losers', label: string) => (
    <FilterButton
      size="sm"
      variant="bare"
      isSelected={direction === id}
      onPress={() => setDirection(id)}
      testID={`perps-top-movers-${id}`}
    >
      {label}
    </FilterButton>
  );
  // The loading flag below is fixed to false: with no movers the row is empty and shows no
  // skeleton, while the two buttons stay usable.
  return (
    <PerpsHomeSectionFrame title={strings('perps.home.top_movers')}>
      <View style={tw('flex-row gap-2 pb-1')}>
        {choice('gainers', strings('perps.home.gainers'))}
        {choice('losers', strings('perps.home.losers'))}
      </View>
      <PillScrollList
        data={movers}
        isLoading={false}
        Skeleton={SectionPillsSkeleton}
        keyExtractor={({ symbol }) => symbol}
        listTestId="perps-top-movers"
        renderItem={(market) => <PerpsPillItem item={{ market }} onNavigateToMarketDetails={onOpen} />}
      />
    </PerpsHomeSectionFrame>
  );
}

/** The most traded markets of one category. */
export function PerpsMarketCategorySection({
  title,
  markets,
  onOpen,
  onSeeAll,
}: {
  title: string;
  /**
   * Must arrive filtered to the category and sorted, as the section just takes the first three.
   */
  markets: readonly PerpsMarketData[];
  onOpen: OpenMarket;
  onSeeAll: () => void;
}) {
  return (
    <PerpsHomeSectionFrame title={title} action={{ label: strings('perps.home.see_all'), onPress: onSeeAll }}>
      {markets.slice(0, SHOWN_OF_CATEGORY).map((market) => (
        <PerpsMarketRow key={market.symbol} market={market} onPress={onOpen} />
      ))}
    </PerpsHomeSectionFrame>
  );
}

/** Markets listed in the last 30 days, newest first. */
export const getRecentlyAdded = (markets: readonly PerpsMarketData[], now: number): PerpsMarketData[] =>
  markets
    .filter(({ listedAt }) => isRecentlyListed(listedAt, now))
    .sort((one, other) => (other.listedAt ?? 0) - (one.listedAt ?? 0))
    .slice(0, MOST_ADDED);

export function PerpsRecentlyAddedSection({
  markets,
  onOpen,
}: {
  /**
   * Shown without a further limit or sort. Both are applied by getRecentlyAdded, so pass its
   * result here and not the full market list.
   */
  markets: readonly PerpsMarketData[];
  onOpen: OpenMarket;
}) {
  const tw = useTailwind();
  // The negative margin widens the scroll area by the same amount that the content is padded. The
  // first tile stays aligned with the title while the others can scroll out to the edge.
  return (
    <PerpsHomeSectionFrame title={strings('perps.home.recently_added')}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('-mx-6')}
        contentContainerStyle={tw('gap-3 px-6 py-2')}
      >
        {markets.map((market) => (
          <RecentlyAddedTile key={market.symbol} market={market} onOpen={onOpen} />
        ))}
      </ScrollView>
    </PerpsHomeSectionFrame>
  );
}

/**
 * A component of its own because the live figures come from a hook, which cannot be called inside
 * the loop over the markets.
 */
function RecentlyAddedTile({ market, onOpen }: { market: PerpsMarketData; onOpen: OpenMarket }) {
  const tw = useTailwind();
  // Old figures stay visible but lose the colour for rise or fall, so a stale change does not look
  // current.
  const { price, change, isOld } = useMarketFigures(market);
  return (
    <Touchable
      onPress={() => onOpen(market)}
      style={tw('w-40 gap-2 rounded-xl border border-muted p-4')}
      pressedStyle={tw('bg-muted')}
      testID={`perps-recently-added-${market.symbol}`}
    >
      <View style={tw('flex-row items-center gap-2')}>
        <PerpsAssetLogo symbol={market.symbol} size={32} />
        <Text numberOfLines={1} fontWeight="medium" style={{ flexShrink: 1 }}>
          {market.name || getPerpsDisplaySymbol(market.symbol)}
        </Text>
      </View>
      <Text variant={TextVariant.BodySm} numberOfLines={1}>
        {price}{' '}
        <Text variant={TextVariant.BodySm} color={isOld ? TextColor.TextAlternative : colorOfChange(change)}>
          {change}
        </Text>
      </Text>
      {market.listedAt === undefined ? null : (
        <View style={tw('flex-row items-center gap-1')}>
          <Icon name="Clock" size={IconSize.Xs} color="icon-alternative" />
          <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
            {formatTimeSinceListing(market.listedAt)}
          </Text>
        </View>
      )}
    </Touchable>
  );
}

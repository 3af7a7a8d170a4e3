import { FilterButton, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { applyMarketFilters, type PerpsMarketCategory, type PerpsMarketData } from '@nembra/perps-controller';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { getCategoryLabel } from '~/components/UI/Perps';
import { type RefreshSignal, trackExploreInteracted } from '~/components/UI/Trending';
import { strings, type TextKey } from '~/locales/i18n';
import { ExploreSectionHeader } from '../parts/ExploreSectionHeader';
import { useIsEmptySection } from '../parts/ExploreSectionList';
import { PerpsRowItem } from './PerpsRowItem';
import { PERPS_FEED_CATEGORIES, usePerpsFeed } from './usePerpsFeed';

export type PerpsCategoryTab = { key: PerpsMarketCategory; name: string; items: readonly PerpsMarketData[] };

const MOST_ROWS = 3;

type BlockProps = {
  refresh?: RefreshSignal;
  onViewAll: (category: PerpsMarketCategory, sortOptionId: string) => void;
};

type Names = {
  titleKey: TextKey;
  tabName: string;
  sectionName: string;
  headerTestID: string;
  idPrefix: string;
  testIdPrefix: string;
  listTestId: string;
};

const MACRO: Names = {
  titleKey: 'trending.macro_stocks_commodity_perps',
  tabName: 'Macro',
  sectionName: 'perps_stocks_commodities',
  headerTestID: 'section-header-view-all-macro_stocks_commodity_perps',
  idPrefix: 'macro_stocks_commodity_perps',
  testIdPrefix: 'macro-stocks-commodity-pills',
  listTestId: 'macro-stocks-commodity-perps-list',
};
const RWA: Names = {
  titleKey: 'trending.rwa_perps_section',
  tabName: 'RWAs',
  sectionName: 'perps_markets',
  headerTestID: 'section-header-view-all-rwa_perps',
  idPrefix: 'rwa_perps',
  testIdPrefix: 'rwa-perps-pills',
  listTestId: 'rwa-perps-pill-toggled-list',
};

export const MacroPerpsBlock = (props: BlockProps) => <CategoryFeed variant="macro" names={MACRO} {...props} />;
export const RwaPerpsBlock = (props: BlockProps) => <CategoryFeed variant="rwa" names={RWA} {...props} />;

function CategoryFeed({
  variant,
  names: { titleKey, ...names },
  refresh,
  onViewAll,
}: BlockProps & { variant: 'macro' | 'rwa'; names: Names }) {
  const { data, isLoading, defaultSortOptionId } = usePerpsFeed({ variant, refresh });
  const isEmpty = !isLoading && data.length === 0;
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  const markets = data.map(({ market }) => market);
  const tabs = PERPS_FEED_CATEGORIES[variant].map((key) => ({
    key,
    name: getCategoryLabel(key),
    items: applyMarketFilters(markets, { categories: [key], limit: MOST_ROWS }),
  }));
  return (
    <PerpsCategoryBlock
      {...names}
      title={strings(titleKey)}
      tabs={tabs}
      isLoading={isLoading}
      defaultPillKey={tabs[0]?.key}
      onViewAll={onViewAll}
      sortOptionId={defaultSortOptionId}
    />
  );
}

type CategoryBlockProps = Omit<Names, 'titleKey'> & {
  title: string;
  tabs: readonly PerpsCategoryTab[];
  isLoading: boolean;
  defaultPillKey?: PerpsMarketCategory;
  onViewAll: BlockProps['onViewAll'];
  sortOptionId: string;
};

/** Markets by category: a pill for each category, and the most traded markets of the chosen one. */
export function PerpsCategoryBlock({
  title,
  tabs,
  isLoading,
  defaultPillKey,
  onViewAll,
  sortOptionId,
  tabName,
  sectionName,
  headerTestID,
  idPrefix,
  testIdPrefix,
  listTestId,
}: CategoryBlockProps) {
  const tw = useTailwind();
  const [chosen, setChosen] = useState(defaultPillKey);
  const active = tabs.find(({ key }) => key === chosen) ?? tabs[0];
  if (!active) return null;
  return (
    <View>
      <ExploreSectionHeader
        title={title}
        onViewAll={() => onViewAll(active.key, sortOptionId)}
        testID={headerTestID}
        tabName={tabName}
        sectionName={sectionName}
      />
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('-mx-6')}
        contentContainerStyle={tw('gap-2 px-6 py-2')}
      >
        {tabs.map(({ key, name }) => (
          <FilterButton
            key={key}
            isSelected={key === active.key}
            onPress={() => setChosen(key)}
            testID={`${testIdPrefix}-${key}`}
          >
            {name}
          </FilterButton>
        ))}
      </ScrollView>
      <View testID={listTestId}>
        {isLoading ? <Skeleton height={72 * MOST_ROWS} /> : null}
        {active.items.map((market, position) => (
          <PerpsRowItem
            key={`${idPrefix}-${market.symbol}`}
            market={market}
            sourceSection={sectionName}
            onCardPress={() =>
              trackExploreInteracted({
                interaction_type: 'section_item_tapped',
                tab_name: tabName,
                section_name: sectionName,
                asset_type: 'perp',
                position,
                item_clicked: market.symbol,
              })
            }
          />
        ))}
        {!isLoading && active.items.length === 0 ? (
          <Text color={TextColor.TextAlternative} style={tw('py-6')}>
            {strings('trending.nothing_there')}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

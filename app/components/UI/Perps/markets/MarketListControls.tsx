import {
  type BottomSheetRef,
  ButtonIcon,
  FilterButton,
  Icon,
  IconSize,
  ListItem,
  useTailwind,
} from '@nembra/design-system';
import { MARKET_SORTING_CONFIG, type PerpsMarketTypeFilter } from '@nembra/perps-controller';
import { useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { PerpsMarketListViewSelectorsIDs as ids } from '../testIds';
import type { useMarketListState } from './useMarketListState';

type ListState = ReturnType<typeof useMarketListState>;

const { SortFields } = MARKET_SORTING_CONFIG;
const SORT_LABELS = {
  [SortFields.Volume]: 'perps.market_list.sort.volume',
  [SortFields.PriceChange]: 'perps.market_list.sort.price_change',
  [SortFields.FundingRate]: 'perps.market_list.sort.funding_rate',
  [SortFields.OpenInterest]: 'perps.market_list.sort.open_interest',
} as const;
type SortField = keyof typeof SORT_LABELS;

const labelOf = (optionId: string) =>
  strings(SORT_LABELS[Object.hasOwn(SORT_LABELS, optionId) ? (optionId as SortField) : SortFields.Volume]);

/** Filters for the watchlist and for each category. */
export function PerpsListFilterRow({ list }: { list: ListState }) {
  const tw = useTailwind();
  const { categories, filterKey, setFilterKey, isWatchlistOnly, setWatchlistOnly } = list;
  const toggle = (id: PerpsMarketTypeFilter) => setFilterKey(filterKey === id ? 'all' : id);
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 py-1')}
    >
      <FilterButton
        isSelected={isWatchlistOnly}
        onPress={() => setWatchlistOnly(!isWatchlistOnly)}
        accessibilityLabel={strings('perps.watchlist.title')}
        testID={ids.WATCHLIST_CHIP}
      >
        <Icon name="StarFilled" size={IconSize.Sm} color={isWatchlistOnly ? 'primary-inverse' : 'icon-default'} />
      </FilterButton>
      {categories.map(({ id, label }) => (
        <FilterButton
          key={id}
          isSelected={filterKey === id}
          onPress={() => toggle(id)}
          testID={`${ids.CATEGORY_CHIP}${id}`}
        >
          {label}
        </FilterButton>
      ))}
    </ScrollView>
  );
}

/** The sort order of the list and its direction. */
export function PerpsSortRow({ list: { order, changeOrder }, onChoose }: { list: ListState; onChoose: () => void }) {
  const tw = useTailwind();
  const isFalling = order.direction === 'desc';
  return (
    <View style={tw('flex-row items-center justify-between px-6 py-1')}>
      <FilterButton
        size="sm"
        variant="bare"
        twClassName="-ml-3"
        endAccessory={<Icon name="ArrowDown" size={IconSize.Sm} />}
        accessibilityLabel={strings('perps.market_list.sorted_by', { order: labelOf(order.optionId) })}
        onPress={onChoose}
        testID={ids.SORT_BUTTON}
      >
        {labelOf(order.optionId)}
      </FilterButton>
      <ButtonIcon
        iconName={isFalling ? 'Arrow2Down' : 'Arrow2Up'}
        accessibilityLabel={strings(isFalling ? 'perps.market_list.highest_first' : 'perps.market_list.lowest_first')}
        onPress={() => changeOrder(order.optionId, isFalling ? 'asc' : 'desc')}
        twClassName="-mr-2"
        testID={ids.DIRECTION_BUTTON}
      />
    </View>
  );
}

export function SortSheet({ list: { order, changeOrder }, onClose }: { list: ListState; onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('perps.market_list.sort.title')} onClose={onClose}>
      {Object.values(SortFields).map((field) => (
        <ListItem
          key={field}
          variant="one-line"
          title={labelOf(field)}
          isSelected={order.optionId === field}
          onPress={() => {
            changeOrder(field, order.direction);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={`${ids.SORT_OPTION}${field}`}
        />
      ))}
    </TitledSheet>
  );
}

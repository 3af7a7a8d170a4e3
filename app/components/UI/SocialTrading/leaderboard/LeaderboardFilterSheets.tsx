/*
 * Draws the leaderboard's filter buttons and the sheet that belongs to the pressed one. Both parts
 * must get the same `control` object, because it is their only connection: a button stores the
 * name of its filter with `setOpen`, and the sheet of that name is then rendered. A chosen option
 * goes back through `change`, and closing clears the name.
 */
import { useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import {
  getSortFilterOptionTestId,
  getTimeframeFilterOptionTestId,
  getTypeFilterOptionTestId,
  SortFilterSelectorsIDs,
  TimeframeFilterSelectorsIDs,
  TopTradersViewSelectorsIDs,
  TypeFilterSelectorsIDs,
} from '../testIds';
import { FilterOptionSheet, FilterSelector } from './FilterSelector';
import {
  LEADERBOARD_SORT_LABEL_KEY,
  LEADERBOARD_SORT_OPTIONS,
  TIMEFRAME_LABEL_KEY,
  TIMEFRAME_OPTIONS,
  TYPE_FILTER_LABEL_KEY,
  TYPE_FILTER_OPTIONS,
  type TypeFilter,
} from './filters';
import type { useLeaderboardFilters } from './useLeaderboardFilters';

/**
 * Derived from the hook's return type, so a change to the hook shows up here as a type error and
 * not at run time.
 */
type Props = { control: ReturnType<typeof useLeaderboardFilters> };

/**
 * Title, options and labels are kept together and spread into both the button and its sheet, so
 * the two can't show different texts. `as const` keeps the title a literal type instead of
 * widening it to `string`.
 */
const TYPE = {
  title: 'social_leaderboard.type_filter.title',
  options: TYPE_FILTER_OPTIONS,
  labels: TYPE_FILTER_LABEL_KEY,
} as const;
const TIMEFRAME = {
  title: 'social_leaderboard.timeframe_filter.title',
  options: TIMEFRAME_OPTIONS,
  labels: TIMEFRAME_LABEL_KEY,
} as const;
const SORT = {
  title: 'social_leaderboard.sort_filter.title',
  options: LEADERBOARD_SORT_OPTIONS,
  labels: LEADERBOARD_SORT_LABEL_KEY,
} as const;

export function LeaderboardFilterRow({ control: { filters, setOpen } }: Props) {
  const tw = useTailwind();
  // While perps are off, there is no button for the type, and the row starts with the timeframe.
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  // The row scrolls sideways when the buttons don't fit. `grow-0` keeps it as high as its buttons,
  // because a ScrollView otherwise grows into the free space of its parent.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 py-1')}
    >
      {hasPerps ? (
        <FilterSelector
          {...TYPE}
          value={filters.type}
          onOpen={() => setOpen('type')}
          testID={TopTradersViewSelectorsIDs.TYPE_SELECTOR}
          selectorTestID={TypeFilterSelectorsIDs.SELECTOR}
        />
      ) : null}
      <FilterSelector
        {...TIMEFRAME}
        value={filters.timeframe}
        onOpen={() => setOpen('timeframe')}
        testID={TopTradersViewSelectorsIDs.TIMEFRAME_SELECTOR}
        selectorTestID={TimeframeFilterSelectorsIDs.SELECTOR}
      />
      <FilterSelector
        {...SORT}
        value={filters.sort}
        onOpen={() => setOpen('sort')}
        testID={TopTradersViewSelectorsIDs.SORT_SELECTOR}
        selectorTestID={SortFilterSelectorsIDs.SELECTOR}
      />
    </ScrollView>
  );
}

/**
 * `open` holds a single name, so at most one sheet is mounted. Each sheet passes `change` an
 * object with just its own key, for example `{ sort }`, and doesn't repeat the other filters.
 */
export function LeaderboardFilterSheets({ control: { filters, open, setOpen, change } }: Props) {
  // `undefined` matches none of the names below, so the next render returns null and unmounts the
  // sheet.
  const onClose = () => setOpen(undefined);
  if (open === 'type') {
    return <TypeFilterSheet value={filters.type} onChange={(type) => change({ type })} onClose={onClose} />;
  }
  if (open === 'timeframe') {
    return (
      <FilterOptionSheet
        {...TIMEFRAME}
        value={filters.timeframe}
        onChange={(timeframe) => change({ timeframe })}
        onClose={onClose}
        getOptionTestID={getTimeframeFilterOptionTestId}
        testID={TimeframeFilterSelectorsIDs.SHEET}
        backdropTestID={TimeframeFilterSelectorsIDs.BACKDROP}
      />
    );
  }
  if (open !== 'sort') return null;
  return (
    <FilterOptionSheet
      {...SORT}
      value={filters.sort}
      onChange={(sort) => change({ sort })}
      onClose={onClose}
      getOptionTestID={getSortFilterOptionTestId}
      testID={SortFilterSelectorsIDs.SHEET}
      backdropTestID={SortFilterSelectorsIDs.BACKDROP}
    />
  );
}

/**
 * Needs just a value and two callbacks, not the leaderboard's `control`, so a screen that keeps
 * its filter elsewhere can use the sheet too.
 */
type TypeSheetProps = { value: TypeFilter; onChange: (type: TypeFilter) => void; onClose: () => void };

/** Used by the leaderboard and the feed. */
export function TypeFilterSheet(props: TypeSheetProps) {
  // The caller supplies the value and the callbacks; the options, labels and test IDs are fixed
  // here, so the sheet offers the same types wherever it is used.
  return (
    <FilterOptionSheet
      {...TYPE}
      {...props}
      getOptionTestID={getTypeFilterOptionTestId}
      testID={TypeFilterSelectorsIDs.SHEET}
      backdropTestID={TypeFilterSelectorsIDs.BACKDROP}
    />
  );
}

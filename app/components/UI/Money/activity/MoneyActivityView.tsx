import {
  Button,
  FilterButton,
  FontWeight,
  Screen,
  Spinner,
  TabEmptyState,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { RefreshControl, ScrollView, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useRefresh } from '~/hooks/useRefresh';
import { strings, type TextKey } from '~/locales/i18n';
import { MONEY_BUTTON_INTENTS, MONEY_BUTTON_TYPES, SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import { MoneyActivityViewTestIds as ids } from '../testIds';
import { type MoneyActivityEntry, MoneyActivityFilter } from './entries';
import { MoneyActivityLoading } from './MoneyActivityLoading';
import { MoneyActivityRow } from './MoneyActivityRow';
import { toSections } from './sections';
import { useMoneyActivityItems } from './useMoneyActivityItems';

const FILTERS: [filter: MoneyActivityFilter, label: TextKey, testID: string][] = [
  [MoneyActivityFilter.All, 'money.activity.all', ids.FILTER_ALL],
  [MoneyActivityFilter.Deposits, 'money.activity.deposits', ids.FILTER_DEPOSITS],
  [MoneyActivityFilter.Transfers, 'money.activity.transfers', ids.FILTER_TRANSFERS],
  [MoneyActivityFilter.Purchases, 'money.activity.purchases', ids.FILTER_PURCHASES],
];

type Line = { key: string; heading?: { title: string; isPending?: boolean }; entry?: MoneyActivityEntry };

/** The money account's full activity, grouped by day. */
export function MoneyActivityView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const [filter, setFilter] = useState<MoneyActivityFilter>(MoneyActivityFilter.All);
  const activity = useMoneyActivityItems(filter);
  const { buckets, findCardTransaction, isLoading, isLoadingMore, hasFailed, retry, loadMore, refresh } = activity;
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_ACTIVITY });
  const pull = useRefresh(refresh);
  const entries = buckets[filter];
  const lines = useMemo(
    () =>
      toSections(entries).flatMap(({ title, isPending, data }): Line[] => [
        { key: `heading-${title}`, heading: { title, isPending } },
        ...data.map((entry) => ({ key: `${entry.kind}-${entry.id}`, entry })),
      ]),
    [entries],
  );

  const choose = (next: MoneyActivityFilter, label_key: TextKey) => () => {
    trackButtonClicked({ button_type: MONEY_BUTTON_TYPES.TEXT, button_intent: MONEY_BUTTON_INTENTS.FILTER, label_key });
    setFilter(next);
  };

  return (
    <Screen
      title={
        <Text fontWeight={FontWeight.Bold} accessibilityRole="header" testID={ids.TITLE}>
          {strings('money.activity.title')}
        </Text>
      }
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
    >
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={{ flexGrow: 0 }}
        contentContainerStyle={tw('gap-2 px-6 pb-3')}
      >
        {FILTERS.map(([one, label, testID]) => (
          <FilterButton key={one} isSelected={one === filter} onPress={choose(one, label)} testID={testID}>
            {strings(label)}
          </FilterButton>
        ))}
      </ScrollView>
      <RecycledList
        testID={ids.LIST}
        data={lines}
        keyExtractor={({ key }) => key}
        getItemType={({ heading }) => (heading ? 'heading' : 'entry')}
        renderItem={({ item: { heading, entry } }) =>
          entry ? (
            <MoneyActivityRow
              entry={entry}
              enrichment={entry.kind === 'accountsApi' ? findCardTransaction(entry.tx.hash) : undefined}
              screenName={SCREEN_NAMES.MONEY_ACTIVITY}
            />
          ) : (
            <Text
              fontWeight={FontWeight.Medium}
              color={TextColor.TextAlternative}
              accessibilityRole="header"
              twClassName="pb-1 pt-4"
              testID={heading?.isPending ? ids.PENDING_HEADER : ids.DATE_HEADER}
            >
              {heading?.title}
            </Text>
          )
        }
        contentContainerStyle={tw('px-6 pb-8')}
        onEndReached={() => {
          if (!hasFailed) loadMore();
        }}
        refreshControl={<RefreshControl refreshing={pull.isRefreshing} onRefresh={pull.refresh} />}
        ListEmptyComponent={
          isLoading ? (
            <MoneyActivityLoading />
          ) : hasFailed || isLoadingMore ? null : (
            <View style={tw('items-center pt-16')} testID={ids.EMPTY_LIST}>
              <TabEmptyState
                description={strings(
                  filter === MoneyActivityFilter.All ? 'money.activity.empty' : 'money.activity.empty_filtered',
                )}
                descriptionProps={{ testID: ids.EMPTY_LIST_MESSAGE }}
              />
            </View>
          )
        }
        ListFooterComponent={
          isLoadingMore ? (
            <View style={tw('items-center py-4')} testID={ids.LOAD_MORE_SPINNER}>
              <Spinner />
            </View>
          ) : hasFailed ? (
            <View style={tw('items-start gap-3 py-6')} testID={ids.LOAD_ERROR}>
              <Text color={TextColor.TextAlternative}>{strings('money.activity.failed')}</Text>
              <Button variant="secondary" onPress={() => void retry()} testID={ids.RETRY_BUTTON}>
                {strings('money.try_again')}
              </Button>
            </View>
          ) : null
        }
      />
    </Screen>
  );
}

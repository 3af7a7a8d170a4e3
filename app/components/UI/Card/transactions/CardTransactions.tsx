/*
 * Lists the card's payments page by page, with pull-to-refresh and a retry after failures. Its
 * pages come from useCardTransactions, which the details screen also reads, so an opened payment
 * is usually found without another request. What is shown depends first on whether any data has
 * arrived, and only then on the error.
 */
import { Screen, Skeleton, Spinner, TabEmptyState, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { ErrorView } from '~/components/UI/Ramp';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { CardTransactionRow } from './CardTransactionRow';
import { useCardTransactions } from './useCardTransactions';

/** Shows all payments with the card. */
export function CardTransactions() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { transactions, data, error, refetch, hasNextPage, isFetchingNextPage, fetchNextPage } = useCardTransactions();
  // The callback keeps its identity as long as refetch does, so useRefresh is not handed a new
  // function on each render.
  const { isRefreshing, refresh } = useRefresh(useCallback(() => refetch(), [refetch]));
  // Once there is data, a failure appears in the footer and the loaded payments stay visible.
  // Reaching the end requests a page only if one is left, none is on its way and there is no
  // error; otherwise scrolling would keep repeating a failed request. After an error, the footer's
  // button asks for the next page.
  return (
    <Screen title={strings('card.transactions.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      {data ? (
        <RecycledList
          data={transactions}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <CardTransactionRow transaction={item} />}
          contentContainerStyle={tw('px-6 pb-8')}
          onEndReached={() => hasNextPage && !isFetchingNextPage && !error && void fetchNextPage()}
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
          ListEmptyComponent={
            <TabEmptyState twClassName="self-center pt-4" description={strings('card.transactions.empty')} />
          }
          ListFooterComponent={
            isFetchingNextPage ? (
              <View style={tw('py-4')}>
                <Spinner />
              </View>
            ) : error ? (
              <ErrorView
                title={strings('card.transactions.failed')}
                description={getCardProviderErrorMessage(error)}
                ctaOnPress={() => void fetchNextPage()}
              />
            ) : null
          }
        />
      ) : error ? (
        <ErrorView
          title={strings('card.transactions.failed')}
          description={getCardProviderErrorMessage(error)}
          ctaOnPress={() => void refetch()}
        />
      ) : (
        <View style={tw('gap-8 px-6 pt-4')}>
          {[0, 1, 2, 3].map((row) => (
            <Skeleton key={row} height={40} />
          ))}
        </View>
      )}
    </Screen>
  );
}

import { Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { TokenDetailsSource } from '~/util/assets';
import { mapWatchlistTokenToTrendingAsset } from './mapWatchlistTokenToTrendingAsset';
import { useSuggestedWatchlistItemsQuery } from './suggestions';
import { TrendingTokenRowItem } from './TrendingTokenRowItem';
import { WatchlistSearchContentTestIds as ids, WatchlistSearchRowItemTestIds } from './testIds';
import { useSearchedTokens } from './useSearchedTokens';
import { WatchlistStarButton } from './WatchlistStarButton';

/** Searches tokens on the wallet's networks, each with a star button. Suggests some before the user types. */
export function WatchlistSearchView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const [text, setText] = useState('');
  const suggestions = useSuggestedWatchlistItemsQuery();
  const chainIds = Object.keys(useSelector(selectNetworkConfigurationsByCaipChainId));
  const search = useSearchedTokens(text.trim(), chainIds);
  const { data, isLoading, isError, refetch } = text.trim() ? search : suggestions;
  const isReady = useIsListReady(data.length > 0);

  return (
    <Screen
      title={strings('watchlist.search')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
    >
      <View style={tw('px-6 pb-3')} testID={ids.SEARCH_BAR_CONTAINER}>
        <SearchTextField value={text} onChangeText={setText} placeholder={strings('watchlist.search_placeholder')} />
      </View>
      <View style={tw('flex-1')}>
        <RecycledList
          data={data}
          testID={ids.LIST}
          keyExtractor={({ assetId }) => assetId}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item, index }) => (
            <View style={tw('flex-row items-center gap-4 px-6')} testID={WatchlistSearchRowItemTestIds.ROW}>
              <View style={tw('min-w-0 flex-1')}>
                <TrendingTokenRowItem
                  asset={mapWatchlistTokenToTrendingAsset(item)}
                  source={TokenDetailsSource.WatchlistFullscreenSearch}
                  position={index}
                />
              </View>
              <WatchlistStarButton assetId={item.assetId} name={item.name || item.symbol} />
            </View>
          )}
          ListEmptyComponent={
            isLoading ? null : (
              <TabEmptyState
                testID={ids.EMPTY_STATE}
                twClassName="self-center px-6"
                description={strings(isError ? 'watchlist.search_failed' : 'watchlist.nothing_found')}
                actionButtonText={strings('watchlist.try_again')}
                onAction={isError ? refetch : undefined}
              />
            )
          }
        />
        {isLoading || (data.length > 0 && !isReady) ? (
          <View style={tw('absolute inset-0 bg-default px-6')} testID={ids.SKELETON_OVERLAY}>
            <TokenListSkeleton />
          </View>
        ) : null}
      </View>
    </Screen>
  );
}

/** True two frames after the list has rows: until then it still measures them and stays hidden. */
function useIsListReady(hasRows: boolean): boolean {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    if (!hasRows || isReady) return;
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setReady(true));
    });
    return () => cancelAnimationFrame(frame);
  }, [hasRows, isReady]);
  return isReady;
}

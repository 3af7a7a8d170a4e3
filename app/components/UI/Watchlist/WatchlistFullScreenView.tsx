import { ButtonIcon, HeaderStandard, Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { useTrackWatchlistPageViewed } from './analytics';
import { EditableList } from './EditableList';
import { mapWatchlistTokenToTrendingAsset } from './mapWatchlistTokenToTrendingAsset';
import { TrendingTokenRowItem } from './TrendingTokenRowItem';
import { WatchlistFullScreenViewSelectorsIDs as ids } from './testIds';
import { useTokenWatchlistQuery } from './useTokenWatchlistQuery';
import { useTokenWatchlistRemoveItemMutation, useTokenWatchlistUpdateListMutation } from './useWatchlistMutation';
import { WatchlistEmptyCTA } from './WatchlistEmptyCTA';

/** The full watchlist, which the user can reorder. */
export function WatchlistFullScreenView() {
  const tw = useTailwind();
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { data, assetIds, isLoading, isError, refetch } = useTokenWatchlistQuery();
  const { mutate: reorder } = useTokenWatchlistUpdateListMutation();
  const { mutate: unwatch } = useTokenWatchlistRemoveItemMutation();
  const [wantsEditing, setEditing] = useState(false);
  const isEditing = wantsEditing && data.length > 0;
  const isEmpty = !isLoading && !isError && assetIds.length === 0;
  useTrackWatchlistPageViewed({ tokenCount: assetIds.length, isEmpty, isLoading: isLoading || isError });

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
      header={
        <HeaderStandard
          testID={ids.HEADER}
          onBack={goBack}
          backButtonProps={{ testID: ids.BACK_BUTTON }}
          title={strings('watchlist.title')}
          titleProps={{ testID: ids.TITLE }}
          endAccessory={
            <View style={tw('flex-row gap-4')}>
              <ButtonIcon
                iconName="Search"
                accessibilityLabel={strings('watchlist.search')}
                onPress={() => navigate(RouteNames.WALLET.WATCHLIST_SEARCH)}
                testID={ids.SEARCH_BUTTON}
              />
              {data.length > 0 ? (
                <ButtonIcon
                  iconName={isEditing ? 'Check' : 'Edit'}
                  accessibilityLabel={strings(isEditing ? 'watchlist.done' : 'watchlist.edit')}
                  onPress={() => setEditing(!isEditing)}
                  testID={isEditing ? ids.DONE_BUTTON : ids.EDIT_BUTTON}
                />
              ) : null}
            </View>
          }
        />
      }
    >
      {isLoading ? (
        <View style={tw('px-6')}>
          <TokenListSkeleton />
        </View>
      ) : isError ? (
        <TabEmptyState
          twClassName="self-center px-6"
          description={strings('watchlist.unreadable')}
          actionButtonText={strings('watchlist.try_again')}
          onAction={refetch}
        />
      ) : isEmpty ? (
        <ScrollView contentContainerStyle={tw('px-6 pb-8')}>
          <WatchlistEmptyCTA />
        </ScrollView>
      ) : isEditing ? (
        <EditableList tokens={data} onReorder={reorder} onUnwatch={unwatch} />
      ) : (
        <RecycledList
          data={data}
          testID={ids.TOKEN_LIST}
          keyExtractor={({ assetId }) => assetId}
          renderItem={({ item, index }) => (
            <View style={tw('px-6')}>
              <TrendingTokenRowItem
                asset={mapWatchlistTokenToTrendingAsset(item)}
                source={TokenDetailsSource.WatchlistFullscreen}
                position={index}
              />
            </View>
          )}
          contentContainerStyle={tw('pb-8')}
          showsVerticalScrollIndicator={false}
        />
      )}
    </Screen>
  );
}

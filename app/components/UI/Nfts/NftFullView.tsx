import { ButtonIcon, Screen, useTailwind, useThemeColors } from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { BaseControlBar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { NftOptions } from './details/NftOptions';
import { useNftAutoDetectionPrompt } from './detection/useNftAutoDetectionPrompt';
import { useNftRefresh } from './detection/useNftRefresh';
import { useNftSearch } from './detection/useNftSearch';
import { COLUMNS, NftGridCell } from './grid/NftGridCell';
import { NftGridContent } from './grid/NftGridContent';
import { NftGridHeader } from './grid/NftGridHeader';
import { NftNote } from './grid/NftNote';
import { toKey, useGridNfts } from './grid/useGridNfts';
import { NftTestIds, RefreshTestId } from './testIds';

const STAY_IN_PLACE = { disabled: true };

/** Every NFT of the selected account on the enabled networks. */
export function NftFullView() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const nfts = useGridNfts();
  const { refreshing, onRefresh } = useNftRefresh();
  const [chosen, setChosen] = useState<Nft>();
  useNftSearch();
  const hasAsked = useNftAutoDetectionPrompt();
  const addNft = () => navigate(RouteNames.ADD_CUSTOM_COLLECTIBLE);
  const drawCell = useCallback(
    ({ item, index }: { item: Nft; index: number }) => (
      <NftGridCell item={item} index={index} onLongPress={setChosen} />
    ),
    [],
  );

  return (
    <View style={tw('flex-1')}>
      <Screen
        title={strings('homepage.sections.nfts')}
        onBack={goBack}
        isScrollable={false}
        hasGutter={false}
        testID={NftTestIds.FULL_VIEW}
      >
        <View style={tw('-mt-3 px-6 pb-3')}>
          <BaseControlBar
            networkFilterTestId={NftTestIds.NETWORK_FILTER}
            hideSort
            additionalButtons={
              nfts.length > 0 ? (
                <ButtonIcon
                  iconName="Add"
                  size="md"
                  onPress={addNft}
                  accessibilityLabel={strings('wallet.add_collectibles')}
                  testID={NftTestIds.IMPORT_BUTTON}
                />
              ) : null
            }
          />
        </View>
        <RecycledList
          data={nfts}
          numColumns={COLUMNS}
          keyExtractor={toKey}
          renderItem={drawCell}
          maintainVisibleContentPosition={STAY_IN_PLACE}
          contentContainerStyle={tw('px-6 pb-8')}
          showsVerticalScrollIndicator={false}
          ListHeaderComponent={hasAsked ? undefined : NftGridHeader}
          ListFooterComponent={nfts.length > 0 ? NftNote : null}
          ListEmptyComponent={
            <NftGridContent
              allFilteredCollectibles={nfts}
              nftRowList={null}
              goToAddCollectible={addNft}
              isAddNFTEnabled
              isFullView
            />
          }
          refreshControl={
            <RefreshControl
              refreshing={refreshing}
              onRefresh={onRefresh}
              colors={[colors['primary-default'] ?? '']}
              progressBackgroundColor={colors['background-section']}
              testID={RefreshTestId}
            />
          }
        />
      </Screen>
      {chosen ? <NftOptions nft={chosen} onClose={() => setChosen(undefined)} /> : null}
    </View>
  );
}

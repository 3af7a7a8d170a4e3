import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { useOwnedNfts } from '~/components/UI/NftMedia';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectHoldingsStatus } from '~/selectors/assets/holdingsStatus';
import { isNftFetchingProgressSelector } from '~/selectors/collectibles';
import { useIsNftDetectionUnasked } from './detection/useNftAutoDetectionPrompt';
import { useNftRefresh } from './detection/useNftRefresh';
import { useNftSearch } from './detection/useNftSearch';
import { COLUMNS, NftGridCell } from './grid/NftGridCell';
import { NftGridContent } from './grid/NftGridContent';
import { NftNote } from './grid/NftNote';
import { toKey, useGridNfts } from './grid/useGridNfts';

/**
 * The first NFTs, on the home. Without NFTs the section is visible only until the user has answered whether to search
 * for them.
 */
export function NftsSection(section: HomepageSectionProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const nfts = useGridNfts();
  const ownsAny = useOwnedNfts().length > 0 || nfts.length > 0;
  const isFetching = useSelector(isNftFetchingProgressSelector);
  const { onRefresh } = useNftRefresh();
  const { holdsAnything } = useSelector(selectHoldingsStatus);
  const isUnasked = useIsNftDetectionUnasked() && holdsAnything;
  const shown = nfts.slice(0, COLUMNS);
  useNftSearch();

  return (
    <HomepageSectionWrapper
      {...section}
      enabled={ownsAny || isUnasked}
      viewed
      refresh={onRefresh}
      isLoading={isFetching && !ownsAny}
      isEmpty={shown.length === 0}
      itemCount={shown.length}
      analyticsName="nfts"
    >
      <HomepageSectionTitle
        name="nfts"
        title={strings('homepage.sections.nfts')}
        onPress={() => navigate(RouteNames.WALLET.NFTS_FULL_VIEW)}
      />
      {ownsAny ? (
        <NftGridContent
          allFilteredCollectibles={nfts}
          nftRowList={
            <>
              <View style={tw('flex-row pt-2')}>
                {shown.map((nft, index) => (
                  <View key={toKey(nft)} style={{ width: `${100 / COLUMNS}%` }}>
                    <NftGridCell item={nft} index={index} />
                  </View>
                ))}
              </View>
              <NftNote />
            </>
          }
          goToAddCollectible={() => navigate(RouteNames.ADD_CUSTOM_COLLECTIBLE)}
          isAddNFTEnabled
        />
      ) : (
        <Text color={TextColor.TextAlternative}>{strings('wallet.nfts_invitation')}</Text>
      )}
    </HomepageSectionWrapper>
  );
}

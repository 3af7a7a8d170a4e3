import { Button, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { useHoldings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectSortedAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import type { RootState } from '~/store/types';
import { getAssetKeyText } from '~/util/assets';
import { NetworkFilter } from './controls/NetworkFilter';
import { selectHomeTokenKeys } from './list/selectHomeTokenKeys';
import { TokenListItem } from './list/TokenListItem';
import { TokenListSkeleton } from './list/TokenListSkeleton';
import { TokensEmptyState } from './list/TokensEmptyState';
import { WalletViewSelectorsIDs } from './testIds';
import { useRefreshTokens } from './useRefreshTokens';

/** The first tokens of the list, on the home. */
export function TokensSection(section: HomepageSectionProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { amounts } = useHoldings();
  const refresh = useRefreshTokens();
  const count = useSelector((state: RootState) => selectSortedAssetsBySelectedAccountGroup(state).length);
  const keys = useSelector(selectHomeTokenKeys);
  const shown = amounts === 'known' ? keys : [];
  const openAll = () => navigate(RouteNames.WALLET.TOKENS_FULL_VIEW);

  return (
    <HomepageSectionWrapper
      {...section}
      enabled
      viewed
      refresh={refresh}
      isLoading={amounts === 'loading'}
      isEmpty={shown.length === 0}
      itemCount={shown.length}
      analyticsName="tokens"
    >
      <View style={tw('-mt-3 min-h-11 flex-row items-center justify-between gap-6')}>
        <HomepageSectionTitle name="tokens" title={strings('homepage.sections.tokens')} onPress={openAll} />
        <NetworkFilter testID={WalletViewSelectorsIDs.TOKEN_NETWORK_FILTER} />
      </View>
      {amounts === 'loading' ? (
        <TokenListSkeleton />
      ) : shown.length === 0 ? (
        <TokensEmptyState isUnknown={amounts === 'unknown'} />
      ) : (
        shown.map((key) => <TokenListItem key={getAssetKeyText(key)} {...key} />)
      )}
      {shown.length > 0 && count > shown.length ? (
        <Button
          variant="secondary"
          size="lg"
          isFullWidth
          onPress={openAll}
          testID={WalletViewSelectorsIDs.VIEW_ALL_TOKENS}
          twClassName="mt-3"
        >
          {strings('wallet.view_all_tokens', { count })}
        </Button>
      ) : null}
    </HomepageSectionWrapper>
  );
}

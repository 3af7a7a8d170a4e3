import { Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { TokenDetailsSource } from '~/util/assets';
import { mapWatchlistTokenToTrendingAsset } from './mapWatchlistTokenToTrendingAsset';
import { TrendingTokenRowItem } from './TrendingTokenRowItem';
import { useTokenWatchlistQuery } from './useTokenWatchlistQuery';

const MOST_ROWS = 3;

/** The first tokens of the watchlist, on the home. */
export function WatchlistSection(section: HomepageSectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { data, assetIds, isListKnown, isEnabled, isLoading, refetch } = useTokenWatchlistQuery(undefined, {
    waitsForSignIn: true,
  });
  const shown = data.slice(0, MOST_ROWS);

  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isEnabled}
      viewed
      refresh={async () => void (await refetch())}
      isLoading={isLoading}
      isEmpty={shown.length === 0}
      itemCount={shown.length}
      analyticsName="watchlist"
    >
      <HomepageSectionTitle
        name="watchlist"
        title={strings('watchlist.title')}
        onPress={() => navigate(RouteNames.WALLET.WATCHLIST_FULL_VIEW)}
      />
      {isListKnown && assetIds.length === 0 ? (
        <Text color={TextColor.TextAlternative}>{strings('watchlist.invitation')}</Text>
      ) : null}
      {shown.map((token, position) => (
        <TrendingTokenRowItem
          key={token.assetId}
          asset={mapWatchlistTokenToTrendingAsset(token)}
          source={TokenDetailsSource.WatchlistHomepage}
          position={position}
        />
      ))}
    </HomepageSectionWrapper>
  );
}

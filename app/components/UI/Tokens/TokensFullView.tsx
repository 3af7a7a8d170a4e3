/*
 * Shows the full token list with a control bar, offers above the rows and pull to refresh. The
 * state of the holdings decides what the list receives: sorted keys once amounts are known,
 * otherwise an empty array, so that the list's empty component can show a skeleton or a retry.
 * Rows get only an asset key and a source, and TokenListItem does the rest.
 */
import { layout, Screen, useTailwind, useThemeColors } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useHoldings } from '~/hooks/useHoldings';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectSortedAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { type AssetKey, getAssetKeyText, TokenDetailsSource } from '~/util/assets';
import { openTable } from '~/util/tables';
import { TokenListControlBar } from './controls/TokenListControlBar';
import { TOKEN_LIST_LINKS } from './links';
import { TokenListItem } from './list/TokenListItem';
import { TokenListSkeleton } from './list/TokenListSkeleton';
import { TokensEmptyState } from './list/TokensEmptyState';
import { WalletViewSelectorsIDs } from './testIds';
import { useRefreshTokens } from './useRefreshTokens';

/**
 * Holds pairs of a name and a component, which Offers reads each time it renders.
 */
const offers = openTable('tokenList', 'offers');

/**
 * One shared array, so the list's data keeps its identity across renders while amounts are not
 * known.
 */
const NO_KEYS: AssetKey[] = [];
// Otherwise the list would scroll with its top row when the order changes.
const STAY_IN_PLACE = { disabled: true };

/** All tokens of the selected account on the enabled networks. */
export function TokensFullView() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { amounts } = useHoldings();
  // Pulling down and the retry in the empty state share this one refresh.
  const { isRefreshing, refresh } = useRefresh(useRefreshTokens());
  const keys = useSelector(selectSortedAssetsBySelectedAccountGroup);
  // May be undefined, in which case the control bar is told not to show the add button.
  const { addToken } = TOKEN_LIST_LINKS;

  // The empty component covers three cases: a skeleton for 'loading', an empty state marked
  // unknown for 'unknown', and a plain empty state when amounts are known but there are no keys.
  // Offers appear only with known amounts, even above an empty list.
  return (
    <Screen
      title={strings('homepage.sections.tokens')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID={WalletViewSelectorsIDs.TOKENS_FULL_VIEW}
    >
      <View style={tw('-mt-3 px-6')}>
        <TokenListControlBar goToAddToken={() => addToken?.(navigate)} showAddToken={addToken !== undefined} />
      </View>
      <RecycledList
        data={amounts === 'known' ? keys : NO_KEYS}
        keyExtractor={getAssetKeyText}
        renderItem={drawRow}
        maintainVisibleContentPosition={STAY_IN_PLACE}
        contentContainerStyle={tw('pb-8')}
        ListHeaderComponent={amounts === 'known' ? OFFERS : null}
        showsVerticalScrollIndicator={false}
        ListEmptyComponent={
          <View style={tw('px-6')}>
            {amounts === 'loading' ? (
              <TokenListSkeleton />
            ) : (
              <TokensEmptyState isUnknown={amounts === 'unknown'} onRetry={refresh} />
            )}
          </View>
        }
        refreshControl={
          <RefreshControl
            refreshing={isRefreshing}
            onRefresh={refresh}
            colors={[colors['primary-default'] ?? '']}
            progressBackgroundColor={colors['background-section']}
          />
        }
      />
    </Screen>
  );
}

function Offers() {
  return (
    <View style={{ paddingHorizontal: layout.gutter }}>
      {offers.lines().map(([name, Offer]) => (
        <Offer key={name} />
      ))}
    </View>
  );
}

/**
 * Created once, so React sees the same element and can skip Offers when the list view renders
 * again.
 */
const OFFERS = <Offers />;

/**
 * Lives outside the component to keep one identity, so a render of the view does not by itself
 * give the list a new row renderer.
 */
function drawRow({ item }: { item: AssetKey }) {
  return (
    <View style={{ paddingHorizontal: layout.gutter }}>
      <TokenListItem {...item} source={TokenDetailsSource.MobileTokenListPage} />
    </View>
  );
}

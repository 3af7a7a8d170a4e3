/*
 * Shows the screen on which the user picks a token, either to pay with or to receive, as the
 * `type` route param decides. The network filter lives in a module store that the network list
 * modal also writes. Filter and typed text go into `useSelectorTokens`, whose tokens fill a
 * recycled list. Pressing a row stores the token through `useChooseToken` and leaves the screen,
 * while the info button opens the token's details.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { Icon, IconColor, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatChainIdToCaip, isNativeAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton, useRWAToken } from '~/components/UI/Tokens';
import { TokenSelectorType } from '~/constants/swaps';
import { TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY, TOKEN_SELECTOR_BALANCE_LAYOUT_VARIANTS } from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectDestToken, selectSourceToken } from '~/selectors/bridge';
import { renderShortAddress } from '~/util/address';
import { TokenDetailsSource } from '~/util/assets';
import { useParams } from '~/util/navigation/navUtils';
import { getPlainAddress, isSameBridgeToken } from '~/util/swaps';
import { BridgeTokenSelectorSelectorsIDs as IDs } from '../testIds';
import { NetworkPills } from './NetworkPills';
import { selectorNetwork, useSelectorNetwork } from './selectorNetwork';
import { TokenInfoButton, TokenSelectorItem } from './TokenSelectorItem';
import { useChooseToken } from './useChooseToken';
import { useNetworkRanking } from './useNetworkRanking';
import { useSelectorTokens } from './useSelectorTokens';

const { BRIDGE } = RouteNames;

export function BridgeTokenSelector() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { type } = useParams<{ type: TokenSelectorType }>();
  // Only `Source` is compared, so with another value the screen reads and titles the receiving
  // side.
  const isSource = type === TokenSelectorType.Source;
  const chosen = useSelector(isSource ? selectSourceToken : selectDestToken);
  const choose = useChooseToken(type);
  const [query, setQuery] = useState('');
  const ranking = useNetworkRanking();
  const selectedChainId = useSelectorNetwork();
  // The array must keep its identity between renders. `useSelectorTokens` derives its fetch
  // function from it, and a new array on each render would restart the popular-token request again
  // and again. Without a chosen network, all ranked chains are used, in ranking order.
  const chainIds = useMemo(
    () => (selectedChainId ? [selectedChainId] : ranking.map(({ chainId }) => chainId)),
    [ranking, selectedChainId],
  );
  // Keyed by the ranking's CAIP ids, so a row has to convert its token's chain id with
  // `formatChainIdToCaip` before the lookup. A chain outside the ranking gives an empty network
  // name.
  const names = useMemo(() => new Map(ranking.map(({ chainId, name }) => [chainId as string, name])), [ranking]);
  const { tokens, isListed, isLoading, hasFailed, loadMore } = useSelectorTokens(chainIds, query);
  const { isStockToken } = useRWAToken();
  const { variant: layout } = useABTest(TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY, TOKEN_SELECTOR_BALANCE_LAYOUT_VARIANTS);

  // The cleanup runs on unmount only. The store outlives the screen, so without this the next
  // visit would start with the network chosen in this one.
  useEffect(() => () => selectorNetwork.set(undefined), []);

  const select = (token: BridgeToken) => {
    choose(token);
    goBack();
  };
  // A token may lack a name or an image; the symbol and an empty string take their place, so the
  // details route gets a string for both.
  const openInfo = ({ image, name, ...token }: BridgeToken) =>
    navigate('AssetStackFlow', {
      ...token,
      name: name ?? token.symbol,
      image: image ?? '',
      isNative: isNativeAddress(token.address),
      source: TokenDetailsSource.Swap,
    });

  // `extraData` holds values that rows read besides their own item, so a new choice, layout or
  // search text reaches rows whose token has not changed. The key joins chain and address, because
  // the same address can exist on several chains. The skeleton appears only while the list is
  // empty, so tokens already found stay visible during a search.
  return (
    <Screen
      testID={IDs.CONTAINER}
      title={strings(isSource ? 'bridge.pay_with' : 'bridge.get_token')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
    >
      <View style={tw('px-6 pb-3')}>
        <SearchTextField
          testID={IDs.SEARCH_INPUT}
          value={query}
          onChangeText={setQuery}
          placeholder={strings('bridge.search_tokens')}
        />
      </View>
      <NetworkPills
        selectedChainId={selectedChainId}
        onSelect={selectorNetwork.set}
        onMore={() => navigate(BRIDGE.MODALS.ROOT, { screen: BRIDGE.MODALS.NETWORK_LIST_MODAL })}
      />
      <RecycledList
        data={tokens}
        keyExtractor={(token) => `${token.chainId} ${token.address}`}
        extraData={[chosen, layout, query]}
        renderItem={({ item }) => (
          <TokenSelectorItem
            token={item}
            networkName={names.get(formatChainIdToCaip(item.chainId)) ?? ''}
            isSelected={isSameBridgeToken(item, chosen)}
            onPress={select}
            balanceLayoutConfigOverride={layout}
            addressText={isAddressOf(item, query) ? renderShortAddress(getPlainAddress(item)) : undefined}
            isListed={isListed(item)}
            showStockBadge={isStockToken(item as never)}
          >
            <TokenInfoButton token={item} onInfoPress={openInfo} />
          </TokenSelectorItem>
        )}
        onEndReached={loadMore}
        ListEmptyComponent={isLoading ? <TokenListSkeleton /> : <NothingFound hasFailed={hasFailed} />}
        maintainVisibleContentPosition={{ disabled: true }}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={tw('px-6 pb-8')}
      />
    </Screen>
  );
}

/**
 * Compares the whole address, ignoring case and surrounding spaces. Typing only the first
 * characters of an address therefore leaves the row's usual description in place.
 */
const isAddressOf = (token: BridgeToken, query: string) =>
  getPlainAddress(token).toLowerCase() === query.trim().toLowerCase();

/**
 * Rendered when the list is empty and nothing is loading. The heading is the same in both cases;
 * the icon and the second text tell a failed search from one without matches.
 */
function NothingFound({ hasFailed }: { hasFailed: boolean }) {
  const tw = useTailwind();
  return (
    <View testID={IDs.EMPTY_STATE} style={tw('items-center gap-3 px-6 pt-16')}>
      <Icon name={hasFailed ? 'Offline' : 'Search'} size="xl" color={IconColor.IconMuted} />
      <Text variant={TextVariant.HeadingMd} twClassName="text-center">
        {strings('bridge.no_tokens_found')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {strings(hasFailed ? 'bridge.token_search_failed' : 'bridge.no_tokens_found_description')}
      </Text>
    </View>
  );
}

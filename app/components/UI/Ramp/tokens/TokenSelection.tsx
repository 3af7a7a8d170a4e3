import { ListItem, Screen, Text, TextColor, useTailwind } from '@nembra/design-system';
import { getHexEvmChainId, isCaipChainId } from '@nembra/primitives';
import { type RampsToken, RegionNotServedError } from '@nembra/ramps-controller';
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { AddNetworkSheet, type NetworkToApprove, toNetworkToApprove } from '~/components/UI/Networks';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { EngineHolder } from '~/core/Engine/holder';
import { trackEvent } from '~/core/Ramps';
import { useSettled } from '~/hooks/useSettled';
import { strings } from '~/locales/i18n';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { PopularList } from '~/util/networks';
import { ErrorView } from '../errors/ErrorView';
import { useRampNavigation } from '../flowNavigation';
import { useRampsCountries, useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { useDepositCryptoCurrencyNetworkName } from '../hooks/useTokenNetworkInfo';
import { reportRampsError } from '../reportRampsError';
import { selectTokenSelectors, TokenSelectionSelectors } from '../testIds';
import { NetworksFilterBar } from './NetworksFilterBar';
import { RampTokenAvatar } from './RampTokenAvatar';

const SEARCH_PAUSE_MS = 500;
const LOCATION = 'Token Selection';

/** The token requested by a link or another screen, whose network may be missing in the wallet. */
type TokenSelectionParams = NonNullable<RouteParams[typeof RouteNames.RAMP.TOKEN_LIST]>;

export function TokenSelection() {
  const tw = useTailwind();
  const { navigate, goBack } = useRampNavigation();
  const { assetId: wantedId, ...wanted } = useParams<TokenSelectionParams>();
  const { userRegion } = useRampsUserRegion();
  const { tokens, isLoading, setSelectedToken, ...list } = useRampsTokens();
  // Without a region no tokens are requested, and only the list of countries tells why.
  const { error: regionError } = useRampsCountries();
  const error = userRegion ? list.error : regionError;
  const getNetworkName = useDepositCryptoCurrencyNetworkName();
  const [query, setQuery] = useState('');
  const [chainId, setChainId] = useState<string>();
  const [failure, setFailure] = useState<string>();
  /** Set if the wallet lacks the token's network, and would not show the purchase. */
  const [missing, setMissing] = useState<{ network: NetworkToApprove; token: RampsToken }>();
  const store = useStore<RootState>();

  const findAccount = useSelector(selectSelectedInternalAccountByScope);
  const offered = useMemo(
    // Leaves out tokens that the selected account cannot receive.
    () => listOffered(tokens).filter(({ chainId: chain }) => isCaipChainId(chain) && findAccount(chain)),
    [tokens, findAccount],
  );
  const chainIds = useMemo(() => [...new Set(offered.flatMap((token) => token.chainId ?? []))], [offered]);
  const found = useMemo(() => search(offered, query, chainId), [offered, query, chainId]);
  useSearchReport(query, found.length);

  const choose = (token: RampsToken) => {
    const { assetId, symbol } = token;
    const hexChainId = getHexEvmChainId(token.chainId ?? '');
    const isInWallet = !hexChainId || selectEvmNetworkConfigurationsByChainId(store.getState())[hexChainId];
    const popular = PopularList.find((network) => network.chainId === hexChainId);
    if (!isInWallet && popular) {
      setMissing({ network: toNetworkToApprove(popular), token });
      return;
    }
    trackEvent('RAMPS_TOKEN_SELECTED', {
      ramp_type: 'UNIFIED_BUY_2',
      region: userRegion?.regionCode ?? '',
      chain_id: token.chainId,
      currency_destination: assetId,
      currency_destination_symbol: symbol,
      currency_destination_network: getNetworkName(token.chainId),
      currency_source: '',
      is_authenticated: false,
      token_caip19: assetId,
      token_symbol: symbol,
    });
    try {
      setSelectedToken(assetId);
      navigate(RouteNames.RAMP.AMOUNT_INPUT, { assetId, ...(assetId === wantedId && wanted) });
    } catch (refusal) {
      const context = { message: 'TokenSelection: the token could not be chosen' };
      setFailure(reportRampsError(refusal, context, strings('deposit.buildQuote.unexpectedError')));
    }
  };

  const chooseWanted = useEffectEvent(() => {
    const token = offered.find(({ assetId }) => assetId === wantedId);
    if (token) choose(token);
  });
  useEffect(() => chooseWanted(), []);

  /** Why the region is unknown: the service that finds it may fail only after this screen has opened. */
  const [regionNotice, setRegionNotice] = useState<'unsupported_region_modal' | 'eligibility_failed_modal'>();
  const findRegion = async () => {
    setRegionNotice(undefined);
    try {
      await EngineHolder.context.RampsController.init();
    } catch (refusal) {
      setRegionNotice(
        refusal instanceof RegionNotServedError ? 'unsupported_region_modal' : 'eligibility_failed_modal',
      );
    }
  };
  const findMissingRegion = useEffectEvent(() => {
    if (!userRegion) void findRegion();
  });
  useEffect(() => findMissingRegion(), []);

  const reload = async () => {
    setFailure(undefined);
    await findRegion();
    // The error is ignored here, because this screen reads it from the state.
    EngineHolder.context.RampsController.getTokens(undefined, 'buy', { forceRefresh: true }).catch(() => undefined);
  };
  const support = userRegion?.state?.supported ?? userRegion?.country.supported;
  const isFailed = failure !== undefined || (error !== null && offered.length === 0);

  return (
    <View style={tw('flex-1')}>
      <Screen title={strings('fiat_on_ramp.buy')} onBack={goBack} isScrollable={false} hasGutter={false}>
        <View style={tw('px-6 pb-3')}>
          <SearchTextField
            testID={selectTokenSelectors.TOKEN_SELECT_MODAL_SEARCH_INPUT}
            value={query}
            onChangeText={setQuery}
            placeholder={strings('fiat_on_ramp.search_tokens')}
          />
        </View>
        {chainIds.length > 1 ? (
          <NetworksFilterBar chainIds={chainIds} selectedChainId={chainId} onSelect={setChainId} />
        ) : null}
        {support?.buy === false ? (
          <View style={tw('px-6')}>
            <ErrorView
              icon="info"
              title={strings('fiat_on_ramp.unsupported.title')}
              description={strings('fiat_on_ramp.unsupported.description', {
                region: userRegion?.state?.name ?? userRegion?.country.name ?? '',
              })}
              ctaLabel={strings('fiat_on_ramp_aggregator.eligibility_failed_modal.choose_region')}
              ctaOnPress={() => navigate(RouteNames.RAMP.REGION_SELECTOR)}
            />
          </View>
        ) : isFailed ? (
          <View style={tw('px-6')}>
            <ErrorView description={failure ?? error ?? ''} ctaOnPress={reload} />
          </View>
        ) : !userRegion && regionNotice ? (
          <View style={tw('px-6')}>
            <ErrorView
              icon="info"
              title={strings(`fiat_on_ramp_aggregator.${regionNotice}.title`)}
              description={strings(`fiat_on_ramp_aggregator.${regionNotice}.description`)}
              ctaLabel={strings('fiat_on_ramp_aggregator.eligibility_failed_modal.choose_region')}
              ctaOnPress={() => navigate(RouteNames.RAMP.REGION_SELECTOR)}
            />
          </View>
        ) : (
          <RecycledList
            data={found}
            keyExtractor={({ assetId }) => assetId}
            renderItem={({ item }) => (
              <ListItem
                avatar={<RampTokenAvatar token={item} />}
                title={item.name || item.symbol}
                description={[item.symbol, getNetworkName(item.chainId)].filter(Boolean).join(' · ')}
                onPress={() => choose(item)}
                testID={`ramps-token-${item.assetId}`}
              />
            )}
            ListEmptyComponent={
              isLoading || !tokens ? (
                <View testID={TokenSelectionSelectors.LOADING_INDICATOR}>
                  <TokenListSkeleton />
                </View>
              ) : (
                <Text color={TextColor.TextAlternative} twClassName="pt-8 text-center">
                  {strings('fiat_on_ramp.no_tokens_found')}
                </Text>
              )
            }
            maintainVisibleContentPosition={{ disabled: true }}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            contentContainerStyle={tw('px-6 pb-8')}
          />
        )}
      </Screen>
      {missing ? (
        <AddNetworkSheet
          network={missing.network}
          showPopularNetworkModal
          onClose={() => setMissing(undefined)}
          onAccept={() => choose(missing.token)}
        />
      ) : null}
    </View>
  );
}

/** The most popular tokens first. */
function listOffered(tokens: { topTokens: RampsToken[]; allTokens: RampsToken[] } | null): RampsToken[] {
  const byId = new Map<string, RampsToken>();
  for (const token of [...(tokens?.topTokens ?? []), ...(tokens?.allTokens ?? [])]) {
    if (token.tokenSupported !== false && !byId.has(token.assetId)) byId.set(token.assetId, token);
  }
  return [...byId.values()];
}

function search(tokens: readonly RampsToken[], query: string, chainId: string | undefined): RampsToken[] {
  const wanted = query.trim().toLowerCase();
  return tokens.filter(
    ({ symbol = '', name = '', assetId, ...token }) =>
      (!chainId || token.chainId === chainId) &&
      [symbol, name, assetId].some((text) => text.toLowerCase().includes(wanted)),
  );
}

function useSearchReport(query: string, resultsCount: number): void {
  const settled = useSettled(query, SEARCH_PAUSE_MS);
  const reported = useRef('');
  const report = useEffectEvent(() => {
    if (!settled.trim() || settled === reported.current) return;
    reported.current = settled;
    trackEvent('RAMPS_TOKEN_SEARCHED', {
      search_query: settled,
      results_count: resultsCount,
      location: LOCATION,
      ramp_type: 'UNIFIED_BUY_2',
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search text is reported once, when typing has paused
  useEffect(() => report(), [settled]);
}

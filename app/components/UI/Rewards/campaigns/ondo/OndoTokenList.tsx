import type { TokenAsset } from '@nembra/api-platform-client';
import {
  AvatarToken,
  FilterButton,
  ListItem,
  Screen,
  Skeleton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useQueries } from '@tanstack/react-query';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { openSwaps } from '~/components/UI/Bridge';
import { describeTokenAssetQuery } from '~/components/UI/TokenSecurity';
import { useRWAToken } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getTrendingTokenImageUrl } from '~/util/assets';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { getDefaultDestToken, SwapBridgeNavigationLocation } from '~/util/swaps';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../../parts/banners';
import { parseCaip19 } from '../../utils/formatUtils';
import { trackRewardsButton } from '../../utils/trackRewardsButton';
import { useCampaigns } from '../useCampaigns';
import { toSwapToken } from './toSwapToken';

type Params = RouteParams[typeof RouteNames.REWARDS_ONDO_TOKENS_VIEW];

const NONE: readonly string[] = [];

/** Shows the stocks that count for the campaign. A press opens a swap that buys one. */
export function OndoTokenList() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { campaignId, mode, sourceAsset } = useParams<Params>();
  const { campaigns } = useCampaigns();
  const assetIds = campaigns.find(({ id }) => id === campaignId)?.details.eligibleAssets ?? NONE;
  const queries = useQueries({ queries: assetIds.map((assetId) => describeTokenAssetQuery(assetId)) });
  const tokens = queries.flatMap(({ data }) => (data ? [data] : []));
  const networks = [...new Set(assetIds.map(chainOf).filter((chainId) => chainId !== undefined))];
  // The network of the held stock is selected first. Later the user's choice counts.
  const [chosen, setNetwork] = useState(() => (mode === 'swap' && sourceAsset ? chainOf(sourceAsset) : undefined));
  const network = chosen ?? networks[0];
  const isHeld = ({ assetId }: TokenAsset) => assetId.toLowerCase() === sourceAsset?.toLowerCase();
  const open = useOpenToken({ mode, source: tokens.find(isHeld) });
  useTrackRewardsPageView({ page_type: 'ondo_campaign_tokens', campaign_id: campaignId });

  const shown = tokens.filter((token) => chainOf(token.assetId) === network && !isHeld(token));
  const isLoading = queries.some((query) => query.isLoading);
  const hasError = queries.some((query) => query.isError);
  return (
    <Screen title={strings('rewards.ondo_campaign.tokens')} onBack={goBack} testID="rewards-ondo-tokens">
      {networks.length > 1 ? <NetworkFilter networks={networks} network={network} onChoose={setNetwork} /> : null}
      {hasError ? (
        <RewardsErrorBanner
          title={strings('rewards.ondo_campaign.tokens_error')}
          description={strings('rewards.error.no_answer')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={() => queries.forEach((query) => void (query.isError && query.refetch()))}
        />
      ) : null}
      {shown.map((token) => (
        <ListItem
          key={token.assetId}
          avatar={<AvatarToken name={token.symbol} src={{ uri: getTrendingTokenImageUrl(token.assetId) }} size="lg" />}
          title={token.symbol}
          description={token.name}
          onPress={() => open(token)}
          testID={`rewards-ondo-token-${token.symbol}`}
        />
      ))}
      {isLoading ? <Skeleton height={40} /> : null}
      {!isLoading && !hasError && shown.length === 0 ? (
        <Text color={TextColor.TextAlternative} style={tw('pt-2')}>
          {strings('rewards.ondo_campaign.no_tokens')}
        </Text>
      ) : null}
    </Screen>
  );
}

function chainOf(assetId: string): string | undefined {
  const asset = parseCaip19(assetId);
  return asset ? `${asset.namespace}:${asset.chainId}` : undefined;
}

function NetworkFilter({
  networks,
  network,
  onChoose,
}: {
  networks: readonly string[];
  network: string | undefined;
  onChoose(network: string): void;
}) {
  const tw = useTailwind();
  const configurations = useSelector(selectNetworkConfigurationsByCaipChainId);
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} style={tw('grow-0')}>
      <View style={tw('flex-row gap-2 pb-3')}>
        {networks.map((chainId) => (
          <FilterButton key={chainId} isSelected={chainId === network} onPress={() => onChoose(chainId)}>
            {configurations[chainId as keyof typeof configurations]?.name ?? chainId}
          </FilterButton>
        ))}
      </View>
    </ScrollView>
  );
}

/** Opens the swap to a token, or shows when its market opens. */
function useOpenToken({ mode, source }: { mode: Params['mode']; source: TokenAsset | undefined }) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { isTokenTradingOpen } = useRWAToken();
  return (token: TokenAsset) => {
    if (!isTokenTradingOpen(token)) {
      const next = Date.parse(token.rwaData?.market?.nextOpen ?? '');
      const time = Number.isNaN(next) ? undefined : formatOpening(next);
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
        screen: RouteNames.MODAL.REWARDS_BOTTOM_SHEET_MODAL,
        params: {
          title: strings('rewards.ondo_campaign.market_closed'),
          description: time
            ? strings('rewards.ondo_campaign.market_opens', { time })
            : strings('rewards.ondo_campaign.market_opens_later'),
          confirmAction: { label: strings('rewards.ondo_campaign.understood') },
        },
      });
      return;
    }
    trackRewardsButton(`ondo_campaign_swap_${token.symbol.toLowerCase()}`);
    const destToken = toSwapToken(token);
    openSwaps(navigate, store.getState(), {
      location: SwapBridgeNavigationLocation.MainView,
      sourcePage: 'rewards',
      sourceToken: mode === 'swap' ? source && toSwapToken(source) : getDefaultDestToken(destToken.chainId),
      destToken,
    });
  };
}

const formatOpening = (time: number) =>
  getIntlDateTimeFormatter(locale, { weekday: 'long', hour: 'numeric', minute: 'numeric' }).format(time);

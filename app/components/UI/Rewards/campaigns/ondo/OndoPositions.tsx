import { AvatarToken, ListItem, SectionHeader, Text, TextButton, TextColor } from '@nembra/design-system';
import type { Campaign, OndoPosition } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useStore } from 'react-redux';
import { openSwaps } from '~/components/UI/Bridge';
import { readTokenAsset } from '~/components/UI/TokenSecurity';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { getTrendingTokenImageUrl } from '~/util/assets';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { useRewardsToast } from '../../hooks/useRewardsToast';
import { RewardsErrorBanner } from '../../parts/banners';
import { formatSignedUsd, formatUsd } from '../../utils/formatUtils';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { toneOf } from '../details/toneOf';
import { CAMPAIGN_PORTFOLIO_TEST_IDS as ids } from '../portfolio/testIds';
import { useCampaignResource } from '../useCampaignResource';
import { ONDO_GM_REQUIRED_QUALIFIED_DAYS } from './holdingRules';
import { toSwapToken } from './toSwapToken';
import { useHeldAssetAction } from './useHeldAssetAction';

type OndoPositionsProps = {
  campaign: Campaign;
  isIneligible: boolean;
  /** Shows only some of them, with a link to the whole portfolio. */
  isShort?: boolean;
};

/** Shows the member's tokenised stocks. A press opens a swap. */
export function OndoPositions({ campaign, isIneligible, isShort = false }: OndoPositionsProps) {
  const navigation = useNavigation<NavigationReference>();
  const mask = useMask();
  const { data, isLoading, hasError, refetch } = useCampaignResource('ondoCampaignPortfolio', campaign.id);
  const swap = useSwapHeldAsset(campaign);
  const { onPress, picker } = useHeldAssetAction({
    isIneligible,
    onNotEligible: (goOn) =>
      navigation.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
        screen: RouteNames.MODAL.REWARDS_BOTTOM_SHEET_MODAL,
        params: {
          title: strings('rewards.ondo_campaign.too_late_title'),
          description: strings('rewards.ondo_campaign.too_late', { count: ONDO_GM_REQUIRED_QUALIFIED_DAYS }),
          confirmAction: { label: strings('rewards.ondo_campaign.swap_anyway'), onPress: goOn },
          cancelLabel: strings('rewards.ondo_campaign.not_now'),
        },
      }),
    action: swap,
  });
  const viewAll = () =>
    navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGN_PORTFOLIO_VIEW, { campaignId: campaign.id });
  return (
    <View testID={ids.CONTAINER}>
      <SectionHeader
        title={strings('rewards.ondo_campaign.portfolio')}
        endAccessory={
          isShort ? (
            <TextButton onPress={viewAll} testID="campaign-portfolio-view-all">
              {strings('rewards.ondo_campaign.activity')}
            </TextButton>
          ) : null
        }
      />
      {hasError ? (
        <RewardsErrorBanner
          title={strings('rewards.ondo_campaign.portfolio_error')}
          description={strings('rewards.error.no_answer')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={() => void refetch()}
        />
      ) : null}
      {data?.positions.map((position) => (
        <ListItem
          key={position.tokenAsset}
          avatar={
            <AvatarToken
              name={position.tokenSymbol}
              src={{ uri: getTrendingTokenImageUrl(position.tokenAsset) }}
              size="lg"
            />
          }
          title={position.tokenName || position.tokenSymbol}
          description={`${mask(`${position.units}`)} ${position.tokenSymbol}`}
          value={mask(formatUsd(position.valueUsd))}
          subvalue={mask(formatSignedUsd(position.pnlUsd))}
          subvalueProps={{ color: toneOf(position.pnlUsd) }}
          onPress={() => onPress(position)}
          testID={`campaign-portfolio-${position.tokenSymbol}`}
        />
      ))}
      {data || isLoading || hasError ? null : (
        <Text color={TextColor.TextAlternative}>{strings('rewards.ondo_campaign.no_positions')}</Text>
      )}
      {picker}
    </View>
  );
}

/** Swaps a held stock for another one of the campaign, or for any token if there is none. */
function useSwapHeldAsset({ id, details }: Campaign) {
  const navigation = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { showToast, RewardsToastOptions } = useRewardsToast();
  return async ({ tokenAsset }: OndoPosition) => {
    const isOther = (assetId: string) => assetId.toLowerCase() !== tokenAsset.toLowerCase();
    if (details.eligibleAssets?.some(isOther)) {
      const params = { campaignId: id, mode: 'swap', sourceAsset: tokenAsset } as const;
      navigateToRewardsRoute(navigation, RouteNames.REWARDS_ONDO_TOKENS_VIEW, params);
      return;
    }
    const token = await readTokenAsset(tokenAsset).catch(() => null);
    if (!token) {
      const description = strings('rewards.error.no_answer');
      showToast(RewardsToastOptions.error(strings('rewards.ondo_campaign.tokens_error'), description));
      return;
    }
    openSwaps(navigation.navigate, store.getState(), {
      location: SwapBridgeNavigationLocation.MainView,
      sourcePage: 'rewards',
      sourceToken: toSwapToken(token),
    });
  };
}

import { Figure, Screen, SectionHeader, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { type SeasonReward, SeasonRewardType, type UnlockedReward } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { getEndOfSeasonClaimParams } from '../claims/endOfSeasonClaim';
import { RewardRow } from '../dashboard/RewardRow';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { formatPoints } from '../utils/formatUtils';
import { PreviousSeasonSummaryTile } from './PreviousSeasonSummaryTile';
import { usePreviousSeason } from './usePreviousSeason';

const { MODAL } = RouteNames;

const END_OF_SEASON: readonly string[] = [
  SeasonRewardType.METAL_CARD,
  SeasonRewardType.TIVRA_TOKENS,
  SeasonRewardType.NANSEN,
  SeasonRewardType.OTHERSIDE,
];

/** Shows how the previous season ended for the member, with its rewards. */
export function PreviousSeasonView() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference & { goBack(): void }>();
  const { data, hasError, refetch } = usePreviousSeason();
  useTrackRewardsPageView({ page_type: 'previous_season' });

  const claim = (unlocked: UnlockedReward, reward: SeasonReward) => {
    const params = getEndOfSeasonClaimParams(unlocked, reward);
    if (!params) return;
    navigate(MODAL.ROOT_MODAL_FLOW, { screen: MODAL.REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET, params });
  };

  const { status, unlocked = [] } = data ?? {};
  const rewards = status?.season.tiers.flatMap((tier) => tier.rewards) ?? [];
  return (
    <Screen
      title={status?.season.name ?? strings('rewards.previous_season.title')}
      onBack={goBack}
      testID="rewards-previous-season-view"
    >
      {!status && hasError ? (
        <SectionFailure onRetry={refetch} />
      ) : data === null ? (
        <Text color={TextColor.TextAlternative}>{strings('rewards.previous_season.none')}</Text>
      ) : (
        <PreviousSeasonSummaryTile isLoading={!status} loadingHeight={96}>
          <Figure amount={formatPoints(status?.balance.total ?? 0)} unit={strings('rewards.season.points')} />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('rewards.previous_season.tier', { tier: status?.tier.currentTier?.name ?? '' })}
          </Text>
        </PreviousSeasonSummaryTile>
      )}
      {rewards.length > 0 ? (
        <View style={tw('pt-6')}>
          <SectionHeader title={strings('rewards.end_of_season_rewards.title')} />
          {rewards.map((reward) => (
            <RewardRow
              key={reward.id}
              reward={reward}
              unlocked={unlocked.find(({ seasonRewardId }) => seasonRewardId === reward.id)}
              onPress={END_OF_SEASON.includes(reward.rewardType) ? claim : undefined}
            />
          ))}
        </View>
      ) : null}
    </Screen>
  );
}

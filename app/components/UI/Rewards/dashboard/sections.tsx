/*
 * Supplies the dashboard's list sections and the frame they share. Unlocked rewards and boosts are
 * loaded through useRewardsResource with a controller call bound to the season, while the ways to
 * earn are read straight from the store. Each of the three lists renders nothing when it has no
 * rows, except that unlocked rewards show a retry banner if their load failed.
 */
import { correctedNow } from '@nembra/controller-host';
import { AvatarIcon, ListItem, SectionHeader, TextButton, TextColor } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import {
  type PointsBoost,
  RewardClaimStatus,
  type SeasonWayToEarn,
  type UnlockedReward,
} from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useCallback } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import type { RewardsEventName } from '../hooks/useInvalidateByRewardEvents';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { RewardsErrorBanner } from '../parts/banners';
import { formatDateRemaining } from '../utils/formatUtils';
import { getIconName } from '../utils/getIconName';
import { RewardRow } from './RewardRow';

const { MODAL } = RouteNames;
/**
 * Both loading sections pass this list to useRewardsResource. As a module constant it keeps one
 * identity, so a render does not hand the hook a new array.
 */
const AFTER_CLAIMS: readonly RewardsEventName[] = [
  'RewardsController:rewardClaimed',
  'RewardsController:balanceUpdated',
];

type SectionProps = { title: string; onViewAll?: () => void; children: ReactNode; testID?: string };

/**
 * The button appears only when onViewAll is given. Its accessibility label includes the section
 * title, because the visible text alone would sound the same in different sections.
 */
export function DashboardSection({ title, onViewAll, children, testID }: SectionProps) {
  return (
    <View testID={testID}>
      <SectionHeader
        title={title}
        endAccessory={
          onViewAll ? (
            <TextButton onPress={onViewAll} accessibilityLabel={strings('rewards.view_all_of', { section: title })}>
              {strings('rewards.view_all')}
            </TextButton>
          ) : undefined
        }
      />
      {children}
    </View>
  );
}

/** Replaces a section that could not be loaded. */
export function SectionFailure({ onRetry }: { onRetry(): void }) {
  return (
    <RewardsErrorBanner
      title={strings('rewards.section_error.title')}
      description={strings('rewards.section_error.description')}
      confirmButtonLabel={strings('rewards.try_again')}
      onConfirm={onRetry}
    />
  );
}

/** Shows the rewards that the member's tier has unlocked in the current season. Hidden before the first one. */
export function UnlockedRewardsSection({ seasonId }: { seasonId: string }) {
  // The tiers carry the definitions of the rewards, while the controller call below returns the
  // member's unlocked records. A row needs both.
  const tiers = useSelector(({ rewards }: RootState) => rewards.seasonTiers);
  // The callback keeps its identity until seasonId changes, so the hook receives a new loader for
  // a new season but not for an ordinary render.
  const load = useCallback(
    (subscriptionId: string) =>
      EngineHolder.controllerMessenger.call('RewardsController:getUnlockedRewards', seasonId, subscriptionId),
    [seasonId],
  );
  const { data = [], hasError, refetch } = useRewardsResource<UnlockedReward[]>(load, AFTER_CLAIMS);
  const rewards = tiers.flatMap((tier) => tier.rewards);
  // Joins each unlocked record to its definition by seasonRewardId and drops a record whose
  // definition is not in the tiers. The sort puts unclaimed rewards first, since false counts as 0
  // and true as 1, and keeps the order within both groups: claimed A, open B, claimed C becomes B,
  // A, C. flatMap has made a new array, so sorting in place leaves the loaded data untouched.
  const rows = data
    .flatMap((unlocked) => {
      const reward = rewards.find(({ id }) => id === unlocked.seasonRewardId);
      return reward ? [{ reward, unlocked }] : [];
    })
    .sort((a, b) => Number(isClaimed(a.unlocked)) - Number(isClaimed(b.unlocked)));
  // An error keeps the section only to offer the retry. If rows are available despite an error,
  // they are shown without the banner.
  if (rows.length === 0 && !hasError) return null;
  return (
    <DashboardSection title={strings('rewards.unlocked_rewards.title')} testID="rewards-unlocked-section">
      {rows.length === 0 ? <SectionFailure onRetry={refetch} /> : null}
      {rows.map((row) => (
        <RewardRow key={row.unlocked.id} {...row} />
      ))}
    </DashboardSection>
  );
}

/**
 * Defined below its user, which works because the section calls it while rendering, after the
 * module has been evaluated.
 */
const isClaimed = ({ claimStatus }: UnlockedReward) => claimStatus === RewardClaimStatus.CLAIMED;

/** Shows the boosts that currently raise the member's points. */
export function BoostsSection({ seasonId }: { seasonId: string }) {
  const load = useCallback(
    (subscriptionId: string) =>
      EngineHolder.controllerMessenger.call('RewardsController:getActivePointsBoosts', seasonId, subscriptionId),
    [seasonId],
  );
  // Only the data is read. Without it the list is empty and the section stays hidden, with no
  // banner.
  const { data = [] } = useRewardsResource<PointsBoost[]>(load, AFTER_CLAIMS);
  // A boost without an end date always passes. Otherwise the end must lie strictly after
  // correctedNow, so a boost that ends at this very moment is left out, as is one whose date
  // cannot be parsed, because NaN compares as false.
  const running = data.filter(({ endDate }) => !endDate || Date.parse(endDate) > correctedNow());
  if (running.length === 0) return null;
  // boostBips is divided by 100 to give a percentage, so 250 reaches formatPercent as 2.5. The
  // plus sign is added here.
  return (
    <DashboardSection title={strings('rewards.boosts.title')} testID="rewards-boosts-section">
      {running.map(({ id, name, iconName, boostBips, endDate }) => (
        <ListItem
          key={id}
          avatar={<AvatarIcon iconName={getIconName(iconName, 'Flash')} />}
          title={name}
          description={
            endDate
              ? strings('rewards.unlocked_rewards.time_left', { time: formatDateRemaining(endDate) ?? '' })
              : strings('rewards.boosts.all_season')
          }
          value={`+${formatPercent(boostBips / 100)}`}
          valueProps={{ color: TextColor.SuccessDefault }}
          subvalue={strings('rewards.season.points')}
        />
      ))}
    </DashboardSection>
  );
}

/** Shows how points are earned. Each row opens an explanation. */
export function WaysToEarnSection() {
  const { navigate } = useNavigation<NavigationReference>();
  const ways = useSelector(({ rewards }: RootState) => rewards.seasonWaysToEarn);
  if (ways.length === 0) return null;
  // The sheet has one description field, so the rule and the text are joined. Filtering first
  // drops an empty part together with its separator: "Rule" and "Text" give "Rule. Text", and a
  // missing rule gives just "Text".
  const explain = ({ title, description, pointsEarningRule }: SeasonWayToEarn) =>
    navigate(MODAL.ROOT_MODAL_FLOW, {
      screen: MODAL.REWARDS_BOTTOM_SHEET_MODAL,
      params: {
        title,
        description: [pointsEarningRule, description].filter(Boolean).join('. '),
        confirmAction: { label: strings('rewards.got_it') },
      },
    });
  // The type serves as the React key, so two ways to earn in one season must not share it.
  return (
    <DashboardSection title={strings('rewards.ways_to_earn.title')} testID="rewards-ways-section">
      {ways.map((way) => (
        <ListItem
          key={way.type}
          avatar={<AvatarIcon iconName={getIconName(way.iconName, 'Star')} />}
          title={way.title}
          description={way.pointsEarningRule}
          onPress={() => explain(way)}
        />
      ))}
    </DashboardSection>
  );
}

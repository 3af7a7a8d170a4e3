/*
 * Renders the short leaderboard for a details page, with a button that opens the full one, and the
 * message about failures that both share. The caller runs the leaderboard hook and passes in the
 * result, so this code loads nothing itself. Rows come from arrangeEntries, in the same way as on
 * the full screen but with smaller limits.
 */
import { SectionHeader, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { RewardsErrorBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { arrangeEntries } from './arrangeEntries';
import { CampaignLeaderboardSkeleton, LeaderboardItemRow } from './rows';
import type { Leaderboard } from './useLeaderboards';

type LeaderboardSectionProps = {
  campaignId: string;
  leaderboard: Leaderboard;
  /** Shown below the heading, for example the choice of a tier. */
  children?: ReactNode;
};

/** Shows the best three, and the member among the neighbours. */
export function LeaderboardSection({ campaignId, leaderboard, children }: LeaderboardSectionProps) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { entries, place, formatValue } = leaderboard;
  // Only the id travels with the navigation; the full screen looks up the campaign and loads its
  // board from that.
  const viewAll = () =>
    navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGN_LEADERBOARD_VIEW, { campaignId });
  // For a member at rank 50 the rows are 1, 2, 3, a separator, then 49, 50 and 51. At rank 4 they
  // are 1 to 5 with no separator, because rank 4 directly follows the top three.
  return (
    <View>
      <SectionHeader
        title={strings('rewards.campaign_leaderboard.title')}
        endAccessory={
          entries.length > 0 ? (
            <TextButton onPress={viewAll} testID={ids.LEADERBOARD_VIEW_ALL}>
              {strings('rewards.campaign_leaderboard.view_all')}
            </TextButton>
          ) : null
        }
      />
      <View style={tw('gap-2')}>
        {children}
        <LeaderboardFailure leaderboard={leaderboard} />
      </View>
      {leaderboard.isLoading ? <CampaignLeaderboardSkeleton skeletonRowCount={3} /> : null}
      {arrangeEntries({ entries, place, topCount: 3, reach: 1 }).map((item) => (
        <LeaderboardItemRow
          key={item.kind === 'entry' ? item.entry.rank : item.kind}
          item={item}
          formatValue={formatValue}
        />
      ))}
    </View>
  );
}

/** Explains why the leaderboard is empty, or that it may be out of date. */
export function LeaderboardFailure({ leaderboard }: { leaderboard: Leaderboard }) {
  const { entries, isLoading, hasError, refetch } = leaderboard;
  // The error is checked first, so the banner also appears above entries that are still shown from
  // an earlier load.
  if (hasError) {
    return (
      <RewardsErrorBanner
        title={strings('rewards.campaign_leaderboard.error_title')}
        description={strings('rewards.error.no_answer')}
        confirmButtonLabel={strings('rewards.try_again')}
        onConfirm={() => void refetch()}
      />
    );
  }
  // An empty list means an empty leaderboard only after loading has ended.
  if (isLoading || entries.length > 0) return null;
  return <Text color={TextColor.TextAlternative}>{strings('rewards.campaign_leaderboard.empty')}</Text>;
}

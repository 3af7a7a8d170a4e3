/*
 * Shows the full leaderboard screen for the campaign whose id is in the route parameters. The
 * campaign's type selects a board component, which calls the leaderboard hook for that type and
 * hands the result to FullLeaderboard. There arrangeEntries turns the entries and the member's
 * place into one flat list of rows, drawn by a recycling list.
 */
import { Screen, useTailwind } from '@nembra/design-system';
import { type Campaign, CampaignType } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import type { ComponentType, ReactNode } from 'react';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { getCampaignStatus } from '../campaignKinds';
import { useCampaigns } from '../useCampaigns';
import { arrangeEntries } from './arrangeEntries';
import { LeaderboardFailure } from './LeaderboardSection';
import { CampaignLeaderboardSkeleton, LeaderboardItemRow } from './rows';
import { TierPicker } from './TierPicker';
import { type Leaderboard, useOndoLeaderboard, usePerpsLeaderboard, usePitchLeaderboard } from './useLeaderboards';

/**
 * Passed as topCount, so ranks 1 to 100 come first when the board has that many.
 */
const MOST_ENTRIES = 100;
/**
 * Passed as reach: for a member at rank 250, neighbours from 230 to 270 are kept if the position
 * contains them.
 */
const ALL_NEIGHBORS = 20;

/**
 * Each board is a component and not a plain function, so that it can call its own hook. Choosing a
 * hook by type inside one component would change the order of hooks between renders.
 */
const BOARDS: Record<string, ComponentType<{ campaign: Campaign }>> = {
  [CampaignType.ONDO_HOLDING]: ({ campaign }) => {
    const { tiers, tier, ...leaderboard } = useOndoLeaderboard(campaign.id);
    return (
      <FullLeaderboard leaderboard={leaderboard}>
        {tier ? <TierPicker campaignId={campaign.id} tiers={tiers} tier={tier} /> : null}
      </FullLeaderboard>
    );
  },
  [CampaignType.PERPS_TRADING]: ({ campaign }) => <FullLeaderboard leaderboard={usePerpsLeaderboard(campaign.id)} />,
  [CampaignType.PREDICT_THE_PITCH]: ({ campaign }) => {
    const isPreview = getCampaignStatus(campaign) === 'upcoming';
    return <FullLeaderboard leaderboard={usePitchLeaderboard(campaign.id, { isPreview })} />;
  },
};

/** Shows the top of a campaign's leaderboard, and the member's rank. */
export function CampaignLeaderboardView() {
  const { goBack } = useNavigation();
  const { campaignId } = useParams<{ campaignId: string }>();
  const { campaigns } = useCampaigns();
  const campaign = campaigns.find(({ id }) => id === campaignId);
  // Stays undefined while the campaign is not in the list, or when its type has no board. The
  // screen then keeps its title and back button with nothing below.
  const Board = campaign && BOARDS[campaign.type];
  useTrackRewardsPageView({ page_type: 'campaign_leaderboard', campaign_id: campaignId });
  return (
    <Screen
      title={strings('rewards.campaign_leaderboard.title')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID={ids.LEADERBOARD}
    >
      {Board ? <Board campaign={campaign} /> : null}
    </Screen>
  );
}

function FullLeaderboard({ leaderboard, children }: { leaderboard: Leaderboard; children?: ReactNode }) {
  const tw = useTailwind();
  // The skeleton appears only while loading with no rows to show, so a reload keeps the present
  // rows. An error or an empty board is reported in the header, by LeaderboardFailure.
  const { entries, place, formatValue, isLoading } = leaderboard;
  // The kind alone is a sufficient key for the separator, since arrangeEntries adds at most one.
  // It also serves as the item type, so entries and separators are not recycled into each other.
  return (
    <RecycledList
      data={arrangeEntries({ entries, place, topCount: MOST_ENTRIES, reach: ALL_NEIGHBORS })}
      keyExtractor={(item) => (item.kind === 'entry' ? `${item.entry.rank}-${item.entry.referralCode}` : item.kind)}
      getItemType={({ kind }) => kind}
      renderItem={({ item }) => <LeaderboardItemRow item={item} formatValue={formatValue} />}
      contentContainerStyle={tw('px-6 pb-8')}
      ListHeaderComponent={
        <View style={tw('gap-3 pb-2')}>
          {children}
          <LeaderboardFailure leaderboard={leaderboard} />
        </View>
      }
      ListEmptyComponent={isLoading ? <CampaignLeaderboardSkeleton /> : null}
    />
  );
}

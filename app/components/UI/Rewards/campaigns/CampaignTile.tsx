/*
 * Lists campaigns as tiles and decides where a press on one leads. CampaignsGroup puts a title
 * above a set of them, while CampaignTile reads from the store whether the member has joined. That
 * answer both sets the tag and helps to choose between the tour and the details page.
 */
import { AvatarIcon, Icon, IconColor, ListItem, SectionHeader, Tag, TagSeverity } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectCampaignParticipantOptedIn, selectRewardsSubscriptionId } from '~/selectors/rewards';
import { navigateToRewardsRoute } from '../utils/navigateToRewardsRoute';
import { findCampaignKind, getCampaignStatus } from './campaignKinds';
import { describeCampaignTime } from './describeCampaignTime';

/**
 * Keyed by campaign type. A type that isn't listed gets the gift icon.
 */
const ICONS = {
  ONDO_HOLDING: 'Chart',
  PERPS_TRADING: 'Candlestick',
  PREDICT_THE_PITCH: 'Predictions',
  MONEY_ACCOUNT_SWEEPSTAKES: 'Ticket',
  SEASON_1: 'Star',
} as const;

/** Shows the running, coming or ended campaigns under one title. */
export function CampaignsGroup({
  title,
  campaigns,
  testID,
}: {
  title: string;
  campaigns: readonly Campaign[];
  testID?: string;
}) {
  // An empty group leaves out its title as well.
  if (campaigns.length === 0) return null;
  return (
    <View testID={testID}>
      <SectionHeader title={title} />
      {campaigns.map((campaign) => (
        <CampaignTile key={campaign.id} campaign={campaign} />
      ))}
    </View>
  );
}

/**
 * Shows a campaign, and whether the member takes part. A press opens its details or, before the first joining, its
 * tour.
 */
export function CampaignTile({ campaign, onPress }: { campaign: Campaign; onPress?: () => void }) {
  const navigation = useNavigation();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  // The factory returns a selector for one subscription and one campaign; it is kept between
  // renders until either id changes.
  const select = useMemo(
    () => selectCampaignParticipantOptedIn(subscriptionId, campaign.id),
    [subscriptionId, campaign.id],
  );
  const isParticipant = useSelector(select);
  const kind = findCampaignKind(campaign.type);

  const open = () => {
    // A handler from the parent replaces the navigation below entirely, the tour included.
    if (onPress) return onPress();
    // A campaign of an unknown type is still listed, but pressing it does nothing.
    if (!kind) return;
    const hasTour = kind.hasTour && campaign.details.tour.length > 0;
    // The tour needs all three conditions. For example, an active campaign with two tour steps
    // opens the tour for a newcomer, but the details for a participant; one that is not active
    // goes straight to the details for both.
    const isTourDue = hasTour && !isParticipant && getCampaignStatus(campaign) === 'active';
    const route = isTourDue ? RouteNames.REWARDS_CAMPAIGN_TOUR_STEP : kind.details;
    navigateToRewardsRoute(navigation, route, { campaignId: campaign.id });
  };
  return (
    <ListItem
      avatar={<AvatarIcon iconName={ICONS[campaign.type as keyof typeof ICONS] ?? 'Gift'} size="lg" />}
      title={campaign.name}
      titleEndAccessory={
        isParticipant ? <Tag severity={TagSeverity.Success}>{strings('rewards.campaign.joined')}</Tag> : null
      }
      description={describeCampaignTime(campaign)}
      endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
      onPress={open}
      testID={`campaign-tile-${campaign.id}`}
    />
  );
}

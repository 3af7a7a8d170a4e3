/*
 * Builds the page around a single campaign, into which each kind plugs its own content and action.
 * The id from the route selects the campaign from the loaded list; until it is found, the page
 * shows a placeholder, an error or a text for an unknown campaign. After that, the status by the
 * clock and the member's participation together decide on the footer and the outcome banner.
 * Content receives the campaign and the participation, so it need not look up either.
 */
import { ButtonIcon, Screen, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { getCampaignStatus } from '../campaignKinds';
import { CampaignOutcomeBanner } from '../outcome/CampaignOutcomeBanner';
import { useCampaignParticipantStatus, useCampaigns } from '../useCampaigns';
import { JoinCampaign } from './JoinCampaign';

export type CampaignContentProps = { campaign: Campaign; isParticipant: boolean };

/**
 * The details view of each kind fills these in. Content and Action are passed as component types,
 * not as elements, because the campaign they need is known only after loading.
 */
type CampaignDetailsProps = {
  pageType: string;
  Content: ComponentType<CampaignContentProps>;
  /** The button for participants while the campaign runs. */
  Action?: ComponentType<{ campaign: Campaign }>;
  /** False for a campaign that is only described. */
  canBeJoined?: boolean;
  /** Countries whose users may not join, whatever the campaign says. */
  blockedCountries?: ReadonlySet<string>;
};

/** The common layout of all campaigns: the header, the outcome, and the button for joining. */
export function CampaignDetails({
  pageType,
  Content,
  Action,
  canBeJoined = true,
  blockedCountries,
}: CampaignDetailsProps) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { campaignId } = useParams<{ campaignId: string }>();
  const { campaigns, isLoading, hasError, refetch } = useCampaigns();
  const campaign = campaigns.find(({ id }) => id === campaignId);
  // Asked by the id from the route and ahead of the early return below, since hooks must run in
  // the same order on each render, whether or not the campaign has been found.
  const {
    status: participation,
    hasError: isParticipationUnknown,
    refetch: askAgain,
  } = useCampaignParticipantStatus(campaignId);
  useTrackRewardsPageView({ page_type: pageType, campaign_id: campaignId });

  // An id that is missing from the list is called unknown only when loading is over and has not
  // failed; before that, its absence proves nothing.
  if (!campaign) {
    return (
      <Screen onBack={navigation.goBack} testID={ids.CAMPAIGN_DETAILS}>
        {isLoading ? (
          <Skeleton height={64} width={220} />
        ) : hasError ? (
          <RewardsErrorBanner
            title={strings('rewards.campaigns_view.error_title')}
            description={strings('rewards.campaigns_view.error_description')}
            confirmButtonLabel={strings('rewards.campaigns_view.retry_button')}
            onConfirm={() => void refetch()}
          />
        ) : (
          <Text color={TextColor.TextAlternative}>{strings('rewards.campaign.unknown')}</Text>
        )}
      </Screen>
    );
  }

  const status = getCampaignStatus(campaign);
  // No answer yet counts as not taking part. The footer therefore also tells JoinCampaign whether
  // an answer exists, so that a member who has already joined is not offered an enabled button too
  // early.
  const isParticipant = participation?.optedIn ?? false;
  const openMechanics = () =>
    navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGN_MECHANICS_VIEW, { campaignId });
  // Gives a list with one button, or undefined for a campaign without mechanics, in which case the
  // header has no accessory.
  const buttons = getCampaignMechanicsButtonProps(
    campaign.details.mechanics.length > 0,
    openMechanics,
    ids.CAMPAIGN_MECHANICS_BUTTON,
  );
  const isJoinShown = canBeJoined && status === 'active' && !isParticipant;
  // An active campaign asks a member who has not joined to join, and shows Action to a
  // participant. If canBeJoined is false, Action appears for everyone without joining. Upcoming
  // and complete campaigns have no footer.
  const footer = isJoinShown ? (
    <JoinCampaign campaign={campaign} isKnown={participation !== undefined} blockedCountries={blockedCountries} />
  ) : status === 'active' && Action ? (
    <Action campaign={campaign} />
  ) : undefined;
  // The participation banner needs a failed request and no answer in hand, so an earlier answer
  // outweighs a later failure. The error boundary encloses Content alone; the header, the footer
  // and the outcome lie outside it.
  return (
    <Screen
      title={campaign.name}
      onBack={navigation.goBack}
      headerEndAccessory={buttons?.map((button) => (
        <ButtonIcon key={button.testID} {...button} accessibilityLabel={strings('rewards.campaign.mechanics')} />
      ))}
      footer={footer}
      testID={ids.CAMPAIGN_DETAILS}
    >
      <View style={tw('gap-6')}>
        {canBeJoined && isParticipationUnknown && !participation ? (
          <RewardsErrorBanner
            title={strings('rewards.campaign.participation_unknown')}
            description={strings('rewards.error.no_answer')}
            confirmButtonLabel={strings('rewards.try_again')}
            onConfirm={() => void askAgain()}
          />
        ) : null}
        {status === 'complete' && isParticipant ? <CampaignOutcomeBanner campaign={campaign} /> : null}
        <SectionErrorBoundary label="Campaign">
          <Content campaign={campaign} isParticipant={isParticipant} />
        </SectionErrorBoundary>
      </View>
    </Screen>
  );
}

/** Returns the header button that explains how a campaign works. */
export const getCampaignMechanicsButtonProps = (isShown: boolean, onPress: () => void, testID: string) =>
  isShown ? [{ iconName: 'Question' as const, onPress, testID }] : undefined;

/*
 * Lets a member join a campaign, provided that the region allows it and the lack of participation
 * is confirmed. The region check and the request to join come from two hooks, and their flags
 * decide which message appears above the button and whether it can be pressed.
 */
import { Button, HelpText, HelpTextSeverity } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { RewardsErrorBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { useCampaignGeoRestriction } from '../useCampaignGeoRestriction';
import { useOptInToCampaign } from '../useOptInToCampaign';

type JoinCampaignProps = {
  campaign: Campaign;
  /** Whether the programme has confirmed that the member does not take part yet. */
  isKnown: boolean;
  blockedCountries?: ReadonlySet<string>;
};

export function JoinCampaign({ campaign, isKnown, blockedCountries }: JoinCampaignProps) {
  // While the location is being looked up, isGeoRestricted is true as well. The button is thus
  // disabled from the start, and the warning waits for isGeoLoading to end so that it does not
  // flash up for members who may join.
  const { isGeoRestricted, isGeoLoading } = useCampaignGeoRestriction(campaign, blockedCountries);
  const { optInToCampaign, isOptingIn, optInError } = useOptInToCampaign();
  // The failure is shown through `optInError`.
  const join = () => void optInToCampaign(campaign.id).catch(() => undefined);
  return (
    <>
      {optInError ? (
        <RewardsErrorBanner
          title={strings('rewards.campaign.join_failed')}
          description={optInError}
          testID={ids.CAMPAIGN_JOIN_ERROR}
        />
      ) : null}
      {isGeoRestricted && !isGeoLoading ? (
        <HelpText severity={HelpTextSeverity.Warning} testID={ids.CAMPAIGN_RESTRICTED}>
          {strings('rewards.campaign.restricted')}
        </HelpText>
      ) : null}
      <Button
        isFullWidth
        isLoading={isOptingIn || isGeoLoading}
        isDisabled={isGeoRestricted || !isKnown}
        onPress={join}
        testID={ids.CAMPAIGN_JOIN_BUTTON}
      >
        {strings('rewards.campaign.join')}
      </Button>
    </>
  );
}

/*
 * Leads through the tour of one campaign, a step per press, and ends on the campaign's details
 * page. The step is local state of a single screen, so moving through the tour adds nothing to the
 * navigation stack. Finishing and skipping both go through replaceWithCampaignDetails, which takes
 * the tour itself off the stack.
 */
import {
  Button,
  ProgressRuler,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { findCampaignKind } from './campaignKinds';
import { useCampaigns } from './useCampaigns';

/** Replaces the present screen with a campaign's details, so that "back" skips it. */
export function replaceWithCampaignDetails(
  navigation: Pick<NavigationReference, 'dispatch'>,
  { id, type }: Pick<Campaign, 'id' | 'type'>,
): void {
  // A type without a known kind falls back to the details page of the holding campaign.
  const route = findCampaignKind(type)?.details ?? RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW;
  navigation.dispatch(StackActions.replace(route, { campaignId: id }));
}

/** Explains a campaign step by step to members who have not joined yet. */
export function CampaignTourStep() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const { campaignId } = useParams<{ campaignId: string }>();
  const { campaigns } = useCampaigns();
  const campaign = campaigns.find(({ id }) => id === campaignId);
  // Counted from zero; the texts and the ruler add one.
  const [step, setStep] = useState(0);
  useTrackRewardsPageView({ page_type: 'campaign_tour', campaign_id: campaignId });

  // The campaign can be absent from the list, and a bare screen then still offers a way back. The
  // hooks have to stay above this return so that they run in the same order once the campaign is
  // found.
  if (!campaign) return <Screen onBack={navigation.goBack} />;
  const { tour } = campaign.details;
  const finish = () => replaceWithCampaignDetails(navigation, campaign);
  // With three steps this is true at step 2. The comparison also holds for an empty tour, where 0
  // >= -1, so the button finishes at once instead of counting on.
  const isLast = step >= tour.length - 1;
  const count = strings('rewards.campaign_tour.step', { step: step + 1, count: tour.length });
  // Back returns to the previous step and leaves the screen only from the first. The last step has
  // no skip link, because its main button already finishes. The ruler shares about 60 ticks among
  // the steps: four steps get 15 each, and seven get 9 each after rounding, 63 in all.
  return (
    <Screen
      title={campaign.name}
      onBack={step > 0 ? () => setStep(step - 1) : navigation.goBack}
      headerEndAccessory={
        isLast ? null : (
          <TextButton onPress={finish} testID={ids.TOUR_SKIP}>
            {strings('rewards.campaign_tour.skip')}
          </TextButton>
        )
      }
      footer={
        <Button isFullWidth onPress={isLast ? finish : () => setStep(step + 1)} testID={ids.TOUR_NEXT}>
          {strings(isLast ? 'rewards.campaign_tour.finish' : 'rewards.campaign_tour.next')}
        </Button>
      }
      testID={ids.TOUR}
    >
      <View style={tw('gap-4')}>
        <ProgressRuler
          progress={(step + 1) / tour.length}
          fields={tour.length}
          ticksPerField={Math.round(60 / tour.length)}
          accessibilityLabel={count}
        />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {count}
        </Text>
        <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
          {tour[step]?.title}
        </Text>
        <Text color={TextColor.TextAlternative}>{tour[step]?.text}</Text>
      </View>
    </Screen>
  );
}

/*
 * Lists the partners' benefits in full, with the partner's site, the time left and a claim button
 * for those that have an address. One call of useBenefits supplies both the page and
 * useImpressions, which reports each benefit to the controller as it first appears in the list.
 * The page view is tracked separately from these reports.
 */
import { Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { Benefit } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { ListSkeleton } from '../activity/RewardsActivityView';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { formatDateRemaining, formatUrl } from '../utils/formatUtils';
import { BenefitClaimButton } from './BenefitClaimButton';
import { TheMiracleFooter } from './TheMiracleFooter';
import { useBenefits } from './useBenefits';

/** Shows all of the partners' benefits for members. */
export function RewardsBenefitsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { benefits, hasError, refetch } = useBenefits();
  useTrackRewardsPageView({ page_type: 'benefits' });
  useImpressions(benefits);
  // Undefined benefits mean that nothing has loaded: the failure or the skeleton is shown. Once
  // there is a list it stays on the page even if hasError is set, and an empty list gets its own
  // text instead of the footer.
  return (
    <Screen title={strings('rewards.benefits.title')} onBack={goBack} testID="rewards-benefits-view">
      {!benefits ? hasError ? <SectionFailure onRetry={refetch} /> : <ListSkeleton /> : null}
      {benefits?.length === 0 ? (
        <Text color={TextColor.TextAlternative}>{strings('rewards.benefits.empty')}</Text>
      ) : null}
      {benefits?.map((benefit) => (
        <View key={benefit.id} style={tw('gap-2 border-b border-muted py-5')}>
          <Text variant={TextVariant.HeadingSm}>{benefit.longTitle}</Text>
          <Text color={TextColor.TextAlternative}>{benefit.longDescription || benefit.shortDescription}</Text>
          <View style={tw('flex-row items-center justify-between gap-4 pt-1')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
              {[
                formatUrl(benefit.url),
                benefit.endDate &&
                  strings('rewards.unlocked_rewards.time_left', { time: formatDateRemaining(benefit.endDate) ?? '' }),
              ]
                .filter(Boolean)
                .join(' · ')}
            </Text>
            {benefit.url ? <BenefitClaimButton benefit={benefit} /> : null}
          </View>
        </View>
      ))}
      {benefits && benefits.length > 0 ? <TheMiracleFooter /> : null}
    </Screen>
  );
}

/** Reports once to the programme which benefits were seen. */
function useImpressions(benefits: readonly Benefit[] | undefined): void {
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  // The ids live in a ref, so adding one causes no render, and they are forgotten when the page
  // unmounts.
  const seen = useRef(new Set<number>());
  useEffect(() => {
    // Nothing is marked as seen before the subscription is known; the effect runs again when its
    // id arrives.
    if (!subscriptionId) return;
    for (const { id, type } of benefits ?? []) {
      if (seen.current.has(id)) continue;
      // Marked before the call is made, because useBenefits filters into a new array on each
      // render and so restarts this effect. A failed report is therefore not repeated while the
      // page stays mounted.
      seen.current.add(id);
      const messenger = EngineHolder.controllerMessenger;
      // A failed report does not matter to the user.
      messenger
        .call('RewardsController:postBenefitImpression', subscriptionId, id, type.name ?? '', address)
        .catch(() => undefined);
    }
  }, [benefits, subscriptionId, address]);
}

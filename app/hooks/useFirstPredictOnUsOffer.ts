import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useRef } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { selectRewardsFirstPredictOnUsEnabled } from '~/selectors/featureFlagController/rewards';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/**
 * Whether a member can still use the offer of a free first prediction. A failed prediction ends the offer: its stake is
 * already in the member's balance, and another try could spend their own money.
 */
const selectIsFirstPredictOnUsOpen = (state: RootState): boolean =>
  selectBasicFunctionalityEnabled(state) &&
  selectRewardsFirstPredictOnUsEnabled(state) &&
  selectPredictEnabledFlag(state) &&
  // The stake is paid to the selected account, so that account must be a member.
  Boolean(selectActiveRewardsAccount(state)?.subscriptionId) &&
  state.rewards.firstPredictionOnUsInteraction.orderStatus === null;

/** The offer with its markets; undefined without an offer. */
export function useFirstPredictOnUsOffer() {
  const isOpen = useSelector(selectIsFirstPredictOnUsOpen);
  const { data, ...query } = useQuery({
    queryKey: ['rewards', 'firstPredictOnUs'],
    queryFn: () => EngineHolder.context.RewardsController.getFirstPredictOnUs(),
    enabled: isOpen,
    networkMode: 'always',
    retry: false,
  });
  return { ...query, offer: isOpen && data?.marketIds.length ? data : undefined };
}

/** Opens the offer on the first screen of predictions, if the user has not responded to it yet. */
export function useFirstPredictOnUsSplash({ enabled }: { enabled: boolean }): void {
  const { navigate } = useNavigation<NavigationReference>();
  const { offer } = useFirstPredictOnUsOffer();
  const isUnanswered = useSelector(
    ({ rewards: { firstPredictionOnUsInteraction: answer } }: RootState) => !answer.skipped && answer.marketId === null,
  );
  const isDue = enabled && isUnanswered && offer !== undefined;
  const hasOpened = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (!isDue || hasOpened.current) return;
      hasOpened.current = true;
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.MODAL.REWARDS_FIRST_PREDICTION_SHEET });
    }, [isDue, navigate]),
  );
}

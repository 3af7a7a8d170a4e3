import type { Campaign } from '@nembra/rewards-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setCampaignParticipantStatus } from '~/reducers/rewards';
import { selectCampaignParticipantStatus, selectCampaigns, selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { AppStore, RootState } from '~/store/types';
import { startReading } from '../hooks/startReading';
import { type RewardsEventName, useInvalidateByRewardEvents } from '../hooks/useInvalidateByRewardEvents';
import { useRewardsResource } from '../hooks/useRewardsResource';
import { findCampaignKind, getMoneyAccountSweepstakesSeries, type SweepstakesSeries } from './campaignKinds';

const NO_CAMPAIGNS: readonly Campaign[] = [];
const JOINED: readonly RewardsEventName[] = ['RewardsController:campaignOptedIn'];

const underWay = new Map<string, Promise<Campaign[]>>();

/** Several parts of a screen call this at the same moment, and share one request. */
export function loadCampaigns(subscriptionId: string): Promise<Campaign[]> {
  const known = underWay.get(subscriptionId);
  if (known) return known;
  const request = EngineHolder.context.RewardsController.getCampaigns(subscriptionId).finally(() =>
    underWay.delete(subscriptionId),
  );
  underWay.set(subscriptionId, request);
  return request;
}

/** Returns all campaigns that this version can show. The earlier list stays while it is refreshed. */
export function useCampaigns() {
  const { data, isLoading, hasError, refetch } = useRewardsResource(loadCampaigns);
  const known = useSelector(selectCampaigns);
  const all = data ?? known ?? NO_CAMPAIGNS;
  const campaigns = useMemo(() => all.filter(({ type }) => findCampaignKind(type)), [all]);
  return { campaigns, isLoading, hasError, refetch };
}

export function useMoneyAccountSweepstakesSeries(): SweepstakesSeries[] {
  const campaigns = useSelector(selectCampaigns) ?? NO_CAMPAIGNS;
  return useMemo(() => getMoneyAccountSweepstakesSeries(campaigns), [campaigns]);
}

/** Orders the requests for whether a member takes part in a campaign. */
export const startReadingParticipation = (campaignId: string, subscriptionId: string) =>
  startReading(`participation ${subscriptionId} ${campaignId}`);

/** An answer from before the member has joined is dropped, or the member would be asked to join again. */
async function loadParticipation(
  store: Pick<AppStore, 'dispatch' | 'getState'>,
  campaignId: string,
  subscriptionId: string,
): Promise<void> {
  const reading = startReadingParticipation(campaignId, subscriptionId);
  const status = await EngineHolder.context.RewardsController.getCampaignParticipantStatus(campaignId, subscriptionId);
  if (reading.isOvertaken() || selectRewardsSubscriptionId(store.getState()) !== subscriptionId) return;
  reading.noteAnswer();
  store.dispatch(setCampaignParticipantStatus({ subscriptionId, campaignId, status }));
}

/** Returns whether the member takes part. Unknown before the first answer. */
export function useCampaignParticipantStatus(campaignId: string) {
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const select = useMemo(
    () => selectCampaignParticipantStatus(subscriptionId, campaignId),
    [subscriptionId, campaignId],
  );
  const status = useSelector(select);
  const [hasError, setHasError] = useState(false);

  const refetch = useCallback(async () => {
    if (!subscriptionId) return;
    const isShown = () => selectRewardsSubscriptionId(store.getState()) === subscriptionId;
    try {
      await loadParticipation(store, campaignId, subscriptionId);
      if (isShown()) setHasError(false);
    } catch {
      if (isShown()) setHasError(true);
    }
  }, [store, subscriptionId, campaignId]);
  const refetchSoon = useCallback(() => void refetch(), [refetch]);
  useFocusEffect(refetchSoon);
  useInvalidateByRewardEvents(JOINED, refetchSoon);
  return { status, hasError, refetch };
}

/** Loads for these campaigns whether the member takes part. */
export function useParticipations(campaigns: readonly Campaign[]): void {
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const [asked] = useState(() => new Set<string>());
  useEffect(() => {
    if (!subscriptionId) return;
    for (const { id: campaignId } of campaigns) {
      const key = `${subscriptionId} ${campaignId}`;
      if (asked.has(key)) continue;
      asked.add(key);
      // After a failure, it is requested again when the list of campaigns is next loaded.
      loadParticipation(store, campaignId, subscriptionId).catch(() => asked.delete(key));
    }
  }, [campaigns, subscriptionId, store, asked]);
}

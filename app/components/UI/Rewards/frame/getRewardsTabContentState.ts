export type RewardsTabContentState = {
  contentReady: boolean;
  variant: 'update_required' | 'dashboard' | 'onboarding';
};

/** Returns what the rewards tab shows. `contentReady` is false while it is unknown whether the user is a member. */
export function getRewardsTabContentState({
  isVersionBlocked,
  subscriptionId,
  candidateSubscriptionId,
}: {
  isVersionBlocked: boolean;
  subscriptionId: string | null;
  candidateSubscriptionId: string | null;
}): RewardsTabContentState {
  if (isVersionBlocked) return { contentReady: true, variant: 'update_required' };
  if (subscriptionId) return { contentReady: true, variant: 'dashboard' };
  const isUnderWay = candidateSubscriptionId === 'pending' || candidateSubscriptionId === 'retry';
  return { contentReady: !isUnderWay, variant: 'onboarding' };
}

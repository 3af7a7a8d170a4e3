import { expect, it } from 'vitest';
import { rehydrate } from '~/store/rootReducer';
import {
  bulkLinkStarted,
  createInitialRewardsState,
  dismissCampaignOutcomeToast,
  markFirstPredictionOnUsOrderConfirmed,
  type RewardsState,
  resetRewardsState,
  rewardsReducer,
  setCandidateSubscriptionId,
  setMoneyAccountSweepstakesStatsError,
  setOndoCampaignLeaderboard,
  setReferralDetails,
  setSeasonStatus,
} from '.';

type Action = Parameters<typeof rewardsReducer>[1];
const after = (...actions: Action[]): RewardsState =>
  actions.reduce((state: RewardsState, action) => rewardsReducer(state, action), createInitialRewardsState());

it.each([
  { from: 'pending', to: 'one', isKept: true },
  { from: 'one', to: 'one', isKept: true },
  { from: 'one', to: 'two', isKept: false },
  { from: 'one', to: 'retry', isKept: false },
  { from: 'one', to: null, isKept: false },
])('from the subscription $from to $to, the loaded data is kept: $isKept', ({ from, to, isKept }) => {
  const state = after(
    setCandidateSubscriptionId(from),
    setReferralDetails({ referralCode: 'MINE', refereeCount: 2 }),
    dismissCampaignOutcomeToast('toast'),
    setCandidateSubscriptionId(to),
  );
  expect(state).toMatchObject({
    candidateSubscriptionId: to,
    referralCode: isKept ? 'MINE' : null,
    dismissedCampaignOutcomeToasts: { toast: true },
  });
  expect(rewardsReducer(state, resetRewardsState())).toEqual(createInitialRewardsState());
});

it('keeps the selected tier while the leaderboard contains it', () => {
  const tier = { entries: [], totalParticipants: 0 };
  const load = (...names: string[]) =>
    setOndoCampaignLeaderboard({
      campaignId: 'a',
      leaderboard: { campaignId: 'a', computedAt: '', tiers: Object.fromEntries(names.map((name) => [name, tier])) },
    });
  const tierAfter = (...actions: Action[]) => after(...actions).ondoCampaignLeaderboards.a?.selectedTier;
  expect(tierAfter(load('B'), load('A', 'B'))).toBe('B');
  expect(tierAfter(load('C'), load('A', 'B'))).toBe('A');
  expect(tierAfter(load('C'), load())).toBe('C');
});

it('changes only the given fields', () => {
  const details = after(
    setReferralDetails({ referralCode: 'MINE', refereeCount: 2 }),
    setReferralDetails({ referralCode: null }),
  );
  expect(details).toMatchObject({ referralCode: null, refereeCount: 2 });
  expect(after(setSeasonStatus(undefined))).toMatchObject({ seasonId: null, seasonTiers: [], balanceTotal: null });
  expect(
    after(setMoneyAccountSweepstakesStatsError({ campaignId: 'a', error: true })).moneyAccountSweepstakesStats,
  ).toEqual({ a: { data: null, loading: false, error: true } });
});

it('marks work as interrupted when the app has ended during it', () => {
  expect(after(bulkLinkStarted(), rehydrate({})).bulkLink.status).toBe('interrupted');
  const prediction = { marketId: 'market', outcome: 'Yes' };
  expect(
    after(markFirstPredictionOnUsOrderConfirmed(prediction), rehydrate({})).firstPredictionOnUsInteraction,
  ).toMatchObject({ ...prediction, orderStatus: null });
});

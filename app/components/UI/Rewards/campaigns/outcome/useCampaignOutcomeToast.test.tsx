import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { EngineHolder } from '~/core/Engine/holder';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { createStore } from '~/store/createStore';
import { renderScreen } from '~/test/renderScreen';
import { CampaignOutcomeToasts } from './useCampaignOutcomeToast';

const DAY_MS = 86_400_000;
const createDraw = (name: string, endedDaysAgo: number) => ({
  id: name,
  name,
  type: 'MONEY_ACCOUNT_SWEEPSTAKES',
  startDate: new Date(0).toISOString(),
  endDate: new Date(Date.now() - endedDaysAgo * DAY_MS).toISOString(),
});

afterEach(() => EngineHolder.hold(undefined));

it.each([{ latest: { status: 'pending' } }, { latest: null }])(
  'tells the winner of a draw, although the outcome of a later one is $latest',
  async ({ latest }) => {
    const RewardsController = {
      getCampaigns: async () => [createDraw('Week 3', 1), createDraw('Week 2', 8)],
      getCampaignParticipantStatus: async () => ({ optedIn: true, participantCount: 2 }),
    };
    const call = async (_: string, campaignId: string) => (campaignId === 'Week 2' ? { status: 'won' } : latest);
    const controllerMessenger = { call, subscribe: () => {}, unsubscribe: () => {} };
    EngineHolder.hold({ context: { RewardsController }, controllerMessenger } as never);
    const store = createStore();
    store.dispatch(setCandidateSubscriptionId('one'));
    await renderScreen(CampaignOutcomeToasts, { store });
    await expect.element(page.getByTestId('campaign-outcome-toast')).toHaveTextContent('Week 2');
  },
);

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { createStore } from '~/store/createStore';
import type { AppStore } from '~/store/types';
import { runHook } from '~/test/runHook';
import { useOndoActivity } from './campaigns/portfolio/useOndoActivity';
import { useCampaignResource } from './campaigns/useCampaignResource';
import { useCampaignParticipantStatus } from './campaigns/useCampaigns';
import { useOptInToCampaign } from './campaigns/useOptInToCampaign';
import { useSeasonStatus } from './hooks/useSeasonStatus';

const useVolume = () => useCampaignResource('perpsTradingCampaignVolumes', 'race');
const useMovements = () => useOndoActivity('race');
const useParticipation = () => ({ ...useCampaignParticipantStatus('race'), ...useOptInToCampaign() });

let store: AppStore;
/** The requests that are not answered yet. */
let questions: ((answer: unknown) => void)[];
let pages: { stop(): void }[];

beforeEach(() => {
  store = createStore();
  store.dispatch(setCandidateSubscriptionId('one'));
  questions = [];
  pages = [];
  const ask = () => new Promise((resolve) => questions.push(resolve));
  const RewardsController = {
    state: { seasons: {}, seasonStatuses: {} },
    getPerpsTradingCampaignVolume: ask,
    getCampaignParticipantStatus: ask,
    getOndoCampaignActivity: ask,
  };
  const call = async (action: string) => {
    if (action === 'RewardsController:getSeasonMetadata') return { id: 'season' };
    return action === 'RewardsController:optInToCampaign' ? { optedIn: true } : ask();
  };
  const controllerMessenger = { call, subscribe: () => {}, unsubscribe: () => {} };
  EngineHolder.hold({ context: { RewardsController }, controllerMessenger } as never);
});
afterEach(() => {
  for (const page of pages) page.stop();
  EngineHolder.hold(undefined);
});

/** Opens a page that loads its data at once, and answers that first request. */
async function open<Value>(useValue: () => Value, first: unknown) {
  const page = runHook(useValue, store);
  pages.push(page);
  await vi.waitFor(() => expect(questions).toHaveLength(1));
  questions.pop()?.(first);
  return page;
}

/** Starts a request that is answered when the test says so. */
async function start({ refetch }: { refetch(): Promise<void> }) {
  const count = questions.length;
  const reading = refetch();
  await vi.waitFor(() => expect(questions).toHaveLength(count + 1));
  return async (answer: unknown) => {
    questions[count]?.(answer);
    await reading;
  };
}

it('shows the latest data of a campaign, whichever screen has requested them', async () => {
  const [one, other] = [await open(useVolume, { total: 1 }), await open(useVolume, { total: 1 })];
  const [earlier, later] = [await start(one.read()), await start(other.read())];
  await later({ total: 3 });
  await earlier({ total: 2 });
  expect(store.getState().rewards.perpsTradingCampaignVolumes.race).toEqual({
    data: { total: 3 },
    loading: false,
    error: false,
  });
});

it('does not ask a member to join again after a late answer to an earlier request', async () => {
  const page = await open(useParticipation, { optedIn: false });
  const earlier = await start(page.read());
  await page.read().optInToCampaign('race');
  await earlier({ optedIn: false });
  expect(Object.values(store.getState().rewards.campaignParticipantStatuses)).toEqual([{ optedIn: true }]);
});

it('does not show an empty list of movements as failed because a page of the previous list has failed', async () => {
  const page = await open(useMovements, { results: [{}], has_more: true, cursor: 'next' });
  await vi.waitFor(() => expect(page.read().hasMore).toBe(true));
  page.read().loadMore();
  await vi.waitFor(() => expect(questions).toHaveLength(1));
  questions.pop()?.(Promise.reject(new Error('The service is down')));
  await vi.waitFor(() => expect(page.read().hasError).toBe(true));
  const refresh = await start(page.read());
  await refresh({ results: [], has_more: false, cursor: null });
  await vi.waitFor(() => expect(page.read()).toMatchObject({ entries: [], hasError: false }));
});

it('shows the latest points', async () => {
  const page = await open(useSeasonStatus, { balance: { total: 1 } });
  const [earlier, later] = [await start(page.read()), await start(page.read())];
  await later({ balance: { total: 3 } });
  await earlier({ balance: { total: 2 } });
  expect(store.getState().rewards.balanceTotal).toBe(3);
});

it('shows an answer although a later request has failed', async () => {
  const points = await open(useSeasonStatus, { balance: { total: 1 } });
  const volume = await open(useVolume, { total: 1 });
  for (const page of [points, volume]) {
    const [earlier, later] = [await start(page.read()), await start(page.read())];
    await later(Promise.reject(new Error('The service is down')));
    await earlier({ balance: { total: 2 }, total: 2 });
  }
  const { balanceTotal, seasonStatusError, perpsTradingCampaignVolumes } = store.getState().rewards;
  expect([balanceTotal, seasonStatusError]).toEqual([2, null]);
  expect(perpsTradingCampaignVolumes.race).toMatchObject({ data: { total: 2 }, loading: false, error: false });
});

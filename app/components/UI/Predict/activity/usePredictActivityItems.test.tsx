/*
 * Renders the whole activity list with a staking row from a fixed source and predictions from the
 * real hook, over a stubbed controller. The list first settles without bets, then a bet appears
 * and a refresh runs while a request for older bets can hang. The rows must stay visible and
 * loading must end.
 */
import type { ActivityItem } from '@nembra/activity-formatting';
import type { PredictActivityRecord } from '@nembra/predict-controller';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ActivityView } from '~/components/UI/Activity';
import { ActivityListSelectorsIDs } from '~/components/UI/Activity/testIds';
import { apiClient } from '~/core/apiClient';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { renderScreen } from '~/test/renderScreen';
import { startSignedInWallet } from '~/test/startWallet';
import { refreshPredictAccount } from '../queries/refreshPredictAccount';
import { usePredictActivityItems } from './usePredictActivityItems';

const STAKED: ActivityItem = {
  id: 'staked',
  type: 'stake',
  chainId: 'eip155:1',
  status: 'success',
  timestamp: 1_000,
  data: {},
};
/**
 * One shared object, so the source returns the same reference on each render.
 */
const OTHERS = { items: [STAKED] };
/**
 * The mapper turns 2 seconds into 2,000 milliseconds, which makes the bet newer than the staking
 * row at 1,000.
 */
const FIRST_BET: PredictActivityRecord = {
  id: 'bet',
  providerId: 'polymarket',
  title: 'A goal?',
  icon: '',
  entry: { type: 'buy', amount: 20, timestamp: 2 } as never,
};

// The spies sit on shared objects, so they would otherwise outlast the test.
afterEach(() => void vi.restoreAllMocks());

it('leaves the other rows in Activity after the first bet, although a refresh cancels the request for older bets', async () => {
  const wallet = await startSignedInWallet(testWallets.new);
  const { PredictController, RemoteFeatureFlagController } = Engine.context;
  RemoteFeatureFlagController.setFlagOverride('tmcuActivityRedesignEnabled', true);
  RemoteFeatureFlagController.setFlagOverride('predictEnabled', { enabled: true, minimumVersion: '0.0.0' });
  EngineService.flushState();
  // Read by the stub at call time, so assigning a new list changes what the next request for the
  // first page returns.
  let bets: PredictActivityRecord[] = [];
  const readOlder = vi.fn(async (): Promise<PredictActivityRecord[]> => []);
  // Only the first request for older bets hangs; later ones fall back to the empty page.
  readOlder.mockReturnValueOnce(new Promise(() => undefined));
  // A missing or zero offset means the first page.
  vi.spyOn(PredictController, 'getActivity').mockImplementation(async ({ offset } = {}) =>
    offset ? readOlder() : bets,
  );
  // Any answer of another source would make the list ask again, so this one has answered before the bet.
  const history = vi.spyOn(apiClient.accounts, 'fetchV4MultiAccountTransactions');
  history.mockResolvedValue({ data: [], pageInfo: { hasNextPage: false } } as never);
  const activity = {
    sources: { orders: () => () => OTHERS },
    placesElsewhere: { predictions: () => usePredictActivityItems },
  };
  await renderScreen(ActivityView, { store: wallet.store, tables: { activity: () => activity } });
  const staked = page.getByText('Staked');
  await expect.element(staked).toBeVisible();
  await vi.waitFor(() => expect(history).toHaveResolved());

  // Must be set before the refresh, which would otherwise read the empty list again.
  bets = [FIRST_BET];
  refreshPredictAccount();
  await expect.element(page.getByText('Prediction placed')).toBeVisible();
  await expect.element(staked).toBeVisible();
  // The second call shows that older bets were requested again after the one that never settles.
  await expect.poll(() => readOlder.mock.calls.length).toBe(2);
  // The hanging first request must not keep the list in its loading state.
  await expect.element(page.getByTestId(ActivityListSelectorsIDs.LOAD_MORE_INDICATOR)).not.toBeInTheDocument();
  await wallet.stop();
});

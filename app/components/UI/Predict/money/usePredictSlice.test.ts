import { sampleAccount } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { createStore } from '~/store/createStore';
import { ETH, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { runHook } from '~/test/runHook';
import { usePredictSlice } from './usePredictSlice';

// Mocked, because they import components that Node cannot load.
vi.mock('~/components/UI/Networks', () => ({ addNetworkIfMissing: async () => undefined }));
vi.mock('~/components/UI/Homepage', () => import('~/components/UI/Homepage/breakdown/useFiatNormalizer'));

afterEach(() => {
  reactQueryService.queryClient.clear();
  EngineHolder.hold(undefined);
});

it.each([
  { user: 'has paid in', payment: 'confirmed', slice: { isVisible: true, status: 'error' } },
  { user: 'has never paid in', payment: 'failed', slice: { isVisible: false, status: 'ready' } },
])('while the venue does not answer, a user who $user has the slice $slice', async ({ payment, slice }) => {
  const getBalance = vi.fn(() => Promise.reject(new Error('The venue does not answer')));
  const context = {
    PredictController: { getBalance, getPositions: getBalance },
    AccountTreeController: { getAccountsFromSelectedAccountGroup: () => [sampleAccount] },
    NetworkController: { getNetworkConfigurationByChainId: () => ({}) },
  };
  EngineHolder.hold({ context } as never);
  const transaction = { type: 'predictDeposit', status: payment, txParams: { from: sampleAccount.address } };
  const controllers = {
    RemoteFeatureFlagController: { remoteFeatureFlags: { predictEnabled: { enabled: true, minimumVersion: '0.0.0' } } },
    TransactionController: { transactions: [transaction] },
  };
  const preloadedState = stateWithAssets(toAssetsState([ETH]), { controllers });
  const screen = runHook(usePredictSlice, createStore({ preloadedState }));
  await vi.waitFor(() => expect(getBalance).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(screen.read()).toMatchObject({ ...slice, valueFiat: 0 }));
  screen.stop();
});

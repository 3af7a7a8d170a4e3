import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { createStore } from '~/store/createStore';
import { runHook } from '~/test/runHook';
import { refreshPredictAccount } from '../queries/refreshPredictAccount';
import { usePredictPortfolio } from './usePredictPortfolio';

// Mocked, because it imports components that Node cannot load.
vi.mock('~/components/UI/Networks', () => ({ addNetworkIfMissing: async () => undefined }));

afterEach(() => {
  reactQueryService.queryClient.clear();
  EngineHolder.hold(undefined);
});

it.each(['getBalance', 'getPositions'])('keeps the total after a bet until %s has answered too', async (slow) => {
  const account = { balance: 100, positions: [] as object[] };
  let answer = () => {};
  const read = async (method: string, value: () => unknown) => {
    if (method === slow && account.balance < 100) await new Promise<void>((resolve) => (answer = resolve));
    return value();
  };
  const PredictController = {
    getBalance: () => read('getBalance', () => account.balance),
    getPositions: () => read('getPositions', () => account.positions),
  };
  const context = {
    PredictController,
    AccountTreeController: { getAccountsFromSelectedAccountGroup: () => [{ type: 'eip155:eoa', address: '0x1' }] },
    NetworkController: { getNetworkConfigurationByChainId: () => ({}) },
  };
  EngineHolder.hold({ context } as never);
  const totals = new Set<number | undefined>();
  const screen = runHook(() => {
    const portfolio = usePredictPortfolio();
    totals.add(portfolio.portfolioValue);
    return portfolio;
  }, createStore());
  await vi.waitFor(() => expect(screen.read().portfolioValue).toBe(100));

  Object.assign(account, { balance: 79, positions: [{ status: 'open', currentValue: 20 }] });
  refreshPredictAccount();
  const isRead = () => (slow === 'getBalance' ? screen.read().positions.length : screen.read().availableBalance);
  await vi.waitFor(() => expect(isRead()).toBe(slow === 'getBalance' ? 1 : 79));
  answer();
  await vi.waitFor(() => expect(screen.read().portfolioValue).toBe(99));
  expect([...totals]).toEqual([undefined, 100, 99]);
  screen.stop();
});

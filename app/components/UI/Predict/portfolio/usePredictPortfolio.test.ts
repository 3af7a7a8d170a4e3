/*
 * Runs the real hook and its queries against a fake engine. One test checks which positions count
 * as claimable, the other that the total after a bet skips the half-updated state. The engine must
 * be held before the hook runs, since its queries read from it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { createStore } from '~/store/createStore';
import { runHook } from '~/test/runHook';
import { refreshPredictAccount } from '../queries/refreshPredictAccount';
import { usePredictPortfolio } from './usePredictPortfolio';

// Mocked, because it imports components that Node cannot load.
vi.mock('~/components/UI/Networks', () => ({ addNetworkIfMissing: async () => undefined }));

// The query cache and the engine holder outlive a test. Each case uses the same address, so
// without this a case could start with the positions of the one before.
afterEach(() => {
  reactQueryService.queryClient.clear();
  EngineHolder.hold(undefined);
});

function hold(PredictController: object): void {
  const context = {
    PredictController,
    AccountTreeController: { getAccountsFromSelectedAccountGroup: () => [{ type: 'eip155:eoa', address: '0x1' }] },
    NetworkController: { getNetworkConfigurationByChainId: () => ({}) },
  };
  EngineHolder.hold({ context } as never);
}

// The value 0.008 must be rounded down to 0 to be left out; rounding to the nearest cent would
// make it 0.01. A value of exactly 0 is a lost position and does count.
it.each([
  { kind: 'winnings of less than a cent', values: [0.008], count: 0 },
  { kind: 'winnings', values: [0.008, 12], count: 1 },
  { kind: 'a lost position', values: [0], count: 1 },
])('offers to claim $count positions of an account with $kind', async ({ values, count }) => {
  const positions = values.map((currentValue) => ({ claimable: true, currentValue }));
  hold({ getBalance: async () => 0, getPositions: async () => positions });
  const screen = runHook(() => usePredictPortfolio(), createStore());
  // The count is 0 before the positions arrive too, so without this wait the first case would pass
  // too early.
  await vi.waitFor(() => expect(screen.read().positions).toHaveLength(values.length));
  expect(screen.read().claimablePositionCount).toBe(count);
  screen.stop();
});

it.each(['getBalance', 'getPositions'])('keeps the total after a bet until %s has answered too', async (slow) => {
  const account = { balance: 100, positions: [] as object[] };
  let answer = () => {};
  const read = async (method: string, value: () => unknown) => {
    // Only reads after the bet are held back, when the balance is below 100. The first load passes
    // freely, and answer() later releases the waiting read.
    if (method === slow && account.balance < 100) await new Promise<void>((resolve) => (answer = resolve));
    return value();
  };
  const PredictController = {
    getBalance: () => read('getBalance', () => account.balance),
    getPositions: () => read('getPositions', () => account.positions),
  };
  hold(PredictController);
  // Collects the total of every render. A mixed state would add 120 (100 + 20) when the balance is
  // slow, or 79 when the positions are.
  const totals = new Set<number | undefined>();
  const screen = runHook(() => {
    const portfolio = usePredictPortfolio();
    totals.add(portfolio.portfolioValue);
    return portfolio;
  }, createStore());
  await vi.waitFor(() => expect(screen.read().portfolioValue).toBe(100));

  Object.assign(account, { balance: 79, positions: [{ status: 'open', currentValue: 20 }] });
  refreshPredictAccount();
  // Waits until the quick read has arrived while the slow one is still held, which is the moment
  // when a wrong total could appear.
  const isRead = () => (slow === 'getBalance' ? screen.read().positions.length : screen.read().availableBalance);
  await vi.waitFor(() => expect(isRead()).toBe(slow === 'getBalance' ? 1 : 79));
  answer();
  await vi.waitFor(() => expect(screen.read().portfolioValue).toBe(99));
  expect([...totals]).toEqual([undefined, 100, 99]);
  screen.stop();
});

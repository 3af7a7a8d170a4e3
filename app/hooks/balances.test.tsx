import { ZERO_ADDRESS } from '@nembra/primitives';
import { focusManager } from '@tanstack/query-core';
import { QueryClientProvider } from '@tanstack/react-query';
import { tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { formatUnits, parseUnits } from 'viem';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { createUIQueryClient } from '~/core/ReactQueryService/createUIQueryClient';
import { type StartedWallet, startSignedInWallet } from '~/test/startWallet';
import { worldUrl } from '~/test/worldUrl';
import { useLatestBalance } from './useLatestBalance';
import { useTokensWithBalance } from './useTokensWithBalance';

const world = controlWorld(worldUrl);
let wallet: StartedWallet;
let client: ReturnType<typeof createUIQueryClient>;

beforeEach(async () => {
  client = createUIQueryClient([], { call: () => undefined });
  wallet = await startSignedInWallet(testWallets.funded);
});
afterEach(() => wallet.stop());

function Wrapper({ children }: { children: ReactNode }) {
  return (
    <Provider store={wallet.store}>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </Provider>
  );
}

const [account] = testWallets.funded.addresses;

it.each([
  { name: 'a coin', address: ZERO_ADDRESS, paid: '5', decimals: 18 },
  { name: 'a token', address: tokens.dollar.address, paid: '1000', decimals: 6 },
])(
  'reads the balance of $name from the chain, again on request and on return to the app',
  async ({ address, paid, decimals }) => {
    const request = { address, chainId: '0x1', decimals };
    const { result, rerender } = await renderHook(
      (refreshKey: number | undefined = 0) => useLatestBalance({ ...request, refreshKey }),
      {
        wrapper: Wrapper,
      },
    );
    expect(result.current).toBeUndefined();
    await expect.poll(() => result.current?.atomicBalance).toBeGreaterThan(0n);
    const before = result.current!.atomicBalance;
    await world.run('world', 'fund', { address: account });
    await rerender(1);
    const after = before + parseUnits(paid, decimals);
    await expect.poll(() => result.current?.atomicBalance).toBe(after);
    expect(result.current?.displayBalance).toBe(formatUnits(after, decimals));
    focusManager.setFocused(false);
    await world.run('world', 'fund', { address: account });
    focusManager.setFocused(true);
    await expect.poll(() => result.current?.atomicBalance).toBe(after + parseUnits(paid, decimals));
  },
);

it('lists the assets on the given chains, most valuable first, with the addresses that swaps use', async () => {
  const { result, rerender } = await renderHook(
    (chainIds: string[] | undefined = ['eip155:1']) => useTokensWithBalance({ chainIds }),
    {
      wrapper: Wrapper,
    },
  );
  await expect.poll(() => result.current.map(({ symbol }) => symbol)).toEqual(expect.arrayContaining(['ETH', 'LUSD']));
  expect(new Set(result.current.map(({ chainId }) => chainId))).toEqual(new Set(['0x1']));
  const worths = result.current.map(({ tokenFiatAmount = 0 }) => tokenFiatAmount);
  expect(worths).toEqual([...worths].sort((left, right) => right - left));
  const find = (sought: string) => result.current.find(({ symbol }) => symbol === sought);
  expect(find('ETH')).toMatchObject({ address: ZERO_ADDRESS, decimals: 18 });
  expect(find('LUSD')).toMatchObject({ address: tokens.dollar.address, decimals: 6 });
  await rerender([]);
  expect(result.current).toEqual([]);
});

import { sampleAccount, sampleSolanaAccount } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import { refreshTokens } from './refreshTokens';
import { removeEvmToken } from './removeToken';
import { performEvmTokenRefresh, REFRESH_TIMEOUT_MS } from './tokenRefreshUtils';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const runWith = (context: object) => vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue(context as never);

it('ends a refresh of the enabled chains in time, although one read fails and another never ends', async () => {
  vi.useFakeTimers();
  const updateBalances = vi.fn(() => new Promise(() => {}));
  const updateExchangeRates = vi.fn(async () => {});
  runWith({
    NetworkEnablementController: {
      state: { enabledNetworkMap: { eip155: { '0x1': true, '0x2': true, '0x3': false } } },
    },
    TokenDetectionController: { detectTokens: () => Promise.reject(new Error('down')) },
    TokenBalancesController: { updateBalances },
    TokenRatesController: { updateExchangeRates },
  });
  const ether = { chainId: '0x1', nativeCurrency: 'ETH' } as const;
  const ended = vi.fn();
  void performEvmTokenRefresh({ '0x1': ether, '0x2': { chainId: '0x2' } }).then(ended);

  await vi.advanceTimersByTimeAsync(REFRESH_TIMEOUT_MS - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalled();
  expect(updateBalances).toHaveBeenCalledWith({ chainIds: ['0x1', '0x2'] });
  expect(updateExchangeRates).toHaveBeenCalledWith([ether]);
});

it('also refreshes the accounts on other chains, and does not wait for a slow one', async () => {
  vi.useFakeTimers();
  const read = async () => {};
  const updateBalance = vi.fn(() => new Promise(() => {}));
  runWith({
    AccountTreeController: { getAccountsFromSelectedAccountGroup: () => [sampleAccount, sampleSolanaAccount] },
    MultichainBalancesController: { updateBalance },
    NetworkEnablementController: { state: { enabledNetworkMap: {} } },
    TokenDetectionController: { detectTokens: read },
    TokenBalancesController: { updateBalances: read },
    TokenRatesController: { updateExchangeRates: read },
  });
  const refresh = refreshTokens({});
  await vi.advanceTimersByTimeAsync(REFRESH_TIMEOUT_MS);
  await refresh;
  expect(updateBalance.mock.calls).toEqual([[sampleSolanaAccount.id]]);
});

it('neither throws nor reports a hidden token when its network no longer exists', async () => {
  const notify = vi.spyOn(NotificationManager, 'showSimpleNotification');
  const findNetworkClientIdByChainId = () => {
    throw new Error('Invalid chain ID');
  };
  runWith({ NetworkController: { findNetworkClientIdByChainId }, TokensController: { ignoreTokens: async () => {} } });
  await removeEvmToken({ tokenToRemove: { address: '0xa', symbol: 'A', chainId: '0x5' }, currentChainId: '0x1' });
  expect(notify).not.toHaveBeenCalled();
});

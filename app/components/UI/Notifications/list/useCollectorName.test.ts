import { getDefaultCardControllerState } from '@nembra/card-controller';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { expect, it, vi } from 'vitest';
import type { AppStore } from '~/store/types';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { runHook } from '~/test/runHook';
import { useCollectorName } from './useCollectorName';

const [DOLLAR, CARD, ISSUER] = ['1', '2', '3'].map((digit) => `0x${digit.repeat(40)}`);
const request = vi.hoisted(() => vi.fn());
vi.mock('~/util/networks', async (load) => ({ ...(await load<object>()), getProviderByChainId: () => ({ request }) }));

it("names the card's contract for a purchase, and not the account to which it has passed the money", async () => {
  request.mockResolvedValue({ to: CARD });
  const token = { address: DOLLAR, symbol: 'USDC', decimals: 6, enabled: true };
  const chains = { 'eip155:59144': { tokens: [token], tuzoConnectAddresses: { global: CARD } } };
  const state = stateWithAssets(toAssetsState([]), {
    controllers: {
      CardController: { ...getDefaultCardControllerState(), isAuthenticated: true },
      RemoteFeatureFlagController: { remoteFeatureFlags: { cardFeature: { chains } } },
    },
  });
  const notification = {
    type: 'erc20_sent',
    payload: { chain_id: 59144, tx_hash: '0x1', data: { to: ISSUER, token: { address: DOLLAR } } },
  } as unknown as ProcessedNotification;
  const hook = runHook(() => useCollectorName(notification), {
    getState: () => state,
    subscribe: () => () => {},
  } as unknown as AppStore);
  await vi.waitFor(() => expect(hook.read()).toBe('Vornel card'));
  hook.stop();
});

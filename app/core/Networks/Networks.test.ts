import { CHAIN_IDS } from '@nembra/primitives';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  checkNetworkAndAccountSupports1559,
  selectChainId,
  selectCustomNetworkConfigurationsByCaipChainId,
  selectNetworkName,
  selectPopularNetworkConfigurationsByCaipChainId,
  selectProviderConfig,
} from '~/selectors/networkController';
import { selectEvmEnabledCaipNetworks } from '~/selectors/networkEnablementController';
import { makeSelectNetworkName, makeSelectRpcUrl } from '~/selectors/selectedNetworkController';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { getGlobalChainId, getGlobalEthQuery, PopularList } from '~/util/networks';
import { addPopularNetwork, getMultichainBlockExplorer, switchNetwork } from './index';

beforeEach(() => {
  Engine.init('00000000-0000-4000-8000-000000000000');
  ReduxService.store = createStore();
});
afterEach(() => Engine.destroyEngine());

/** Returns the store's state after it has mirrored the Engine. */
const mirror = (): RootState => {
  ReduxService.store = createStore({ preloadedState: { engine: { backgroundState: { ...Engine.state } } } });
  return ReduxService.store.getState();
};

it('switches to the chain that a link names, and reports that', async () => {
  const query = getGlobalEthQuery();
  mirror();
  const { store } = ReduxService;
  switchNetwork({ switchToChainId: 137 });
  expect(getGlobalChainId()).toBe('0x89');
  expect(store.getState().alert.isVisible).toBe(false);
  await vi.waitFor(() => expect(store.getState().alert.data?.msg).toBe('Network changed to Polygon'), 30_000);
  expect(await query.request({ method: 'eth_chainId' })).toBe('0x89');

  const state = mirror();
  expect(selectChainId(state)).toBe('0x89');
  expect(selectProviderConfig(state)).toMatchObject({ type: 'polygon-mainnet', ticker: 'POL' });
  expect([selectNetworkName(state), makeSelectNetworkName()(state, 'site.test')]).toEqual(['Polygon', 'Polygon']);
  expect(makeSelectRpcUrl()(state, 'site.test')).toContain('{nodaraProjectId}');
  expect(checkNetworkAndAccountSupports1559(state, 'polygon-mainnet')).toBe(false);

  switchNetwork({ switchToChainId: '0x89' });
  switchNetwork({ switchToChainId: true });
  expect(ReduxService.store.getState().alert.isVisible).toBe(false);
  expect(() => switchNetwork({ switchToChainId: 424242 })).toThrow('Unable to find network with chain id 424242');
  expect(() => switchNetwork({ switchToChainId: '1; drop' })).toThrow('Unable to find network');
});

it('does not report a failed switch as done', async () => {
  mirror();
  const reported = vi.spyOn(AppLogger, 'error').mockReturnValue();
  vi.spyOn(Engine.context.MultichainNetworkController, 'setActiveNetwork').mockRejectedValue(new Error('refused'));
  switchNetwork({ switchToChainId: '0x89' });
  await vi.waitFor(() => expect(reported).toHaveBeenCalledOnce());
  expect(ReduxService.store.getState().alert.isVisible).toBe(false);
  vi.restoreAllMocks();
});

it('adds a popular network, which then counts as one everywhere', async () => {
  const avalanche = PopularList.find(({ chainId }) => chainId === CHAIN_IDS.AVAXCCHAIN);
  if (!avalanche) throw new Error('It is offered');
  await addPopularNetwork(avalanche, false);
  expect(getGlobalChainId()).toBe('0x1');
  await vi.waitFor(() => expect(selectEvmEnabledCaipNetworks(mirror())).toContain('eip155:43114'));
  const state = mirror();
  const idsOf = (list: { caipChainId: string }[]) => list.map(({ caipChainId }) => caipChainId);
  expect(idsOf(selectPopularNetworkConfigurationsByCaipChainId(state))).toContain('eip155:43114');
  expect(idsOf(selectCustomNetworkConfigurationsByCaipChainId(state))).toContain('eip155:11155111');
  expect(JSON.stringify(Engine.state.NetworkController)).not.toContain('/v3/local');
  await expect(addPopularNetwork({ ...avalanche, chainId: '0x77', rpcUrl: 'nowhere' }, false)).rejects.toThrow('URL');
});

it('starts with the networks that can still be read', async () => {
  await Engine.destroyEngine();
  const { networkConfigurationsByChainId: stored } = Engine.init('').state.NetworkController;
  await Engine.destroyEngine();
  const broken = { ...stored, '0x1': { ...stored['0x1'], chainId: '0x5' }, '0x89': null } as unknown as typeof stored;
  vi.spyOn(console, 'error').mockImplementation(() => {});
  Engine.init('', {
    NetworkController: { selectedNetworkClientId: 'base-mainnet', networkConfigurationsByChainId: broken },
  });
  expect(getGlobalChainId()).toBe('0x2105');
  expect(Engine.state.NetworkController.networkConfigurationsByChainId).toEqual(stored);
  vi.restoreAllMocks();
});

it('finds the explorer of an account of any kind', () => {
  mirror();
  const account = { address: '0xab', scopes: [], type: 'eip155:eoa' } as const;
  expect(getMultichainBlockExplorer({ ...account, scopes: [] })?.url).toContain('/address/0xab#asset-multichain');
  expect(getMultichainBlockExplorer({ ...account, scopes: [], type: 'solana:data-account' })).toBeUndefined();
});

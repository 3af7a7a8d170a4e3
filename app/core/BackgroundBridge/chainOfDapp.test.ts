/*
 * Checks how a page's connection reacts when its network changes, either through the wallet's own
 * choice or through one for that site alone. Each test opens a page on a real BackgroundBridge
 * over a simulated engine, switches networks through the returned functions, and then looks at the
 * chain ids the page was told or at what an open request may still ask. The engine sits in a
 * shared holder, which is emptied after each test.
 */
import { Messenger } from '@nembra/controller-host';
import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { EIP1193_CHANNEL, NOTIFICATION_NAMES } from '@nembra/page-provider';
import { ApprovalType } from '@nembra/primitives';
import { TestRootMessenger } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import type { RunningEngine } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { createStore } from '~/store/createStore';
import { BackgroundBridge } from './BackgroundBridge';

const SITE = 'https://harbor.example';
type StateChange<Name extends string> = { type: `${Name}:stateChange`; payload: [object] };

const CHAINS: Record<string, string> = { mainnet: '0x1', polygon: '0x89' };

/** Opens a page in a wallet whose networks are simulated. */
function openPage(answer: (request: JsonRpcRequest) => void = () => {}) {
  // While site is unset the page follows the wallet. Once it is set it wins, and later wallet
  // changes no longer alter the lookup.
  const networks: { wallet: string; site?: string } = { wallet: 'mainnet' };
  const root = new TestRootMessenger();
  const owners = {
    network: new Messenger<'NetworkController', never, StateChange<'NetworkController'>>({
      namespace: 'NetworkController',
      parent: root,
    }),
    site: new Messenger<'SelectedNetworkController', never, StateChange<'SelectedNetworkController'>>({
      namespace: 'SelectedNetworkController',
      parent: root,
    }),
  };
  owners.network.registerInitialEventPayload('NetworkController:stateChange', () => [{}]);
  owners.site.registerInitialEventPayload('SelectedNetworkController:stateChange', () => [{}]);
  // Whatever the method, the provider answers with the chain id in decimal, so polygon's 0x89
  // gives "137".
  const getNetworkClientById = (id: string) => ({
    configuration: { chainId: CHAINS[id] },
    provider: { request: async () => String(Number(CHAINS[id])) },
  });
  const context = {
    ApprovalController: { state: { pendingApprovals: {} } },
    KeyringController: { isUnlocked: () => true },
    NetworkController: { getNetworkClientById, state: { selectedNetworkClientId: 'mainnet', networksMetadata: {} } },
    PermissionController: { hasPermission: () => false, state: { subjects: {} } },
    SelectedNetworkController: { getNetworkClientIdForDomain: () => networks.site ?? networks.wallet },
  };
  // The bridge is handed neither engine nor store, so both have to be in place before it is built.
  EngineHolder.hold({ context, controllerMessenger: root } as unknown as RunningEngine);
  ReduxService.store = createStore();
  const heard: unknown[] = [];
  const bridge = new BackgroundBridge({
    url: SITE,
    sendMessage({ data }) {
      const { method, params } = data as { method?: string; params: { chainId: string } };
      // Repeats in a row count once, so a test sees changes of network and not the number of
      // messages.
      if (method === NOTIFICATION_NAMES.chainChanged && params.chainId !== heard.at(-1)) heard.push(params.chainId);
    },
    getRpcMethodMiddleware: () => answer,
  });
  return {
    bridge,
    heard,
    selectInWallet(wallet: string) {
      // Set before publishing: the event carries an empty object, so a listener has to look the
      // network up.
      networks.wallet = wallet;
      owners.network.publish('NetworkController:stateChange', {});
    },
    selectForSite(site: string) {
      networks.site = site;
      owners.site.publish('SelectedNetworkController:stateChange', {});
    },
  };
}

afterEach(() => EngineHolder.hold(undefined));

it('tells a page its network when the connection moves it back to the one that it had at first', () => {
  const { heard, selectInWallet, selectForSite } = openPage();
  selectInWallet('polygon');
  selectForSite('mainnet');
  expect(heard).toEqual(['0x89', '0x1']);
});

it('withdraws a payment that is being prepared when the user gives the page another network', async () => {
  const requests: JsonRpcRequest[] = [];
  const { bridge, selectForSite } = openPage((request) => requests.push(request));
  bridge.onMessage({ name: EIP1193_CHANNEL, data: { jsonrpc: '2.0', id: 1, method: 'eth_sendTransaction' } });
  // The middleware only records the request and never ends it, which keeps it open while the
  // network changes.
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  const ask = (type: string) => () => requests[0]?.checkMayAsk?.(type);
  expect(ask(ApprovalType.Transaction)).not.toThrow();
  selectForSite('polygon');
  expect(ask(ApprovalType.Transaction)).toThrow();
  // The refusal depends on the type of approval: the same request may still ask for a signature.
  expect(ask(ApprovalType.PersonalSign)).not.toThrow();
});

/*
 * Checks when the banner about a failing network appears, changes and goes away, on a clock that
 * the tests advance by hand. setUp gives the controller a fake root messenger and one shared
 * network state, then opens the app and unlocks the wallet. A test changes statuses through
 * setStatuses, lets time pass and reads the banner state: degraded after 5 seconds of failure,
 * unavailable after 30. Mocks record the calls that check or switch a network.
 */
import { getDefaultNetworkControllerState, type NetworkState, type NetworkStatus } from '@nembra/network-controller';
import { type NetworkConfiguration, RpcEndpointType } from '@nembra/primitives';
import { stopClock, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { NetworkConnectionBannerController, type NetworkConnectionBannerControllerMessenger } from './index';

const clock = stopClock();

/** Ethereum uses the user's own node and also has the provider's; Base uses the provider's; Polygon is off. */
function setUp() {
  // The handlers return this same object, so a test changes what the controller sees by writing to
  // it.
  const networks: NetworkState = getDefaultNetworkControllerState({ nodeUrlForm: 'https://{network}.nodes/{key}' });
  const ethereum = networks.networkConfigurationsByChainId['0x1'] as NetworkConfiguration;
  ethereum.rpcEndpoints.push({ type: RpcEndpointType.Custom, url: 'https://own.example', networkClientId: 'own' });
  // Points at the user's node only as long as Ethereum starts with a single endpoint. The
  // provider's one is then index 0, with the client id mainnet.
  ethereum.defaultRpcEndpointIndex = 1;
  const connectivity = { connectivityStatus: 'online' as 'online' | 'offline' };
  const lookupNetwork = vi.fn();
  const updateNetwork = vi.fn();
  const setActiveNetwork = vi.fn();

  const root: TestRootMessengerOf<NetworkConnectionBannerControllerMessenger> = new TestRootMessenger();
  root.answer({
    'NetworkController:getState': () => networks,
    'NetworkController:getNetworkConfigurationByChainId': (id) => networks.networkConfigurationsByChainId[id],
    'NetworkController:lookupNetwork': lookupNetwork,
    'NetworkController:updateNetwork': updateNetwork,
    'NetworkController:setActiveNetwork': setActiveNetwork,
    'ConnectivityController:getState': () => connectivity,
    'NetworkEnablementController:getState': () => ({
      enabledNetworkMap: { eip155: { '0x999': true, '0x2105': true, '0x1': true, '0x89': false } },
      nativeAssetIdentifiers: {},
    }),
  });
  const controller = new NetworkConnectionBannerController({
    // Matches URLs built from the nodeUrlForm above, but not that of the user's node.
    isNodaraUrl: (url) => url.includes('.nodes/'),
    messenger: root.createChild('NetworkConnectionBannerController', {
      actions: [
        'NetworkController:getState',
        'NetworkController:getNetworkConfigurationByChainId',
        'NetworkController:lookupNetwork',
        'NetworkController:updateNetwork',
        'NetworkController:setActiveNetwork',
        'ConnectivityController:getState',
        'NetworkEnablementController:getState',
      ],
      events: [
        'NetworkController:stateChange',
        'NetworkEnablementController:stateChange',
        'ConnectivityController:stateChange',
        'ClientController:stateChange',
        'KeyringController:unlock',
        'KeyringController:lock',
      ],
    }),
  });
  // Leaving the app or locking the wallet removes the banner, so the tests start with the app open
  // and the wallet unlocked.
  root.publishAs('ClientController:stateChange', { isUiOpen: true }, []);
  root.publishAs('KeyringController:unlock');

  return {
    root,
    controller,
    networks,
    lookupNetwork,
    updateNetwork,
    setActiveNetwork,
    status: () => controller.state.networkConnectionBannerStatus,
    setStatuses(statuses: Record<string, NetworkStatus>) {
      // The state changes before the event, so a handler that asks for it sees the same statuses
      // as in the payload. The keys are client ids, not chain ids.
      for (const [id, status] of Object.entries(statuses)) networks.networksMetadata[id] = { status, EIPS: {} };
      root.publishAs('NetworkController:stateChange', networks, []);
    },
    goOffline() {
      connectivity.connectivityStatus = 'offline';
      root.publishAs('ConnectivityController:stateChange', connectivity, []);
    },
  };
}

it('calls a failing network slow, then unreachable, without restarting the timers at each change', async () => {
  const { controller, status, setStatuses } = setUp();
  // Base fails from the start, as unknown counts as a failure here. Ethereum's failure one
  // millisecond before the limit must not restart the count, or degraded would come at 9,999
  // instead of 5,000. Unavailable follows at 30,000, and the banner still names Base.
  setStatuses({ 'base-mainnet': 'unknown', 'polygon-mainnet': 'unavailable' });
  await clock.advance(4_999);
  expect(status()).toBe('available');
  setStatuses({ own: 'unavailable' });
  await clock.advance(1);
  expect(status()).toBe('degraded');
  await clock.advance(25_000);
  expect(controller.state).toMatchObject({
    networkConnectionBannerStatus: 'unavailable',
    networkConnectionBannerNetwork: {
      chainId: '0x2105',
      isNodaraEndpoint: true,
      switchableNodaraNetworkClientId: null,
    },
  });
});

it('ignores networks that are off or were never checked', async () => {
  const { status, setStatuses } = setUp();
  // Polygon fails but is not enabled, and mainnet is not the endpoint that Ethereum uses by
  // default.
  setStatuses({ 'polygon-mainnet': 'unavailable', mainnet: 'blocked' });
  await clock.advance(60_000);
  expect(status()).toBe('available');
});

it.each<[string, (world: ReturnType<typeof setUp>) => void]>([
  ['the network answers again', ({ setStatuses }) => setStatuses({ own: 'available' })],
  ['the phone goes offline', ({ goOffline }) => goOffline()],
  ['the wallet is locked', ({ root }) => root.publishAs('KeyringController:lock')],
  ['the app is left', ({ root }) => root.publishAs('ClientController:stateChange', { isUiOpen: false }, [])],
])('removes the banner permanently when %s', async (_, happen) => {
  const world = setUp();
  world.setStatuses({ own: 'unavailable' });
  await clock.advance(5_000);
  expect(world.status()).toBe('degraded');
  happen(world);
  // Three of the four cases leave own unavailable, so a timer that kept running could bring the
  // banner back within this minute.
  await clock.advance(60_000);
  expect(world.controller.state).toEqual({
    networkConnectionBannerStatus: 'available',
    networkConnectionBannerNetwork: null,
  });
});

// The default endpoint changes in both cases. The active network follows only if the selected
// client is the one being replaced; with Base selected, it stays as it is.
it.each([
  { selected: 'own', calls: [['mainnet']] },
  { selected: 'base-mainnet', calls: [] },
])('switches from the user’s node to the provider’s while $selected is selected', async ({ selected, calls }) => {
  const { controller, networks, setStatuses, updateNetwork, setActiveNetwork } = setUp();
  networks.selectedNetworkClientId = selected;
  // A blocked Base raises no banner, though it precedes Ethereum among the enabled networks, so
  // the banner is about Ethereum.
  setStatuses({ 'base-mainnet': 'blocked', own: 'unavailable' });
  await clock.advance(5_000);
  expect(controller.state.networkConnectionBannerNetwork?.switchableNodaraNetworkClientId).toBe('mainnet');

  await controller.switchToDefaultNodaraRpcEndpoint('0x1');
  expect(updateNetwork).toHaveBeenCalledWith('0x1', expect.objectContaining({ defaultRpcEndpointIndex: 0 }));
  expect(setActiveNetwork.mock.calls).toEqual(calls);
});

it('checks a failed network at once and repeatedly, until it answers', async () => {
  const { lookupNetwork, setStatuses } = setUp();
  setStatuses({ 'base-mainnet': 'unknown' });
  // Two checks fall into these ten seconds, and the minute after the answer adds none. The exact
  // moment of the second check is left open.
  await clock.advance(10_000);
  setStatuses({ 'base-mainnet': 'available' });
  await clock.advance(60_000);
  expect(lookupNetwork.mock.calls).toEqual([['base-mainnet'], ['base-mainnet']]);
});
